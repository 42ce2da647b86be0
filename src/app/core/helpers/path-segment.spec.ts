/*
 * Checks that a value fills exactly one segment of a path, both as text and as the URL parser
 * reads it.
 */
import { ApiEndpoints } from '../constants/api-endpoints';
import { fillPath, pathSegment } from './path-segment';

describe('path segments', () => {
  it.each([
    ['a/../b?x=1#y', 'a%2F..%2Fb%3Fx%3D1%23y'],
    ['..\\', '..%5C'],
    ['%2e%2e', '%252e%252e'],
    ['5(popup:x)', '5%28popup%3Ax%29'],
    [17, '17'],
  ])('%s stays one segment', (value, segment) => {
    expect(pathSegment(value)).toBe(segment);
    // The parser would turn a bare backslash into a slash and resolve "%2e%2e" like "..", so an
    // unchanged pathname shows that the segment was neither split nor resolved.
    const url = new URL(`https://core.test/api/${segment}/end`);
    expect(url.pathname).toBe(`/api/${segment}/end`);
  });

  it.each(['.', '..'])('"%s" is refused: no encoding keeps it from changing the path', (value) => {
    expect(() => pathSegment(value)).toThrow();
  });

  it('fills single and double braces, every occurrence, and takes "$&" as it is', () => {
    expect(fillPath(ApiEndpoints.visitChat, { visitKey: 'a b' })).toBe('visits/a%20b/chat');
    expect(fillPath('x/{id}/y/{id}', { id: '$&' })).toBe('x/%24%26/y/%24%26');
  });

  it('sends nothing when a value is missing', () => {
    expect(() => fillPath(ApiEndpoints.getVisitChair, {})).toThrow('{id}');
  });
});

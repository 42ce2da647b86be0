/*
 * Runs one key press for each row through sendsMessage. matchMedia is stubbed first, because
 * isAtDesk asks it at every call; `matches` says whether the pointer is fine.
 */
import { sendsMessage } from './at-desk';

it.each([
  ['Enter at a desk', true, {}, true],
  ['any other key', true, { key: 'a' }, false],
  ['Enter with Shift', true, { shiftKey: true }, false],
  ['Enter that ends a composed word', true, { isComposing: true }, false],
  ['the same in Safari', true, { keyCode: 229 }, false],
  ['Enter on a phone', false, {}, false],
])('%s', (_, matches, key, sends) => {
  vi.stubGlobal('matchMedia', () => ({ matches }));
  onTestFinished(() => void vi.unstubAllGlobals());
  expect(sendsMessage({ key: 'Enter', ...key } as KeyboardEvent)).toBe(sends);
});

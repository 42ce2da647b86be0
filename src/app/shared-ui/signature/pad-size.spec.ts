/*
 * Each row gives a device, its window and the expected surface, width first: a browser's 500 by
 * 800 leaves 460 by 180.
 */
import { padSize } from './pad-size';

describe('padSize', () => {
  it.each([
    ['browser', [500, 800], [460, 180]],
    ['browser', [800, 800], [550, 180]],
    ['phone', [740, 360], [700, 210]],
    ['phone', [740, 300], [700, 180]],
    ['tablet', [1024, 768], [530, 180]],
    ['tablet', [400, 768], [360, 180]],
  ] as const)('fits a %s of %j', (device, [width, height], expected) => {
    expect(Object.values(padSize({ width, height }, device))).toEqual(expected);
  });
});

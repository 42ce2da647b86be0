/*
 * Checks the size arithmetic alone, then the resizing with image, surface and encoder replaced, so
 * that each stage can fail in turn.
 */
import { afterEach, expect, it, vi } from 'vitest';
import { fitWithin, resizeBase64Image } from './images';

afterEach(() => {
  vi.unstubAllGlobals();
  vi.restoreAllMocks();
});

// The tighter limit sets the scale for both sides: 600 x 2000 gets 1100 / 2000 = 0.55, hence 330 x
// 1100.
it.each([
  [1600, 1200, 800, 600],
  [600, 2000, 330, 1100],
  [1600, 4400, 400, 1100],
  [500, 400, 500, 400],
])('fits %s x %s into 800 x 1100 as %s x %s', (width, height, newWidth, newHeight) => {
  expect(fitWithin(width, height, 800, 1100)).toEqual({ width: newWidth, height: newHeight });
});

it.each([
  ['load', {}, 'data:image/jpeg;base64,small', 'small'],
  ['error', {}, 'data:image/jpeg;base64,small', 'photo'],
  ['load', null, 'data:image/jpeg;base64,small', 'photo'],
  ['load', {}, 'data:,', 'photo'],
])('image: %s, surface: %j, encoded: %s, result: %s', async (event, surface, encoded, expected) => {
  vi.stubGlobal(
    'Image',
    class extends EventTarget {
      width = 1600;
      height = 1200;
      onload = () => undefined;
      onerror = () => undefined;
      set src(_: string) {
        // The loader sets its handlers before the address, so the one read here is its own and not
        // the empty default above.
        queueMicrotask(event === 'load' ? this.onload : this.onerror);
      }
    },
  );
  const drawing = surface && { fillRect: vi.fn(), drawImage: vi.fn() };
  vi.spyOn(HTMLCanvasElement.prototype, 'getContext').mockReturnValue(drawing as never);
  vi.spyOn(HTMLCanvasElement.prototype, 'toDataURL').mockReturnValue(encoded);
  const request = { base64: 'photo', maxWidth: 800, maxHeight: 1100, quality: 80 };
  expect(await resizeBase64Image(request)).toBe(expected);
});

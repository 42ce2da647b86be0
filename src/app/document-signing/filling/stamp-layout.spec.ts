/*
 * Runs the layout on three field sizes and checks that the text keeps its size, stays inside the
 * field and leaves room for the drawing.
 */
import { stampLayout } from './stamp-layout';

// In printed points.
it.each([
  ['as placed on a desk', 191, 38, 8, 28],
  ['of an older template', 102, 20, 8, 20],
  ['too low for two lines', 102, 10, 8, 10],
])(
  'a field %s (%i x %i) has text of %i and a drawing %i high',
  (_name, width, height, ...least) => {
    const words = ['Samantha Okonkwo', '12/27/2026'];
    // One unit is one point here, and each character counts as 0.55 of the font size.
    const layout = stampLayout({ width, height }, words, 1, (text) => text.length * 0.55);
    const { drawing, lines, fontSize, lineWidth } = layout;
    expect(Math.round(fontSize)).toBe(least[0]);
    expect(Math.round(drawing.height)).toBe(least[1]);
    expect(drawing.width).toBeGreaterThan(width * 0.4);
    for (const { left, top } of lines) {
      expect(left + lineWidth).toBeLessThanOrEqual(width + 0.01);
      expect(top).toBeLessThanOrEqual(height);
      // Text must start right of the drawing or below it; 0.8 of the font size stands for the
      // letters' height above the baseline.
      expect(left >= drawing.width || top - fontSize * 0.8 >= drawing.height).toBe(true);
    }
  },
);

/*
 * Checks where a message 80 px high lands among obstacles of different weights.
 */
import { clearPlace } from './clear-place';

const room = { top: 8, bottom: 800 };
const header = { top: 0, bottom: 56, weight: 1 };
const field = { top: 100, bottom: 144, weight: 100 };
const buttons = { top: 740, bottom: 784, weight: 1 };

// Tops are tried from 8 in steps of 8. Below the field, which ends at 144, the gap of 4 asks for
// at least 148, so 152 is the first that fits.
it.each([
  ['at the top of an empty page', [], undefined, 8],
  [
    'between the header and what follows',
    [header, { ...field, top: 200, bottom: 244 }],
    undefined,
    64,
  ],
  ['below a field that follows the header closely', [header, field, buttons], undefined, 152],
  ['where it was, when that is as good', [header, field, buttons], 400, 400],
  ['away from what has come below it', [header, field, buttons], 700, 152],
  ['over the lesser of two evils', [{ ...field, bottom: 800 }, header], undefined, 8],
])('puts a message %s', (_, obstacles, current, place) => {
  expect(clearPlace(80, room, obstacles, current)).toBe(place);
});

it('keeps a message that is higher than the screen at its top', () => {
  // 800 - 900 lies above the room's top, so 8 is the only candidate.
  expect(clearPlace(900, room, [header, field])).toBe(8);
});

/*
 * Checks that a reply yields a picture name only if it starts with a plain file name.
 */
import { uploadedName } from './picture-rules';

it.each([
  ['a1b2c3.png_1798000000', 'a1b2c3.png'],
  ['{"status":401}', undefined],
  ['Upload failed.', undefined],
  ['../other.png_1', undefined],
])('the reply %j names the picture %j', (reply, name) => {
  expect(uploadedName(reply)).toBe(name);
});

/*
 * Checks that textForUsers passes on a server's own words, from a string or a body's error list,
 * and gives the general key for technical texts, Errors and nothing.
 */
import { textForUsers } from './text-for-users';

const general = 'ERROR_MESSAGES.SOMETHING_WENT_WRONG';

it.each<[string, unknown, string]>([
  ["the core service's words", 'The code has expired', 'The code has expired'],
  ['the words of a raw answer', { data: { errors: [{ message: 'No room' }] } }, 'No room'],
  ['no status codes', 'Error Code: 500,  Message: Http failure response', general],
  ['no faults of the app', new TypeError('x is undefined'), general],
  ['something for nothing', undefined, general],
])('shows users %s', (_, error, text) => {
  expect(textForUsers(error)).toBe(text);
});

/*
 * Checks which addresses lead to an item without an account, and with what query.
 */
import { applessRedirect } from './appless-redirect';

describe('applessRedirect', () => {
  // Upper and lower case count. A path that occurs twice cuts the result before its second
  // occurrence, hence `/appless?next=`.
  it.each([
    ['https://app.test/appLessMessage?token=x&id=5', '/appLessMessage?token=x&id=5'],
    ['https://app.test/appless-download?token=x', '/appless-download?token=x'],
    ['https://app.test/appless-visit-view?token=x', '/appless-visit-view?token=x'],
    ['https://app.test/appless/home', '/appless/home'],
    ['https://app.test/appless?next=/appless?id=1', '/appless?next='],
    ['https://app.test/appLessPage?token=x', undefined],
    ['https://app.test/home', undefined],
  ])('leads %s to %s', (address, expected) => {
    expect(applessRedirect(address)).toBe(expected);
  });
});

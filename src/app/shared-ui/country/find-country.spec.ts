/*
 * Checks that the ISO code goes before the dial code and that the default comes last.
 */
import { findCountry, searchCountries } from './find-country';

// '+1684' matches no dial code, as the list writes '+1 684', so the default answers.
it.each([
  ['+1', undefined, 'us'],
  ['+1', 'ca', 'ca'],
  ['+61', 'AU', 'au'],
  ['+61', undefined, 'au'],
  ['+33', 'zz', 'fr'],
  ['+1 684', null, 'as'],
  ['+1684', null, 'us'],
  [undefined, undefined, 'us'],
])('finds the country of %s and %s', (dialCode, isoCode, expected) => {
  expect(findCountry(dialCode, isoCode)?.code).toBe(expected);
});

it('finds none when even the default is unknown', () => {
  expect(findCountry('+0', '', 'zz')).toBeUndefined();
});

it('searches names in any letter case', () => {
  expect(searchCountries('AUST').map(({ name }) => name)).toEqual(['Australia', 'Austria']);
});

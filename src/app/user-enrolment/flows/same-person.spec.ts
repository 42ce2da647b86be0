/*
 * Runs pairs of people through isSamePerson and expects true, false or undefined, the last where
 * name and birth date disagree or where names differ and no date settles it.
 */
import { isSamePerson } from './same-person';

const ravi = { firstName: 'Ravi', lastName: 'Menon', dob: '06/01/1976' };
const paula = { firstName: 'Paula', lastName: 'Green' };

it.each([
  [ravi, { ...ravi, firstName: 'ravi ' }, true],
  [ravi, { ...ravi, dob: '1976-06-01' }, true],
  [{ ...ravi, dob: '' }, ravi, true],
  [ravi, { ...paula, dob: '01/02/1980' }, false],
  [ravi, { ...ravi, dob: '06/01/2011' }, undefined],
  [ravi, { ...paula, dob: ravi.dob }, undefined],
  [{ ...ravi, dob: undefined }, paula, undefined],
])('%j and %j are the same person: %s', (known, typed, isSame) => {
  expect(isSamePerson(known, typed)).toBe(isSame);
});

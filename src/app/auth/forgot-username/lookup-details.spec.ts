/*
 * Plays through the details people type and checks when a lookup is allowed and what it sends. For
 * staff the entries are applied one after another, with the rules carried along as the component
 * does, because the result depends on their order.
 */
import {
  LookupDetails,
  emailAndMobile,
  formData,
  isComplete,
  mobileNumber,
  noDetails,
  rulesAfter,
} from './lookup-details';

const ann = { ...noDetails, firstName: 'Ann', lastName: 'Lee' };

type Entry = [field: 'email' | 'mobile', text: string];
/**
 * The same two texts give different answers. With "ann@clinic" first, the mobile rule goes and the
 * email rule stays, so the address fails. With the number first, the email rule goes and the
 * address no longer matters.
 */
const cases: [Entry[], boolean][] = [
  [[], false],
  [[['email', 'ann@clinic.test']], true],
  [[['mobile', '(212) 555-0134']], true],
  [[['mobile', '( ) -']], false],
  [[['email', 'ann@clinic']], false],
  [
    [
      ['email', 'ann@clinic'],
      ['mobile', '2125550134'],
    ],
    false,
  ],
  [
    [
      ['mobile', '2125550134'],
      ['email', 'ann@clinic'],
    ],
    true,
  ],
  [
    [
      ['email', 'ann@clinic.test'],
      ['email', ''],
    ],
    false,
  ],
  [
    [
      ['mobile', '2125550134'],
      ['email', 'ann@clinic'],
      ['email', ''],
      ['mobile', ''],
    ],
    false,
  ],
];
it.each(cases)('staff who typed %j may look up: %j', (entries, expected) => {
  let details: LookupDetails = ann;
  let rules = emailAndMobile;
  for (const [field, text] of entries) {
    details = { ...details, [field]: text };
    rules = rulesAfter(rules, details);
  }
  expect(isComplete('0', details, rules)).toBe(expected);
});

// A patient needs both names and a date of birth; a name of one space counts as missing.
it.each([
  [{ ...ann, dob: '03/07/1950' }, true],
  [ann, false],
  [{ ...ann, dob: '03/07/1950', lastName: ' ' }, false],
])('a patient who gave %j may look up: %j', (details, expected) => {
  expect(isComplete('1', details, emailAndMobile)).toBe(expected);
});

it('sends what belongs to the kind of person, and nothing that is empty', () => {
  const all = { ...ann, dob: '03/07/1950', email: ' a+b@c.test ', mobile: '(212) 555-0134' };
  const names = { firstName: 'Ann', lastName: 'Lee' };
  expect(formData('1', all)).toEqual({ ...names, dob: '03/07/1950' });
  // Once trimmed, "+" becomes %2B and "@" becomes %40, while the number keeps only its digits.
  expect(formData('0', all)).toEqual({
    ...names,
    email: 'a%2Bb%40c.test',
    mobile: '2125550134',
  });
  expect(formData('0', { ...all, email: ' ' })).toEqual({ ...names, mobile: '2125550134' });
  expect(mobileNumber('+1 (212) 555-0134')).toBe('12125550134');
});

import { phoneDigits } from './phone-digits';

it.each([
  ['(212) 555-0177', '+1', '2125550177'],
  ['+1 212.555.0177', '+1', '2125550177'],
  ['1-212-555-0177', '+1', '2125550177'],
  ['1512 3456789', '+49', '15123456789'],
  ['+44 20 7946 0000', '+1', '+442079460000'],
  ['555-CARE', '+1', '555CARE'],
])('reads %s in %s as %s', (text, dialCode, digits) => {
  expect(phoneDigits(text, dialCode)).toBe(digits);
});

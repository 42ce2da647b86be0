/*
 * Each row takes one text through both steps in turn: `phoneDigits` gives what the field holds,
 * and that result, not the typed text, goes to `nationalNumber`, as when a form is sent.
 */
import { nationalNumber, phoneDigits } from './phone-digits';

it.each([
  ['(212) 555-0177', '+1', '2125550177', '2125550177'],
  ['+1 212.555.0177', '+1', '2125550177', '2125550177'],
  ['1-212-555-0177', '+1', '12125550177', '2125550177'],
  ['138 0013 8000', '+86', '13800138000', '13800138000'],
  ['1512 3456789', '+49', '15123456789', '15123456789'],
  ['+44 20 7946 0000', '+1', '+442079460000', '+442079460000'],
  ['555-CARE', '+1', '555CARE', '555CARE'],
])('%s in %s is kept as %s and sent as %s', (text, dialCode, kept, sent) => {
  expect(phoneDigits(text, dialCode)).toBe(kept);
  expect(nationalNumber(kept, dialCode)).toBe(sent);
});

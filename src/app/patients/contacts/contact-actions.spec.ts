/*
 * Checks, on one sample contact, which swipe buttons are offered and what a change of status
 * sends.
 */
import type { AlternateContact } from './alternate-contact.records';
import { showAlternateContactSwipeButton, statusChange } from './contact-actions';

const ben: AlternateContact = {
  userId: '156',
  patientId: '131',
  firstName: 'Ben',
  lastName: 'W',
  roleName: 'Alternate Contact',
  status: '1',
};

// The statuses and flags mix text, numbers and booleans, as the server may send any of these. A
// contact with status "0" is deleted and offers nothing.
it.each([
  ['1', false, ['inactivate', 'delete']],
  [2, '0', ['activate', 'delete']],
  [1, true, ['inactivate', 'delete', 'invite']],
  ['0', false, []],
])('offers for the status %j, virtual %j: %j', (status, isVirtual, actions) => {
  const buttons = showAlternateContactSwipeButton({ ...ben, status, isVirtual });
  expect(buttons.map(({ action }) => action)).toEqual(actions);
});

// The role decides whose id goes out as contactId, which is always a number, while patientId keeps
// the form it came in.
it.each([
  ['inactivate', 'Alternate Contact', 156, 2],
  ['activate', 'Alternate Contact', 156, 1],
  ['delete', 'Patient', 131, 0],
] as const)('sends "%s" for the role %s', (action, roleName, contactId, status) => {
  expect(statusChange({ ...ben, roleName }, action)).toEqual({
    contactId,
    patientId: '131',
    status,
    action: 'statusUpdate',
  });
});

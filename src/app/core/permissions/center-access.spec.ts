/*
 * Runs mayEnterCenter over a table of route rules and visitors, with a list of switched-on keys in
 * the role of the tenant settings.
 */
import { ConfigKeys } from '../constants/config-keys';
import { CenterPermissions, mayEnterCenter } from './center-access';

const forms = ConfigKeys.enableFormCenter;
const messages = ConfigKeys.enableMsgCenter;
const noPatients = { userTypes: [3] };
/**
 * Group 3 is refused for the type draft-forms but admitted for pending-forms; noPatients has no
 * restrictedType and so refuses whatever the type is.
 */
const noPatientDrafts = { userTypes: [3], restrictedType: 'draft-forms' };
const patient = { group: 3, hasOfflineForms: false };
const nurse = { group: 2, hasOfflineForms: false };
const offlineNurse = { group: 2, hasOfflineForms: true };

// The columns after the name are route permissions, visitor, route type, keys that are on, and the
// answer. The offline row passes with no key on because that exception returns before isEnabled is
// asked, and it needs ConfigKeys and StartConfigKeys to hold the same enableFormCenter value.
it.each<[string, CenterPermissions, typeof nurse, string | undefined, string[], boolean]>([
  ['a center that is on', { only: forms }, nurse, undefined, [forms], true],
  ['a center that is off', { only: forms }, nurse, undefined, [messages], false],
  ['a page without a switch', {}, patient, undefined, [], true],
  ['a page closed to the group', { restrictedTo: noPatients }, patient, undefined, [], false],
  ['a page closed to another group', { restrictedTo: noPatients }, nurse, undefined, [], true],
  [
    'the closed type',
    { only: forms, restrictedTo: noPatientDrafts },
    patient,
    'draft-forms',
    [forms],
    false,
  ],
  [
    'another type',
    { only: forms, restrictedTo: noPatientDrafts },
    patient,
    'pending-forms',
    [forms],
    true,
  ],
  ['forms kept for offline use', { only: forms }, offlineNurse, undefined, [], true],
  ['other centers offline', { only: messages }, offlineNurse, undefined, [], false],
])('decides on %s', (_, permissions, visitor, type, on, expected) => {
  expect(mayEnterCenter(permissions, visitor, type, (key) => on.includes(key))).toBe(expected);
});

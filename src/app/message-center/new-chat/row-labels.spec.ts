/*
 * Pins the exact label texts, including the order of their parts and the spaces between them. Each
 * case lays a few fields over one base row and names the tab, so a failure points to the rule that
 * changed.
 */
import { UserRow } from '../../core/people/user-row';
import { ChatTab } from './chat-choice';
import { getLabelText, roleLabel } from './row-labels';

/**
 * The tenant is the number 5 here and the string "5" in the row. No organisation may appear in the
 * label, which shows that ids are compared as text.
 */
const context = { tenantId: 5, isMultiSite: true, mrn: 'MRN' };
const maria: UserRow = {
  userId: 61,
  displayname: 'Maria',
  roleId: 3,
  dob: '1950-03-07',
  IdentityValue: 'M1',
  passwordStatus: true,
  tenantId: '5',
  siteName: 'North',
};
/**
 * Turns the base row into a caregiver's: Maria is then the account holder and George the patient
 * she acts for.
 */
const forGeorge = {
  caregiver_userid: 62,
  caregiver_displayname: 'George',
  caregiver_dob: '1940-01-02',
  caregiverIdentityValue: 'G2',
};

// Blank values must take their separators with them, as in the virtual patient's case. Role 20 in
// the partner case is not the patient role, so birth date, record number and site disappear though
// the base row has them.
it.each<[ChatTab, Partial<UserRow>, string]>([
  ['patient', {}, 'Maria - 03/07/1950 [MRN: M1] (Enrolled) - North'],
  ['patient', { passwordStatus: false, dob: '', siteName: '' }, 'Maria [MRN: M1] (Virtual)'],
  ['patientGroup', {}, 'Maria - 03/07/1950 [MRN: M1] - North'],
  ['patient', forGeorge, 'George (Maria) (Enrolled) - 01/02/1940 [MRN: G2] - North'],
  ['staff', { roleId: 5, role: 'Pharmacist' }, 'Maria - Pharmacist (Enrolled)'],
  [
    'partner',
    { roleId: 20, naTags: '1', naTagNames: 'Agency', tenantId: 6, tenantName: 'Other' },
    'Maria (Enrolled) (Agency) [Other]',
  ],
])('labels a row of the tab %s with %j', (tab, fields, label) => {
  expect(getLabelText({ ...maria, ...fields }, tab, context)).toBe(label);
});

it('names the organisation of a role only when it is another', () => {
  const role = { roleId: 2, roleName: 'Nurse', tenant_name: 'Other' };
  expect(roleLabel({ ...role, tenant_id: '5' }, context)).toBe('Nurse');
  expect(roleLabel({ ...role, tenant_id: 6 }, context)).toBe('Nurse [ Other ]');
});

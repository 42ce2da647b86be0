/*
 * Runs single reply threads through `addAdditionalKeyValues` and compares the heading and
 * subheading. The viewer is user 34 throughout, so `userid` 34 means that the viewer wrote last
 * and 61 that somebody else did.
 */
import { RawThread } from './inbox.records';
import { addAdditionalKeyValues } from './thread-display';

const labels = { patientLabel: 'Patient', caregiverLabel: 'Caregiver', forwardedLabel: 'To' };
const parties = { fromName: 'Sender', role: 'Nurse', chatWith: 'Other', chatWithRole: 'Partner' };
const ofPatient = { patient_chatWith: 'Pat', patient_caregiver_displayname: 'Care' };

// The text '34' checks that ids are compared as numbers. The two cases with 61 and a caregiver's
// name expect a heading without that name.
it.each<[boolean, Partial<RawThread>, string, string]>([
  [false, { userid: '34' }, 'Other', 'Partner'],
  [false, { userid: 61 }, 'Sender', 'Nurse'],
  [false, { userid: 61, patient_chatWith: 'Pat' }, 'Pat', 'Patient'],
  [false, { userid: 34, ...ofPatient }, 'Care (Pat)', 'Caregiver'],
  [false, { userid: 61, ...ofPatient, relation: 'Son' }, 'Pat', 'Son'],
  [true, { userid: 34, ...ofPatient }, 'Other', 'Partner'],
  [true, { userid: 34, chatWith_caregiver_displayname: 'Care' }, 'Care (Other)', 'Caregiver'],
  [true, { userid: 61, grp: '3', caregiver_displayname: 'Care' }, 'Sender', 'Caregiver'],
])('a viewer who is a patient (%s) reads %j as "%s", "%s"', (isPatient, fields, heading, sub) => {
  // `fields` comes last so that a case can override the common parties.
  const row = { chatroomid: '7', ...parties, ...fields };
  const [shown] = addAdditionalKeyValues([row], { userId: 34, isPatient, ...labels });
  expect([shown.chatHeading, shown.chatSubHeading]).toEqual([heading, sub]);
});

/*
 * Pins down in two tables what the user is told: first after an invitation was sent, by status
 * code, kind of invitee and extent, then after a patient was saved, by id and reply.
 */
import type { InviteTab, WireId } from '../enrolment.records';
import { emptyPerson } from '../fields/person-draft';
import { addReport } from './add-flow';
import { outcomeOf } from './outcome';
import { enrolmentRecord, virtualUserOf } from './requests';
import { invitation } from './testing';

const serverError = 'ERROR_MESSAGES.SEND_DATA_SERVER_ERROR_MESSAGE';
const enrolled = 'SUCCESS_MESSAGES.SEND_DATA_SUCCESS_MESSAGE';

// The number 0 and the string '0' have to mean the same, while '' and undefined count as server
// errors. Codes 20 and 99 end with the server's own words as the key.
it.each<[WireId | undefined, InviteTab, 'full' | 'partial', string, string]>([
  [0, 'patient', 'full', enrolled, 'finished'],
  ['0', 'partner', 'full', enrolled, 'finished announced'],
  [0, 'staff', 'partial', 'SUCCESS_MESSAGES.SEND_INVITATION', 'finished announced'],
  ['10', 'staff', 'full', 'ERROR_MESSAGES.SEND_DATA_EMAIL_EXISTS', 'finished'],
  [20, 'staff', 'full', 'Its own words', ''],
  [25, 'staff', 'full', 'ERROR_MESSAGES.SEND_DATA_TECHNICAL_ERROR', ''],
  [30, 'staff', 'full', serverError, ''],
  [40, 'staff', 'partial', serverError, ''],
  ['', 'staff', 'full', serverError, ''],
  [undefined, 'staff', 'partial', serverError, ''],
  [99, 'staff', 'full', 'Its own words', ''],
])('the code %j ends a %s invitation (%s) with %s', (statusCode, tab, extent, key, effects) => {
  // The extent reaches outcomeOf only through this record, where isFull reads it.
  const registerUserData = enrolmentRecord(
    extent === 'full',
    invitation().registerUserData.userInfo,
  );
  const { message, isFinished, isAnnounced } = outcomeOf(
    { currentInviteTab: tab, registerUserData },
    { status: { statusCode, statusMessage: 'Its own words' } },
    { userType: tab, appName: 'Care' },
  );
  expect(message.key).toBe(key);
  // False and undefined flags both drop out, so a failure that leaves isAnnounced unset gives ''.
  expect([isFinished && 'finished', isAnnounced && 'announced'].filter(Boolean).join(' ')).toBe(
    effects,
  );
});

// An id turns the same reply into an update: status 1 with already set says that the user exists
// for '', but that they were updated for '61'. Status 0 fails even with already set.
it.each([
  ['', { status: '1' }, 'SUCCESS_MESSAGES.ADD_PATIENT_MESSAGE'],
  ['', { status: 1, already: true }, 'MESSAGES.USER_ALREADY_EXITS'],
  ['', { status: 1, allready: 1 }, 'MESSAGES.USER_ALREADY_EXITS'],
  ['', { status: 0, already: true }, 'ERROR_MESSAGES.SOMETHING_WENT_WRONG'],
  ['61', { status: 1, already: true }, 'SUCCESS_MESSAGES.UPDATE_USER_MESSAGE'],
  ['61', {}, 'ERROR_MESSAGES.SOMETHING_WENT_WRONG'],
])('saving the patient %j with the reply %j says %s', (virtualPatientId, reply, key) => {
  const request = virtualUserOf({ ...emptyPerson, siteIds: [], tags: [] }, 'patient');
  expect(addReport({ ...request, virtualPatientId }, reply).message.key).toBe(key);
});

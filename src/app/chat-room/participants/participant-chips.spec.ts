/*
 * Checks how a participant's name and details are put together, each case laying a few fields over
 * the same basic person.
 */
import type { ChatParticipant } from '../chat-records';
import { participantDetails, participantName } from './participant-chips';

/**
 * Gives back the key itself, so the expected names contain keys such as LABELS.ME.
 */
const texts = { translate: (key?: string | null) => key ?? '' };
/**
 * The ids here and in `ann` mix strings and numbers: tenant 5 against '5' must count as the same.
 */
const reader = { userId: '34', tenantId: 5 };
const ann: ChatParticipant = {
  userId: 35,
  displayName: 'Ann',
  passwordStatus: true,
  tenantid: '5',
};
const forGeorge = { caregiver_userid: '62', caregiver_displayname: 'George' };

// A caregiver id of '0' means none, so the plain name stays.
it.each<[Partial<ChatParticipant>, string]>([
  [{ caregiver_userid: '0' }, 'Ann'],
  [{ userId: 34 }, 'Ann (LABELS.ME)'],
  [{ ...forGeorge, passwordStatus: '' }, 'George (Ann) (LABELS.VIRTUAL)'],
  [{ tenantid: 6, tenantName: 'Pinewater' }, 'Ann [Pinewater]'],
])('names %j', (fields, expected) => {
  expect(participantName(texts, { ...ann, ...fields }, reader)).toBe(expected);
});

// The relation shows for an alternate contact only, so the nurse's 'Son' is dropped.
it.each<[Partial<ChatParticipant>, string[]]>([
  [{ relation: 'Son', roleName: 'Nurse', mobile: '+1 212' }, ['+1 212']],
  [{ dob: '1950-03-07T00:00:00Z', IdentityValue: 'M1' }, ['03/07/1950', 'M1']],
  [
    {
      ...forGeorge,
      roleName: 'Alternate Contact',
      relation: 'Son',
      dob: '1980-01-01',
      caregiver_dob: '1943-11-21',
      caregiver_identityvalue: 'M2',
    },
    ['Son', '11/21/1943', 'M2'],
  ],
])('tells of %j', (fields, expected) => {
  expect(participantDetails({ ...ann, ...fields }).map(({ text }) => text)).toEqual(expected);
});

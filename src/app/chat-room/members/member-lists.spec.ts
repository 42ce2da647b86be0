/*
 * Checks what raw participant rows become: usersList with its merged members, roles and kind of
 * room, then absencesOf with oooMessage for the banner's key. The small builders give complete
 * rows, so a case spells out just the fields it is about. User 34 is the reader in the notice
 * cases.
 */
import type { ChatParticipant } from '../chat-records';
import { absencesOf, oooMessage } from '../out-of-office/absences';
import { usersList } from './member-lists';

/**
 * Ids and most flags are strings here while the expected patientId and roles are numbers, so the
 * conversion is tested along the way.
 */
const staff = (userId: number, fields: Partial<ChatParticipant> = {}): ChatParticipant => ({
  ...{ userId: String(userId), displayName: `User ${userId}`, roleId: '12' },
  ...{ passwordStatus: 'true', is_enrolled: 1, status: '1', participantType: 'user' },
  ...fields,
});
const patient = (userId: number, fields: Partial<ChatParticipant> = {}) =>
  staff(userId, { roleId: '3', roleName: 'Patient', ...fields });
/**
 * Spread over a row, this turns a personal membership into one held through a role.
 */
const through = (participantRole: string) => ({ participantType: 'role', participantRole });
/**
 * The blank passwordStatus counts towards chatWithUserType, while is_enrolled decides
 * isVirtualUserExist.
 */
const virtual = { passwordStatus: '', is_enrolled: 0 };

it('lists each member once with their roles, and counts the removed of a role', () => {
  // User 1 has a personal row and two by role, which merge into roles 12 and 13. User 2 was
  // removed from role 12 but is still there in person, so she is in both lists, and role 12 counts
  // 1 removed.
  const lists = usersList({
    allParticipants: [
      staff(1),
      staff(1, through('12')),
      staff(1, through('13')),
      staff(2, { ...through('12'), deleted: '1' }),
      staff(2),
    ],
    roleParticipants: [12, 13].map((id) => ({ id, name: '' })),
  });
  const short = ({ userId, assignedRoles }: ChatParticipant) => [userId, assignedRoles];
  expect(lists.roomUsers.map(short)).toEqual([
    ['1', [12, 13]],
    ['2', []],
  ]);
  expect(lists.deletedUsers.map(short)).toEqual([['2', [12]]]);
  expect(lists.roleParticipants.map((role) => role.deletedUsersCount)).toEqual([1, 0]);
});

// With two rows, the one who is no patient is the clinician; with three the name stays empty. A
// contact yields the patient's id from caregiver_userid, 61, and not her own 151. The chat is
// Virtual only beside exactly one other active member, so a second staff member makes it Enrolled.
it.each<[string, ChatParticipant[], object]>([
  [
    'a patient and a nurse',
    [patient(61), staff(34)],
    { patientId: 61, clinicianName: 'User 34', chatWithUserType: 'Enrolled' },
  ],
  [
    'a contact',
    [staff(34), staff(35), patient(151, { roleName: 'Alternate Contact', caregiver_userid: '61' })],
    { patientId: 61, clinicianName: '' },
  ],
  [
    'a virtual patient',
    [staff(34), patient(131, virtual)],
    { chatWithUserType: 'Virtual', isVirtualUserExist: true },
  ],
  [
    'a virtual patient among several',
    [staff(34), staff(35), patient(131, virtual)],
    { chatWithUserType: 'Enrolled', isVirtualUserExist: true },
  ],
  [
    'a virtual patient who is gone',
    [staff(34), patient(131, { ...virtual, status: '0', deleted: '1' })],
    { chatWithUserType: 'Enrolled', isVirtualUserExist: false },
  ],
])('tells who the room is with: %s', (_case, allParticipants, expected) => {
  expect(usersList({ allParticipants })).toMatchObject(expected);
});

describe('the out-of-office notice', () => {
  const away = { oooInfo: { isOutOfOffice: true } };
  const word = { oooInfo: { message: 'On rounds' } };

  // A row without a key expects no absence at all.
  it.each<[string, ChatParticipant[], string?]>([
    ['the reader', [staff(34, away)]],
    ['a removed member', [staff(1, { ...away, deleted: '1' })]],
    [
      'an absence to come',
      [staff(1, { oooInfo: { ...away.oooInfo, startDateTime: '2999-01-01T00:00:00Z' } })],
    ],
    ['a record that says nothing', [staff(1, { oooInfo: { isOutOfOffice: false, message: ' ' } })]],
    [
      'one member in two roles',
      [staff(1, away), staff(1, { ...away, ...through('12') })],
      'LABELS.OUT_OF_OFFICE_SINGLE_USER_MSG',
    ],
    ['a word', [staff(1, word)], 'LABELS.OUT_OF_OFFICE_WORD'],
    [
      'two who are away',
      [staff(1, away), staff(2, away)],
      'LABELS.OUT_OF_OFFICE_ON_MULTIPLE_USER_MSG',
    ],
    ['one of each', [staff(1, away), staff(2, word)], 'LABELS.OUT_OF_OFFICE_OFF_MULTIPLE_USER_MSG'],
  ])('for %s', (_case, participants, key) => {
    const absences = absencesOf(participants, 34);
    // The length is checked first because oooMessage reads the first absence and can't take an
    // empty list.
    expect(absences.length > 0 ? oooMessage(absences).key : undefined).toBe(key);
  });
});

/*
 * Checks the pure functions that turn a choice in the new chat sheet into a room to join or a
 * request to create one. The tables take one choice per row, built by spreading the shared
 * fixtures below, so a row shows only what differs. The later tests cover rooms that exist already
 * and what a change of admission discards.
 */
import { UserRow } from '../../core/people/user-row';
import {
  ChatChoice,
  PdgChoice,
  TabChoice,
  existingRoom,
  getChatRoomPayload,
  missingChoice,
  withAdmission,
} from './chat-choice';

const row: UserRow = {
  userId: '61',
  roleId: '3',
  displayname: 'Maria Santos',
  firstname: 'Maria',
  lastname: 'Santos',
  dob: '1950-03-07',
  IdentityValue: 'M1',
};
const person = { userId: '61', label: 'Maria' };
const group = { groupId: '201', groupName: 'Team' };
const pdg: PdgChoice = { kind: 'patientGroup', person, row };
const admission = { admissionId: 'a1', admissionName: 'Spring' };
/**
 * Stands in for translation: slice(7) cuts 'LABELS.' off the key, and the parameter values follow
 * in the order they were passed. The expected topics therefore also pin the order first name, last
 * name, birthday, IdentityValue, admission.
 */
const texts = {
  translate: (key?: string | null, params = {}) =>
    [key?.slice(7), ...Object.values(params)].join(' '),
};

// Columns are the choice, whether admissions are in use, and the key of the first missing part.
// '0' counts as a group without topics, while '1', 1 and true all ask for one. In the last row the
// flag comes from the admission, as admissions are in use.
it.each<[TabChoice, boolean, string | undefined]>([
  [{ kind: 'patient' }, true, 'GENERAL.PATIENT'],
  [{ kind: 'patient', person }, true, 'LABELS.ADMISSION'],
  [{ kind: 'patient', person }, false, undefined],
  [{ kind: 'partner', users: [] }, false, 'GENERAL.PARTNER'],
  [{ kind: 'messageGroup' }, false, 'LABELS.GROUP'],
  [{ kind: 'messageGroup', group: { ...group, allowMultiThreadChat: '0' } }, true, undefined],
  [{ kind: 'messageGroup', group: { ...group, allowMultiThreadChat: '1' } }, false, 'LABELS.TOPIC'],
  [{ ...pdg, row: { ...row, allowMultiThreadChat: 1 } }, false, 'LABELS.TOPIC'],
  [{ ...pdg, admission: { ...admission, allowMultiChatThread: true } }, true, 'LABELS.TOPIC'],
])('names what is missing of choice %#', (choice, hasAdmissions, missing) => {
  expect(missingChoice(choice, hasAdmissions)).toBe(missing);
});

// Ids go in as strings and come out as numbers, except the admission id, which is passed on as it
// is. An admission's own `topic` field ('Old') is ignored in favour of a generated one. In the
// last row the caregiver's columns name the topic, and associatedPatient 62 wins over userId 61.
it.each<[ChatChoice, object, string?]>([
  [
    { kind: 'patient', person: { ...person, userId: '151', associatedPatient: '61' }, admission },
    { userId: 151, associatedPatient: 61 },
    'a1',
  ],
  [
    {
      kind: 'staff',
      users: [
        { userId: '9', name: '' },
        { userId: 4, name: '' },
      ],
    },
    { userIds: [9, 4] },
  ],
  [
    { kind: 'role', roleId: '2', associatedPatient: '61', admissionId: 'a1' },
    { roleId: 2, associatedPatient: 61 },
    'a1',
  ],
  [
    { kind: 'messageGroup', group },
    { topic: 'Team', groupId: 201 },
  ],
  [
    { kind: 'messageGroup', group, topic: { subject: 'Rota' } },
    { topic: 'Rota', groupId: 201 },
  ],
  [pdg, { topic: 'PDG_TOPIC Maria Santos 03/07/1950 M1', patientId: 61 }],
  [
    { ...pdg, admission: { ...admission, topic: 'Old' } },
    { topic: 'PDG_TOPIC_ADMISSION Maria Santos 03/07/1950 M1 Spring', patientId: 61 },
    'a1',
  ],
  [
    {
      ...pdg,
      person: { ...person, associatedPatient: '62' },
      row: { ...row, caregiver_userid: '62', caregiver_displayname: 'George' },
    },
    { topic: 'PDG_TOPIC George', patientId: 62 },
  ],
])('asks for the room of choice %#', (choice, data, admissionId) => {
  // toEqual treats an undefined property like an absent one, so rows may leave out
  // associatedPatient and admissionId.
  expect(getChatRoomPayload(choice, texts)).toEqual({ chatWith: choice.kind, data, admissionId });
});

it('joins a room that is there, and asks to be let in only when not in it', () => {
  const inRoom = (isParticipant: string) =>
    ({ kind: 'messageGroup', group: { ...group, chatRoomId: '7', isParticipant } }) as const;
  expect(existingRoom(inRoom('0'), false)).toEqual({ roomId: 7, mustJoin: true });
  expect(existingRoom(inRoom('1'), false)).toEqual({ roomId: 7, mustJoin: false });
  // A new topic hides the group's room 7: it has no chatRoomId, Number(undefined) is NaN, and NaN
  // > 0 is false, so a room has to be created.
  expect(existingRoom({ ...inRoom('1'), topic: { subject: 'New' } }, false)).toBeUndefined();
});

it("drops an admission's room and topic with the admission", () => {
  const first = withAdmission(pdg, { ...admission, chatRoomId: 7, isParticipant: 0 }) as PdgChoice;
  expect(existingRoom(first, true)).toEqual({ roomId: 7, mustJoin: true });
  // A chosen topic comes before the admission's room, so if this one survived the change to 'a2',
  // the chat would open in room 8 of the former admission.
  const withTopic = { ...first, topic: { subject: 'Labs', chatRoomId: 8 } };
  expect(existingRoom(withAdmission(withTopic, { admissionId: 'a2' }), true)).toBeUndefined();
});

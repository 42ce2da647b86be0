import { ChatThreadType } from '../../../src/app/core/constants/chat-enumerations';
import { ConfigKeys } from '../../../src/app/core/constants/config-keys';
import { Platform } from '../../platform';
import { addContact, addPatient, addStaff } from '../../world/builders';
import { demoAccounts, type Contact } from '../../world/people';
import { switchOff, switchOn } from '../../world/settings';
import type { World } from '../../world/world';
import { tie } from '../enrolment/contacts';
import { addVisit } from '../visits/visits';
import { addRoom } from './builders';
import { asReadBy } from './messages';
import { activeMembers, addRole, memberOf, type Room } from './rooms';
import { threadRow } from './thread-rows';

const { patient, nurse, scheduler } = demoAccounts;
const [nurses, here, there] = [2, 7, 9];

let world: World;

beforeEach(() => {
  world = new Platform().world;
  world.people = world.people.filter(({ id }) => [patient, nurse, scheduler].includes(id));
  Object.assign(world.person(nurse), { siteIds: [here] });
  addStaff(world, { firstName: 'Colleague', siteIds: [here], roleId: 5 });
  addStaff(world, { firstName: 'Far', siteIds: [there] });
  addContact(world, [world.person(patient), addPatient(world)], { firstName: 'Elena' });
});

const named = (firstName: string) => world.people.find((one) => one.firstName === firstName)!;
const namesIn = (room: Room) =>
  activeMembers(world, room).map(({ userId }) => world.person(userId).firstName);

function setStatus(status: 'inactive' | 'deleted'): void {
  tie(named('Elena') as Contact, world.person(patient), { relation: 'Daughter', status });
}

const move = () => Object.assign(world.person(patient), { siteIds: [there] });

it.each<[string, (room: Room) => unknown, string]>([
  ['nothing changes', () => 0, 'Maria Tom Colleague Elena Ann'],
  ['the patient moves', move, 'Maria Tom Elena Far'],
  [
    'her admission is elsewhere',
    (room) => {
      switchOn(world, ConfigKeys.enableMultiAdmissions);
      world.admissions.find(({ id }) => id === (room.admissionId = 'adm-61-2'))!.siteId = there;
    },
    'Maria Tom Elena Far',
  ],
  ['a nurse gets another role', () => (named('Ann').roleId = 5), 'Maria Tom Colleague Elena'],
  [
    'a nurse is replaced',
    () => {
      named('Ann').account = 'disabled';
      addStaff(world, { firstName: 'New', siteIds: [here, there] });
    },
    'Maria Tom Colleague Elena New',
  ],
  ['a colleague leaves', () => (named('Colleague').account = 'disabled'), 'Maria Tom Elena Ann'],
  ['a colleague moves', () => (named('Colleague').siteIds = [there]), 'Maria Tom Elena Ann'],
  ['a contact is switched off', () => setStatus('inactive'), 'Maria Tom Colleague Ann'],
  ['a contact is deleted', () => setStatus('deleted'), 'Maria Tom Colleague Ann'],
  [
    'somebody with the role was removed by name',
    (room) => (memberOf(world, room, nurse)!.removedAt = 1),
    'Maria Tom Colleague Elena',
  ],
])("a patient's chat with all nurses, when %s", (_what, change, names) => {
  const memberIds = [scheduler, named('Colleague').id, named('Elena').id];
  const room = addRoom(world, { memberIds, roleIds: [nurses] });
  change(room);
  expect(namesIn(room)).toEqual(names.split(' '));
  for (const { id, firstName } of world.people) {
    expect(Boolean(memberOf(world, room, id))).toBe(names.split(' ').includes(firstName));
  }
});

it.each<[string, () => unknown, string]>([
  ['is with a nurse who has left', () => (named('Ann').account = 'disabled'), 'Maria Tom'],
  ['has lost its last nurse', () => (world.visits[0].staffIds = []), 'Maria Tom'],
  [
    'nobody has whose planner works elsewhere now',
    () => {
      world.visits[0].staffIds = [];
      world.person(scheduler).siteIds = [there];
    },
    'Maria',
  ],
  ['is handed over', () => (world.visits[0].staffIds = [named('Far').id]), 'Maria Far'],
  ['goes to another patient', () => (world.visits[0].patientId = 1), 'Maria'],
  ['is deleted', () => (world.visits = []), 'Maria Ann'],
])('the chat of a visit that %s', (_what, change, names) => {
  world.visits = [];
  const room = addRoom(world, { memberIds: [patient], visit: addVisit(world) });
  expect(namesIn(room)).toEqual(['Maria', 'Ann']);
  change();
  expect(namesIn(room)).toEqual(names.split(' '));
});

it("is still called by the nurse's name when she has lost the patient", () => {
  const room = addRoom(world);
  Object.assign(world.person(patient), { siteIds: [there] });
  expect(threadRow(world, room, memberOf(world, room, patient)!).chatHeading).toBe('Ann Lee');
});

it('leaves the recipients of a message to many as they are', () => {
  const memberIds = [patient, named('Elena').id];
  const rooms = [ChatThreadType.BROADCAST, ChatThreadType.MASKED].map((kind) =>
    addRoom(world, { kind, createdBy: nurse, memberIds, siteIds: [here] }),
  );
  move();
  setStatus('deleted');
  expect(rooms.map(namesIn)).toEqual([
    ['Ann', 'Maria', 'Elena'],
    ['Ann', 'Maria', 'Elena'],
  ]);
});

it('puts a newcomer where the team has the chat: in the inbox, or in the archive', () => {
  const rooms = [nurse, undefined].map((archivedBy) => {
    const room = addRoom(world, { memberIds: [] }, [{ fromId: patient, text: 'Thank you' }]);
    addRole(world, room, nurses).forEach((one) => (one.archivedBy = archivedBy));
    return room;
  });
  const { id } = addStaff(world, { siteIds: [here] });
  expect(rooms.map((room) => memberOf(world, room, id)?.archivedBy)).toEqual([id, undefined]);
});

it('shows a newcomer what was just written, where newcomers see no history', () => {
  switchOff(world, ConfigKeys.showChatHistoryToNewParticipant);
  const lines = ['My test is positive', 'I have a fever'].map((text) => ({
    fromId: patient,
    text,
  }));
  const room = addRoom(world, { memberIds: [], roleIds: [nurses] }, lines);
  move();
  const newcomer = memberOf(world, room, named('Far').id)!;
  expect(asReadBy(room, newcomer).messages).toEqual([room.messages[1]]);
});

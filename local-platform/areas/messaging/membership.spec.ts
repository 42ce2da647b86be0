/*
 * Checks who is in a chat once the world around it has changed, through sites, roles, accounts,
 * contacts or visits, and what a newcomer then gets to read. Most tests build a room, change the
 * world and ask for the members again, without telling the room about the change. Each starts from
 * a fresh world that is cut down to a patient, a nurse and a scheduler, Maria, Ann and Tom, plus a
 * few added people, so that the expected names can be written out in full. Their order is compared
 * as well.
 */
import { ChatThreadType } from '../../../src/app/core/constants/chat-enumerations';
import { ConfigKeys } from '../../../src/app/core/constants/config-keys';
import { Platform } from '../../platform';
import { addContact, addPartner, addPatient, addStaff } from '../../world/builders';
import { stopVisitClock } from '../../world/clock';
import { demoAccounts, type Contact } from '../../world/people';
import { switchOff, switchOn } from '../../world/settings';
import type { World } from '../../world/world';
import { tie } from '../enrolment/contacts';
import { dateOf, fromToday, instantOf, occurrences } from '../visits/series';
import { addVisit, detach } from '../visits/visits';
import { addRoom } from './builders';
import { addMessage, asReadBy, markRead, unreadMessages } from './messages';
import {
  activeMembers,
  addMember,
  addRole,
  memberOf,
  removeRole,
  type Member,
  type Room,
} from './rooms';
import { threadRow } from './thread-rows';

const { patient, nurse, scheduler } = demoAccounts;
/**
 * The id of the nurses' role, then two sites: the one where Ann works at the start, and the one to
 * which people move.
 */
const [nurses, here, there] = [2, 7, 9];

/**
 * Replaced before each test, so the helpers below look it up when they are called and keep nothing
 * of it.
 */
let world: World;

beforeEach(() => {
  world = new Platform().world;
  world.people = world.people.filter(({ id }) => [patient, nurse, scheduler].includes(id));
  Object.assign(world.person(nurse), { siteIds: [here] });
  // With another role than the nurses', this colleague is in a chat by name or through role 5,
  // never through the nurses' role.
  addStaff(world, { firstName: 'Colleague', siteIds: [here], roleId: 5 });
  addStaff(world, { firstName: 'Far', siteIds: [there] });
  // Elena is tied to two patients, so that setStatus ends her tie to Maria while the other one
  // remains.
  addContact(world, [world.person(patient), addPatient(world)], { firstName: 'Elena' });
});

// startLast sets the visit clock to yesterday noon; without this, that time would last into the
// next test.
afterEach(() => stopVisitClock());

const named = (firstName: string) => world.people.find((one) => one.firstName === firstName)!;
/**
 * First names in the order in which the room gives its active members. Asking for them is also a
 * step of its own in some tests, where the members in between two changes matter.
 */
const namesIn = (room: Room) =>
  activeMembers(world, room).map(({ userId }) => world.person(userId).firstName);

function setStatus(status: 'inactive' | 'deleted'): void {
  tie(named('Elena') as Contact, world.person(patient), { relation: 'Daughter', status });
}

/**
 * A function, since Far is made anew, with a new id, for each test.
 */
const far = () => named('Far').id;

/** The last nurse of a patient who has moved finds a colleague for her. */
function moveAndInvite(room: Room): Member {
  // The members are asked for after the move and before the invitation, so the room has gone
  // through the state in which Ann has lost her patient and no colleague is there yet.
  move();
  namesIn(room);
  return addMember(room, far());
}

/** From the day after its last one on, the visit is the far colleague's. */
function handOver(firstDay: string, until = firstDay): void {
  // Expects the visit under test to be the first one in the world. It repeats weekly until the
  // given day, so without `until` it takes place once. handOver(day(-2), day(4)) has its one time
  // two days ago, as the next would be on day 5, after the end.
  const [old] = world.visits;
  const repeat = { type: 'weekly', interval: 1, until } as const;
  Object.assign(old, { start: `${firstDay}T09:00`, end: `${firstDay}T10:00`, repeat });
  // The new half starts in 2099, so if the chat goes to Far, it is because the old half is over
  // and not because the new one has begun.
  old.continuedById = addVisit(world, { start: '2099-12-31T09:00', staffIds: [far()] }).id;
}

const day = (days: number) => dateOf(fromToday(world.tenant.timeZone, days));

/** The last visit of the old half was answered by itself, and so has a record of its own. */
function answerLast(): void {
  const [old] = world.visits;
  // Call it after handOver, which sets the repetition. The detached record lands at the end of
  // `world.visits`, where the callers pick it up.
  detach(world, old, occurrences(old).at(-1)!);
}

/** It began on that day, after its planned end, and nobody has stopped it by yesterday noon. */
function startLast(days: number): void {
  // Starting a week earlier gives two times: startLast(-1) has them on days -8 and -1, since day 6
  // lies behind the end on day 4.
  handOver(day(days - 7), day(4));
  answerLast();
  const last = world.visits.at(-1)!;
  last.timeIn = { at: `${day(days)}T11:00` };
  // For startLast(-1) it is one hour after the late start, so the visit still runs and Ann keeps
  // the chat. For startLast(-2) it is 25 hours, and the chat goes to Far although nobody has
  // stopped the visit.
  stopVisitClock(instantOf(`${day(-1)}T12:00`, last.timeZone));
}

const nadia = (fields = {}) => addPartner(world, { firstName: 'Nadia', ...fields });

/**
 * Afterwards Maria's site is 9 and no longer one of Ann's, who works at 7.
 */
const move = () => Object.assign(world.person(patient), { siteIds: [there] });

// Each row has a title, the change and the names expected after it. Ann is in this chat through
// her role alone; Tom, Colleague and Elena are in it by name.
it.each<[string, (room: Room) => unknown, string]>([
  ['nothing changes', () => 0, 'Maria Tom Colleague Elena Ann'],
  ['the patient moves', move, 'Maria Tom Elena Far'],
  [
    'her admission is elsewhere',
    (room) => {
      // Maria herself stays at her site, so the row shows that the admission's site decides. The
      // assignment inside `find` also ties the room to that admission.
      switchOn(world, ConfigKeys.enableMultiAdmissions);
      world.admissions.find(({ id }) => id === (room.admissionId = 'adm-61-2'))!.siteId = there;
    },
    'Maria Tom Elena Far',
  ],
  ['a nurse gets another role', () => (named('Ann').roleId = 5), 'Maria Tom Colleague Elena'],
  [
    'a nurse is replaced',
    () => {
      // New joins without being invited, because she has the role and works at the patient's site.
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
  // Both ways of asking must agree, for everybody in the world and not just for those expected in
  // the chat.
  for (const { id, firstName } of world.people) {
    expect(Boolean(memberOf(world, room, id))).toBe(names.split(' ').includes(firstName));
  }
});

// Here nobody is in by role. Ann stays beyond the loss of her patient until a colleague who was
// invited has read the chat, so that it is not left without a reader.
it.each<[string, (room: Room) => unknown, string]>([
  ['the patient moves', move, 'Maria Ann'],
  [
    "the patient moves and only an agency's nurse is left, who can't invite a colleague",
    (room) => {
      addMember(room, nadia({ siteIds: [there] }).id);
      move();
    },
    'Maria Ann Nadia',
  ],
  ['the nurse gets another site', () => (named('Ann').siteIds = [there]), 'Maria Ann'],
  ['she has invited a colleague of the new site', moveAndInvite, 'Maria Ann Far'],
  ['that colleague has read it', (room) => markRead(room, moveAndInvite(room)), 'Maria Far'],
  [
    'that colleague reads it while she writes an answer',
    (room) => {
      // The one difference to the row before: Ann has read the chat herself, and this keeps her in
      // it when Far reads it too.
      markRead(room, memberOf(world, room, nurse)!);
      markRead(room, moveAndInvite(room));
    },
    'Maria Ann Far',
  ],
  [
    'that colleague loses the patient too',
    (room) => {
      // Far takes over by reading, and asking for the names lets the room notice it. Losing the
      // patient afterwards neither removes Far nor brings Ann back.
      markRead(room, moveAndInvite(room));
      namesIn(room);
      named('Far').siteIds = [here];
    },
    'Maria Far',
  ],
  [
    'the nurse leaves the clinic',
    () => {
      // Unlike a nurse who merely has another site, one whose account is disabled does not stay
      // on, even if no one of the clinic remains.
      move();
      named('Ann').account = 'disabled';
    },
    'Maria',
  ],
])("a patient's chat with one nurse, when %s", (_what, change, names) => {
  const room = addRoom(world, {}, [{ fromId: patient, text: 'I have a fever' }]);
  change(room);
  expect(namesIn(room)).toEqual(names.split(' '));
});

// The members follow the visit: whoever has it is in its chat, and Tom steps in when nobody has.
it.each<[string, (room: Room) => unknown, string]>([
  ['is with a nurse who has left', () => (named('Ann').account = 'disabled'), 'Maria Tom'],
  ['has lost its last nurse', () => (world.visits[0].staffIds = []), 'Maria Tom'],
  [
    'nobody has whose planner works elsewhere now',
    () => {
      // With Tom at the other site there is nobody to step in, so Ann keeps the chat.
      world.visits[0].staffIds = [];
      world.person(scheduler).siteIds = [there];
    },
    'Maria Ann',
  ],
  ['is handed over', () => (world.visits[0].staffIds = [far()]), 'Maria Far'],
  ['goes to an agency', () => (world.visits[0].staffIds = [nadia().id]), 'Maria Nadia'],
  [
    "goes to an agency's nurse who then leaves",
    () => (world.visits[0].staffIds = [nadia({ account: 'disabled' }).id]),
    'Maria Tom',
  ],
  ['goes to another patient', () => (world.visits[0].patientId = 1), 'Maria Ann'],
  [
    'goes to another patient, with a guest from an agency',
    (room) => {
      addMember(room, nadia().id);
      world.visits[0].patientId = 1;
    },
    'Maria Ann Nadia',
  ],
  [
    'a colleague has answered about while nobody had it',
    (room) => {
      // Tom writes while the chat is his, and therefore stays when Far gets the visit.
      world.visits[0].staffIds = [];
      addMessage(world, room, { fromId: scheduler, text: 'We will send a nurse' });
      world.visits[0].staffIds = [far()];
    },
    'Maria Tom Far',
  ],
  [
    'has lost a role again, whose people had written',
    (room) => {
      // The opposite of the row before: people who came with a role leave with it, even if they
      // have written.
      addRole(world, room, 5);
      addMessage(world, room, { fromId: named('Colleague').id, text: 'It is in stock' });
      removeRole(world, room, 5);
    },
    'Maria Ann',
  ],
  ['is over, and goes on with a nurse of its own', () => handOver('2020-01-06'), 'Maria Far'],
  ['has had its last time, before its last day', () => handOver(day(-2), day(4)), 'Maria Far'],
  ['runs late at its last time', () => startLast(-1), 'Maria Ann'],
  ['has had its last time the day before, never stopped', () => startLast(-2), 'Maria Far'],
  [
    'will have its last one soon, which was answered by itself',
    () => {
      // The times are on days -5 and 2, so the detached one is still to come and Ann keeps the
      // chat.
      handOver(day(-5), day(8));
      answerLast();
    },
    'Maria Ann',
  ],
  [
    'is over, but for one that was moved behind its last day',
    () => {
      handOver(day(-8), day(-1));
      answerLast();
      // The last time moves from day -1 to day 3, behind the end of the repetition, and does not
      // hold the chat back from Far.
      Object.assign(world.visits.at(-1)!, { start: `${day(3)}T09:00`, end: `${day(3)}T10:00` });
    },
    'Maria Far',
  ],
  ['will go on with another nurse later', () => handOver('2099-01-06'), 'Maria Ann'],
  ['is deleted', () => (world.visits = []), 'Maria Ann'],
])('the chat of a visit that %s', (_what, change, names) => {
  // Emptied first, so that the visit made for the room is `world.visits[0]`, on which the rows and
  // handOver rely.
  world.visits = [];
  const room = addRoom(world, { memberIds: [patient], visit: addVisit(world) });
  expect(namesIn(room)).toEqual(['Maria', 'Ann']);
  change(room);
  expect(namesIn(room)).toEqual(names.split(' '));
});

it('a role that is invited again finds the chat in its inbox, also who had archived it', () => {
  const room = addRoom(world, { memberIds: [], roleIds: [nurses] });
  // The mark must be gone after the second invitation, or the chat would come back unseen in Ann's
  // archive.
  memberOf(world, room, nurse)!.archivedBy = nurse;
  removeRole(world, room, nurses);
  expect(namesIn(room)).toEqual(['Maria']);
  addRole(world, room, nurses);
  expect(memberOf(world, room, nurse)).toMatchObject({ archivedBy: undefined });
});

// Ann is no longer an active member then, yet Maria's list still shows a name that she knows.
it("is still called by the nurse's name when she has left", () => {
  const room = addRoom(world);
  named('Ann').account = 'disabled';
  expect(threadRow(world, room, memberOf(world, room, patient)!).chatHeading).toBe('Ann Lee');
});

it('leaves the recipients of a message to many as they are', () => {
  const memberIds = [patient, named('Elena').id];
  const rooms = [ChatThreadType.BROADCAST, ChatThreadType.MASKED].map((kind) =>
    addRoom(world, { kind, createdBy: nurse, memberIds, siteIds: [here] }),
  );
  // Either change would cost somebody a place in an ordinary chat; here the recipients stay those
  // to whom it was sent.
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
    // Both rooms get the nurses, who have archived the first and not the second.
    addRole(world, room, nurses).forEach((one) => (one.archivedBy = archivedBy));
    return room;
  });
  const { id } = addStaff(world, { siteIds: [here] });
  // The newcomer's mark is her own id and not Ann's, because `archivedBy` names the member whose
  // archive it is.
  expect(rooms.map((room) => memberOf(world, room, id)?.archivedBy)).toEqual([id, undefined]);
});

it.each([true, false])(
  'gives a newcomer to read what nobody of the clinic has (with the history: %s)',
  (showsHistory) => {
    const change = showsHistory ? switchOn : switchOff;
    change(world, ConfigKeys.showChatHistoryToNewParticipant);
    world.visits = [];
    // Ann's answer comes second, so the last two messages are those that nobody of the clinic has
    // dealt with; `slice(2)` below stands for them.
    const room = addRoom(world, { memberIds: [patient], visit: addVisit(world) }, [
      { fromId: patient, text: 'My test is positive' },
      { fromId: nurse, text: 'I will call you' },
      { fromId: patient, text: 'My line is bleeding' },
      { fromId: patient, text: 'Can you come today?' },
    ]);
    // Gives two lists of texts for a member: what is shown, and what of it counts as unread.
    const textsFor = (id: number) => {
      const reader = memberOf(world, room, id)!;
      const seen = asReadBy(room, reader);
      return [seen.messages, unreadMessages(seen, reader)].map((list) =>
        list.map((one) => one.text),
      );
    };
    const texts = room.messages.map(({ text }) => text);
    world.visits[0].staffIds = [far()];
    // The setting changes how much Far is shown, but not what is unread: the two open messages in
    // both cases.
    expect(textsFor(far())).toEqual([showsHistory ? texts : texts.slice(2), texts.slice(2)]);

    markRead(room, memberOf(world, room, far())!);
    world.visits[0].staffIds = [nurse];
    // Ann was in the chat before, so she sees everything whatever the setting, and nothing is
    // unread since Far has read it.
    expect(textsFor(nurse)).toEqual([texts, []]);

    // The earlier messages have been read by then, so without the history Colleague is shown just
    // what Tom writes now.
    world.visits[0].staffIds = [named('Colleague').id];
    addMessage(world, room, { fromId: scheduler, text: 'Who goes there?' });
    const news = ['Who goes there?'];
    expect(textsFor(named('Colleague').id)).toEqual([
      showsHistory ? [...texts, ...news] : news,
      news,
    ]);

    const { id: agency } = addPartner(world);
    world.visits[0].staffIds = [agency];
    addMessage(world, room, { fromId: patient, text: 'The pump beeps' });
    // Reading by an agency's nurse counts as well: the next nurse of the clinic finds nothing
    // unread.
    markRead(room, memberOf(world, room, agency)!);
    world.visits[0].staffIds = [addStaff(world, { siteIds: [here] }).id];
    expect(textsFor(world.visits[0].staffIds[0])[1]).toEqual([]);
  },
);

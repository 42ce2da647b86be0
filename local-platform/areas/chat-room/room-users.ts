/*
 * Lists the people of a room for somebody who is, or once was, one of its members. Members are
 * first narrowed to those the asker may know about, then turned into rows, one for each way of
 * taking part. The list of current direct participants is picked from these rows, so it obeys the
 * same limits.
 */
import type { ChatParticipant, ChatRoomUsers } from '../../../src/app/chat-room/chat-records';
import { ApiEndpoints } from '../../../src/app/core/constants/api-endpoints';
import { AppConstants } from '../../../src/app/core/constants/app-constants';
import { ParticipantType } from '../../../src/app/core/constants/chat-enumerations';
import { Refusal, type Route } from '../../server/route';
import { isInPatientGroup } from '../../world/patient-access';
import { hasAccount, relationTo, type Person } from '../../world/people';
import { avatarOf } from '../../world/pictures';
import { nameFor } from '../../world/names';
import type { World } from '../../world/world';
import { holdsRole } from '../messaging/membership';
import { activeMembers, findRoom, type Member, type Room } from '../messaging/rooms';
import { mayKnow } from './delivery';

const { configFalse, configTrue, trueAsString } = AppConstants;

export const roomUsersRoute: Route = {
  method: 'GET',
  endpoint: ApiEndpoints.getRoomUsers,
  answer: ({ query, user }, { world }): { success: true; data: ChatRoomUsers } => {
    const room = findRoom(world, query['targetId']);
    const members = room ? activeMembers(world, room) : [];
    // The asker is looked up among all entries, removed ones included, because a removed member
    // still gets an answer here. An unknown room and a room never joined are refused alike.
    const asker = room?.members.find(({ userId }) => userId === user.id);
    if (!room || !asker) throw new Refusal(403, 'You are not part of this chat.');

    // `includes` compares objects, so this relies on `activeMembers` returning the very entries of
    // `room.members`, not copies.
    const isIn = (member: Member) => members.includes(member);
    const isOut = !isIn(asker);
    // Somebody who is no longer in the room learns that, and nothing else.
    const known = isOut ? [asker] : room.members.filter((one) => isIn(one) || one.removedAt);
    // Removed members appear only if archived users were asked for. That goes for a removed asker
    // too: without the parameter even their own row is left out and the list is empty.
    const allParticipants = known
      .filter((one) => isIn(one) || query['includeArchivedUsers'] === trueAsString)
      .filter(({ userId }) => mayKnow(room, user, userId))
      .flatMap((member) => rowsOf(world, room, member, user, !isIn(member)));
    // The name comes from the first person found with the role, and stays empty if nobody holds
    // it.
    const roleParticipants = (isOut ? [] : room.roleIds).map((id) => ({
      id,
      name: world.people.find(({ roleId }) => roleId === id)?.roleName ?? '',
    }));
    const chatParticipants = allParticipants.filter(
      ({ participantType, deleted }) =>
        participantType === ParticipantType.USER && deleted === configFalse,
    );
    return { success: true, data: { allParticipants, chatParticipants, roleParticipants } };
  },
};

/**
 * For whom a relative is in the room. In a room about nobody that is their only patient: one of
 * several would say nothing.
 */
function patientOf(world: World, { patientId }: Room, { patientIds = [] }: Person) {
  // For a contact of patients 7 and 9, a room about 7 leaves just 7. In a room about nobody both
  // remain, so `others` is not empty and the result is undefined, whereas a contact of 7 alone
  // still gives 7.
  const [id, ...others] = patientId ? patientIds.filter((one) => one === patientId) : patientIds;
  return id && !others.length ? world.person(id) : undefined;
}

/** One row for each way in which the member takes part. */
function rowsOf(
  world: World,
  room: Room,
  { userId, isDirect }: Member,
  asker: Person,
  isRemoved: boolean,
): ChatParticipant[] {
  const person = world.person(userId);
  const isOfRole = holdsRole(world, room, person);
  const patient = patientOf(world, room, person);
  // Both kinds of row share these fields. For an asker of the patient group the spread adds
  // nothing, so the private keys are absent rather than empty. `deleted` and `status` are always
  // opposites.
  const row = {
    userId: String(userId),
    displayName: nameFor(world, person, asker),
    avatar: avatarOf(world, person),
    roleId: String(person.roleId),
    roleName: person.roleName,
    siteId: person.siteIds[0] ?? null,
    caregiver_userid: patient?.id ?? null,
    caregiver_displayname: patient && nameFor(world, patient, asker),
    tenantid: world.tenant.id,
    tenantName: world.tenant.name,
    // Patients get nobody's number or record.
    ...(!isInPatientGroup(asker) && {
      relation: person.contact && patient && relationTo(person, patient),
      mobile: person.mobile,
      dob: person.dateOfBirth,
      IdentityValue: person.mrn,
      caregiver_dob: patient?.dateOfBirth,
      caregiver_identityvalue: patient?.mrn,
    }),
    deleted: isRemoved ? configTrue : configFalse,
    status: isRemoved ? configFalse : configTrue,
    passwordStatus: hasAccount(person) ? trueAsString : '',
    is_enrolled: Number(hasAccount(person)),
    oooInfo: person.outOfOffice ?? null,
  };
  const { USER, ROLE } = ParticipantType;
  // Somebody invited directly who also holds a role of the room gets two rows, and a mere role
  // holder gets one. Whoever is neither, such as a removed member whose role has left the room,
  // still gets the USER row, so no member goes missing.
  return [
    ...(isDirect || !isOfRole ? [{ ...row, participantType: USER }] : []),
    ...(isOfRole ? [{ ...row, participantType: ROLE, participantRole: person.roleId }] : []),
  ];
}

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
import { findRoom, type Member, type Room } from '../messaging/rooms';
import { mayKnow } from './delivery';

const { configFalse, configTrue, trueAsString } = AppConstants;

export const roomUsersRoute: Route = {
  method: 'GET',
  endpoint: ApiEndpoints.getRoomUsers,
  answer: ({ query, user }, { world }): { success: true; data: ChatRoomUsers } => {
    const room = findRoom(world, query['targetId']);
    const asker = room?.members.find(({ userId }) => userId === user.id);
    if (!room || !asker) throw new Refusal(403, 'You are not part of this chat.');

    // Somebody who was removed learns that, and nothing else.
    const allParticipants = (asker.removedAt ? [asker] : room.members)
      .filter(({ userId }) => mayKnow(room, user, userId))
      .filter(({ removedAt }) => !removedAt || query['includeArchivedUsers'] === trueAsString)
      .flatMap((member) => rowsOf(world, room, member, user));
    const roleParticipants = (asker.removedAt ? [] : room.roleIds).map((id) => ({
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

/** For whom a relative is in the room. Where that is nobody, one of several patients says nothing. */
function patientOf(world: World, { patientId = 0 }: Room, { patientIds = [] }: Person) {
  const [onlyId, ...others] = patientIds;
  const id = patientIds.includes(patientId) ? patientId : !others.length && onlyId;
  return id ? world.person(id) : undefined;
}

/** One row for each way in which the member takes part. */
function rowsOf(
  world: World,
  room: Room,
  { userId, isDirect, roleIds, removedAt }: Member,
  asker: Person,
): ChatParticipant[] {
  const person = world.person(userId);
  const patient = patientOf(world, room, person);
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
    deleted: removedAt ? configTrue : configFalse,
    status: removedAt ? configFalse : configTrue,
    passwordStatus: hasAccount(person) ? trueAsString : '',
    is_enrolled: Number(hasAccount(person)),
    oooInfo: person.outOfOffice ?? null,
  };
  const direct = { ...row, participantType: ParticipantType.USER };
  return [
    ...(isDirect || !roleIds.length ? [direct] : []),
    ...roleIds.map((id) => ({
      ...row,
      participantType: ParticipantType.ROLE,
      participantRole: id,
    })),
  ];
}

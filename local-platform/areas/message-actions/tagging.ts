/*
 * Lists tags, checks a tag against a patient's record, puts tags on messages or a whole thread,
 * and passes tag changes on to the room. `addChatTags` finishes its checks before its first write,
 * so a refused call leaves no message half tagged, and then informs the inboxes through
 * `tellTagChange`. The socket handler writes nothing: it compares the event with the stored
 * `tagIds`, so the change must be stored before the event is sent.
 */
import { ApiEndpoints } from '../../../src/app/core/constants/api-endpoints';
import { AppConstants } from '../../../src/app/core/constants/app-constants';
import { TagType } from '../../../src/app/core/constants/chat-enumerations';
import { ConfigKeys } from '../../../src/app/core/constants/config-keys';
import { Privileges } from '../../../src/app/core/constants/privileges';
import { SocketEvents } from '../../../src/app/core/constants/socket-events';
import type { TagMeta } from '../../../src/app/message-center/tagging/tag-records';
import type { Platform } from '../../platform';
import { fieldsOf, numbersOf } from '../../server/incoming';
import { Answer, Refusal, type Route, type SignedInCall } from '../../server/route';
import type { SocketAnswers } from '../../server/sockets';
import { nameFor } from '../../world/names';
import { isInPatientGroup, readablePatient } from '../../world/patient-access';
import type { Person } from '../../world/people';
import type { Tag } from '../../world/tags';
import { isOn } from '../../world/user-record';
import type { World } from '../../world/world';
import { tellTagChange, witnessesOf } from '../messaging/announcements';
import type { Message } from '../messaging/messages';
import { requireRoom, type Room } from '../messaging/rooms';
import { seesTags, tagRecords } from '../messaging/thread-rows';

const { patientFacing, staffFacing } = AppConstants.tagUserTypes;

function has(tag: Tag, flag: keyof TagMeta): boolean {
  // A tag without `meta` reads as an empty object, so each flag counts as off.
  return !!(JSON.parse(tag.meta ?? '{}') as TagMeta)[flag];
}

export const tagRoutes: Route[] = [
  {
    method: 'GET',
    endpoint: ApiEndpoints.getAlltags,
    answer: ({ query }, { world }) => {
      if (Number(query['patientTenantId']) !== world.tenant.id) {
        throw new Refusal(403, 'These tags belong to another organisation.');
      }
      // Just the exact text 'false' hides tags with `enableIntegration`; without the parameter all
      // are listed. The defaults stand before the spread so that a tag's own colour and meta win.
      return world.tags
        .filter((tag) => query['integrationEnabled'] !== 'false' || !has(tag, 'enableIntegration'))
        .map((tag) => ({ fontColor: '#16282e', meta: '{}', ...tag }));
    },
  },
  {
    method: 'POST',
    endpoint: ApiEndpoints.checkMessageTagIntegration,
    answer: ({ user, query }, { world }) => {
      const patient = readablePatient(world, user, query['patient_id']);
      // The parameter is called `messageId`, but it is looked up among the tags.
      const tag = world.tags.find(({ id }) => id === Number(query['messageId']));
      if (!patient || !tag) return { success: false, message: 'There is no such patient or tag.' };
      // The 400 below is left for one case: a tag with `enableIntegration` and a patient without
      // an `mrn`.
      if (patient.mrn || !has(tag, 'enableIntegration')) return { success: true };
      const message = `${nameFor(world, patient, user)} has no record number.`;
      return new Answer(400, { success: false, status: { code: 400, message } });
    },
  },
];

/** Tags the messages that the call names, or without any the whole thread. */
export function addChatTags({ user, body }: SignedInCall, platform: Platform) {
  const { world } = platform;
  const { chatroomIds, multiple, id, single, admissionId } = fieldsOf(body);
  const [room] = requireRoom(world, numbersOf(chatroomIds)[0], user);
  // '3;7' becomes [3, 7]. A missing value becomes NaN, which equals no tag's id, so `requireTag`
  // refuses it.
  const tagIds = String(multiple).split(';').map(Number);
  const tags = tagIds.map((tagId) => requireTag(world, tagId, user));
  const messages = numbersOf(id).map((messageId) => requireTaggable(room, messageId));
  const isThread = messages.length === 0;
  // Tagging messages takes the setting and the privilege together; for a whole thread, belonging
  // to the staff group is enough.
  if (!mayTagMessages(world, user) && !(isThread && user.group === AppConstants.staffGroupId)) {
    throw new Refusal(403, 'You may not set tags.');
  }
  const targets = isThread ? [room] : messages;
  // One match refuses the whole call: with tags 3 and 7 and a target that has 7, tag 3 is not
  // added either.
  if (targets.some((target) => target.tagIds.some((one) => tagIds.includes(one)))) {
    return { success: false, error: 'One of these tags is there already.' };
  }
  // A `single` that is missing, zero or not a number means no patient, and `Object.assign` below
  // skips the undefined result. This can still refuse, so it stands before the writes.
  const tie = Number(single) ? requirePatient(world, user, room, single, admissionId) : undefined;

  // One tag that needs approval is enough to leave all the named messages unapproved.
  const approvalRequired = tags.some((tag) => has(tag, 'approvalRequired'));
  targets.forEach((target) => target.tagIds.push(...tagIds));
  messages.forEach((message) =>
    Object.assign(message, tie, { areTagsApproved: !approvalRequired }),
  );
  const change = isThread
    ? { inboxTags: tagRecords(world, tagIds, TagType.THREAD) }
    : { messageTags: tagRecords(world, tagIds, TagType.MESSAGE) };
  tellTagChange(platform, room, change, user.id);
  return { success: true, approvalRequired };
}

function mayTagMessages(world: World, user: Person): boolean {
  return (
    isOn(world, ConfigKeys.enableMessageTagging) && user.privileges.includes(Privileges.tagMessage)
  );
}

function requireTag(world: World, id: number, user: Person): Tag {
  const tag = world.tags.find((one) => one.id === id);
  // Patients are refused staff-facing tags and everybody else patient-facing ones; a tag with
  // another `userType` is open to both.
  if (!tag || tag.userType === (isInPatientGroup(user) ? staffFacing : patientFacing)) {
    throw new Refusal(422, 'This tag is not among yours.');
  }
  return tag;
}

function requireTaggable(room: Room, id: number): Message {
  const message = room.messages.find((one) => one.id === id && !one.deletedAt);
  if (!message) throw new Refusal(422, 'One of these messages is no longer there.');
  return message;
}

function requirePatient(world: World, user: Person, room: Room, id: unknown, admissionId: unknown) {
  const patientId = Number(id);
  // The room's own patient needs no further check, since the caller has already been let into the
  // room.
  if (patientId !== room.patientId && !readablePatient(world, user, patientId)) {
    throw new Refusal(403, 'This patient is not at one of your sites.');
  }
  // The admission must belong to this same patient; one of another patient is refused like an
  // unknown one.
  const admission = world.admissions.find(
    (one) => one.id === admissionId && one.patientId === patientId,
  );
  if (admissionId && !admission) throw new Refusal(422, 'This is not an admission of the patient.');
  // Without an admission the key is still there with undefined, so `Object.assign` clears an
  // earlier admission from the message.
  return { patientId, admissionId: admission?.id };
}

export const tagEvents: SocketAnswers = {
  [SocketEvents.updateMessageTags]: ({ user }, [update], platform) => {
    const { world } = platform;
    const [room] = requireRoom(world, update?.currentChatroomId, user);
    // The patient's details are split off here, so `change` can go to every witness and the
    // details just to some.
    const { assosiatedPatient, patientTagInfo, ...change } = update;
    const ids = numbersOf(change.messageIds);
    const tagged = room.messages.filter(({ id }) => ids.includes(id));
    // Each named tag must be stored and the removed one gone. Without `removedTagId` the number is
    // NaN, which matches no stored tag.
    const isStored = ({ tagIds }: Message) =>
      change.tagNames.every(({ id }) => tagIds.includes(Number(id))) &&
      !tagIds.includes(Number(change.removedTagId));
    if (!tagged.every(isStored)) throw new Refusal(409, 'These are not the tags of the message.');
    for (const other of witnessesOf(platform, room, user.id).filter((one) => seesTags(one.user))) {
      // Being in the room gives no right to another patient's details.
      const mayKnow = readablePatient(world, other.user, patientTagInfo?.patientId);
      // `updatedBy` comes after the spread, so a value in the event cannot replace the caller's
      // id.
      other.send(SocketEvents.updateMessageTags, {
        ...change,
        ...(mayKnow && { assosiatedPatient, patientTagInfo }),
        updatedBy: user.id,
      });
    }
  },
};

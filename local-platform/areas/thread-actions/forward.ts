/*
 * Forwards a chat by adding a colleague to its room and, depending on the forwarding behaviour,
 * taking the forwarder out. A caller without the right or an unknown recipient is refused with an
 * error status, while a recipient who doesn't suit gets a normal answer with success false and a
 * message naming the reason. Nothing in the room changes before these checks are through.
 */
import { ApiEndpoints } from '../../../src/app/core/constants/api-endpoints';
import { AppConstants } from '../../../src/app/core/constants/app-constants';
import { ChatThreadType } from '../../../src/app/core/constants/chat-enumerations';
import { ConfigKeys } from '../../../src/app/core/constants/config-keys';
import { Privileges } from '../../../src/app/core/constants/privileges';
import { fieldsOf } from '../../server/incoming';
import { Refusal, type Route } from '../../server/route';
import type { Person } from '../../world/people';
import { displayName } from '../../world/user-record';
import type { World } from '../../world/world';
import { changeMembers } from '../chat-members/member-changes';
import { removeMember } from '../messaging/announcements';
import { isAtSites, mayBeIn, sitesOf } from '../messaging/membership';
import { addMember, memberOf, requireRoom, type Room } from '../messaging/rooms';

const { patientGroupId, messageForwardingBehaviourOptions: behaviours } = AppConstants;

/** The recipient's inbox hears of it through the system message that the forwarder sends next. */
export const forwardRoute: Route = {
  method: 'POST',
  endpoint: ApiEndpoints.rerouteMessage,
  answer: ({ user, body }, platform) => {
    const { world } = platform;
    const { chatroomId, toId, rerouteBehaviour } = fieldsOf(body);
    const [room] = requireRoom(world, chatroomId, user);
    if (!mayForward(user, room)) throw new Refusal(403, 'You may not forward this chat.');
    // A toId that is no number becomes NaN, matches nobody and ends in the 404 below.
    const recipient = world.people.find(({ id }) => id === Number(toId));
    if (!recipient) throw new Refusal(404, 'This person is not known.');
    const message = whyNot(world, room, recipient);
    if (message) return { success: false, data: { error: { message } } };

    // Or the site filter of their inbox would hide it.
    if (!isAtSites(sitesOf(world, room), recipient.siteIds))
      room.siteIds.push(recipient.siteIds[0]);
    room.forwardedToId = recipient.id;
    const setting = world.tenant.config[ConfigKeys.messageForwardingBehaviour];
    // The tenant's setting decides; what the app sends counts only where the setting leaves the
    // choice to the user.
    const behaviour = setting === behaviours.userPreference ? rerouteBehaviour : setting;
    // Both changes to the membership happen inside one call of changeMembers, the recipient
    // joining before the forwarder leaves.
    changeMembers(platform, room, user, () => {
      // Clears any archive mark on the membership, so the forwarded chat doesn't arrive archived.
      addMember(room, recipient.id).archivedBy = undefined;
      if (behaviour === behaviours.removeForwarder) removeMember(platform, room, user.id);
    });
    const invited = { userId: recipient.id, displayName: displayName(recipient) };
    return { success: true, data: { invitedUsersInfo: [invited] } };
  },
};

/**
 * Needs the privilege and a caller who is no patient; broadcasts and masked messages can't be
 * forwarded by anyone.
 */
function mayForward(user: Person, { kind }: Room): boolean {
  return (
    user.privileges.includes(Privileges.messageForwarding) &&
    user.group !== patientGroupId &&
    kind !== ChatThreadType.BROADCAST &&
    kind !== ChatThreadType.MASKED
  );
}

/**
 * Gives the first reason that applies, or undefined when the chat may go to this person.
 * Membership is tested first, so someone already in the chat gets that message even if a later
 * reason holds too.
 */
function whyNot(world: World, room: Room, recipient: Person): string | undefined {
  const name = displayName(recipient);
  if (memberOf(world, room, recipient.id)) return `${name} is already part of this chat.`;
  if (recipient.group === patientGroupId || recipient.account !== 'active' || recipient.branchId) {
    return `A chat can't be forwarded to ${name}.`;
  }
  if (!mayBeIn(world, room, recipient)) {
    return `${name} doesn't work at this patient's site.`;
  }
  return undefined;
}

import { ConfigKeys } from '../../../src/app/core/constants/config-keys';
import { Privileges } from '../../../src/app/core/constants/privileges';
import type { Area } from '../../area';
import { grant, switchOn } from '../../world/settings';
import { invitations } from './invitations';
import { participants } from './participants';
import { roleStaff, rolesRoute } from './roles';
import { roomModes } from './room-modes';

/** Who comes into a chat and who leaves it, and the ways in which a chat goes on elsewhere. */
export const chatMembers: Area = {
  seed: (world) => {
    grant(
      world,
      'staff',
      Privileges.invitePatientsToChatroom,
      Privileges.manageChatRoomParticipants,
    );
    switchOn(
      world,
      ConfigKeys.showPushNotificationForChatRoomInvite,
      ConfigKeys.showChatHistoryToNewParticipant,
    );
  },
  routes: [rolesRoute, invitations, ...participants, ...roomModes],
  graphql: [roleStaff],
};

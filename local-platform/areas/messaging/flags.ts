/*
 * Sets the asking user's flag on a whole chat or on one of its messages, after requireRoom has let
 * the user in.
 */
import { ApiEndpoints } from '../../../src/app/core/constants/api-endpoints';
import { AppConstants } from '../../../src/app/core/constants/app-constants';
import { ConfigKeys } from '../../../src/app/core/constants/config-keys';
import { fieldsOf } from '../../server/incoming';
import type { Route } from '../../server/route';
import { isOn } from '../../world/user-record';
import { requireRoom } from './rooms';

/** A flag is its user's own reminder: nobody else sees it. */
export const flagRoute: Route = {
  method: 'POST',
  endpoint: ApiEndpoints.flagMessage,
  answer: ({ user, body }, { world }) => {
    const { type, chatroom_id, flag_type_id, msg_id } = fieldsOf(body);
    const [room, member] = requireRoom(world, chatroom_id, user);
    // An id that is no number becomes NaN, which equals no level, and so is answered with 0.
    const level = Object.values(AppConstants.flagTypes).find((one) => one === Number(flag_type_id));
    if (level === undefined || !isOn(world, ConfigKeys.enableMessageFlagging)) return { status: 0 };
    if (type === 'thread') {
      member.flag = level;
      return { status: 1 };
    }
    // Flags are kept by user id, so those of others on the same message stay. An unknown message
    // changes nothing.
    const message = room.messages.find(({ id }) => id === Number(msg_id));
    message?.flags.set(user.id, level);
    return { status: message ? 1 : 0 };
  },
};

/*
 * Takes one tag off a room or off one of its messages. Access to the room is checked first, then
 * that the user is staff, and only then is the tag looked up. A tag that is not there gives an
 * ordinary answer with success false, not a refusal.
 */
import { ApiEndpoints } from '../../../src/app/core/constants/api-endpoints';
import { AppConstants } from '../../../src/app/core/constants/app-constants';
import { fieldsOf } from '../../server/incoming';
import { Refusal, type Route } from '../../server/route';
import { tellTagChange } from '../messaging/announcements';
import { requireRoom } from '../messaging/rooms';

export const tagRemovalRoute: Route = {
  method: 'POST',
  endpoint: ApiEndpoints.deleteMessageTag,
  answer: ({ user, body }, platform) => {
    const fields = fieldsOf(body);
    const [room] = requireRoom(platform.world, fields['chatroomId'], user);
    if (user.group !== AppConstants.staffGroupId) throw new Refusal(403, 'Only staff remove tags.');
    const [tagId, messageId] = [Number(fields['tagid']), Number(fields['messageId'])];
    // A messageId that is 0, missing or no number means the room's own tags. An id that no message
    // of the room has ends in the failure below.
    const tagged = messageId ? room.messages.find(({ id }) => id === messageId) : room;
    if (!tagged?.tagIds.includes(tagId)) {
      return { success: false, error: 'This tag has been removed already.' };
    }
    tagged.tagIds = tagged.tagIds.filter((id) => id !== tagId);

    // An inbox row shows a message's tag for as long as any message has it.
    if (!messageId || !room.messages.some(({ tagIds }) => tagIds.includes(tagId))) {
      // If two messages carry a tag, taking it off the first tells nobody, and taking it off the
      // second does.
      const removed = messageId ? { removedMessageTagId: tagId } : { removedInboxTagId: tagId };
      tellTagChange(platform, room, removed, user.id);
    }
    return { success: true };
  },
};

import { ConfigKeys } from '../../../src/app/core/constants/config-keys';
import type { Area } from '../../area';
import { switchOn } from '../../world/settings';
import { addDemoRooms } from './demo-rooms';
import { flagRoute } from './flags';
import { inboxList } from './inbox-list';
import { liveRooms } from './live-rooms';
import { uploads } from './uploads';

/** Chat rooms and their messages: what the inbox, new chats and the chat room all stand on. */
export const messaging: Area = {
  seed: (world) => {
    world.rooms = [];
    world.messageGroups = [];
    addDemoRooms(world);
    switchOn(world, ConfigKeys.enableMessageFlagging, ConfigKeys.enableMessageTagging);
  },
  routes: [...inboxList, flagRoute, ...uploads],
  events: liveRooms,
};

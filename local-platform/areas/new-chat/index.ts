import { ConfigKeys } from '../../../src/app/core/constants/config-keys';
import type { Area } from '../../area';
import { switchOn } from '../../world/settings';
import { createChatRoom } from './create-room';
import { groupRoutes } from './groups';
import { startNewChat } from './patient-side';

/** Whom a user may start a chat with, and the rooms that come of it. */
export const newChat: Area = {
  seed: (world) => {
    world.patientsChoose = 'roles';
    switchOn(world, ConfigKeys.allowVirtualPatient);
  },
  routes: [startNewChat, createChatRoom, ...groupRoutes],
};

import type { Area } from '../../area';
import { deliveryRoute } from './delivery';
import { historyRoute } from './history';
import { roomUsersRoute } from './room-users';

/** What the page of a room reads: its history, its members, and who has read a message. */
export const chatRoom: Area = { routes: [deliveryRoute, historyRoute, roomUsersRoute] };

export { RoomChannel } from './channel/room-channel';
export { isDeleted, isMessageSending, liveRow, toChatMessage } from './chat-message';
export type * from './chat-records';
export type * from './chat-room.events';
export { RoomDrafts } from './composer/room-drafts';
export {
  addRow,
  changeRow,
  prependPage,
  takeNewestPage,
  takeQueueChange,
} from './history/merge-rows';
export { MessageText } from './markup/message-text';
export { getDeletedDateTime } from './rows/deletion';
export { UnsentMark } from './rows/unsent-mark';

export const loadChatPageModule = () => import('./chat-page-module').then((m) => m.ChatPageModule);

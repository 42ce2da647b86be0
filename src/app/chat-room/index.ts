export { RoomChannel } from './channel/room-channel';
export { isDeleted, isMessageSending } from './chat-message';
export type * from './chat-records';
export type * from './chat-room.events';
export { PlainComposer } from './composer/plain-composer';
export { ChatRows } from './history/chat-rows';
export { MessageText } from './markup/message-text';
export { getDeletedDateTime } from './rows/deletion';
export { UnsentMark } from './rows/unsent-mark';

export const loadChatPageModule = () => import('./chat-page-module').then((m) => m.ChatPageModule);

export { RoomChannel } from './channel/room-channel';
export { isMessageSending, toChatMessage } from './chat-message';
export type * from './chat-records';
export type * from './chat-room.events';
export { MessageText } from './markup/message-text';
export { shownMarkup } from './markup/shown-markup';

export const loadChatPageModule = () => import('./chat-page-module').then((m) => m.ChatPageModule);

import { SocketEvents } from '../../../src/app/core/constants/socket-events';
import type { Platform } from '../../platform';
import type { SocketClient } from '../../server/sockets';
import { witnessesOf } from './announcements';
import type { Room } from './rooms';

/** Ends the typing of each connection that is at it. */
const endings = new WeakMap<SocketClient, () => void>();

export function startTyping(
  platform: Platform,
  client: SocketClient,
  room: Room,
  text: string,
): void {
  const tell = (word: string | false) =>
    witnessesOf(platform, room, client.user.id).forEach((other) =>
      other.send(SocketEvents.userTyping, word),
    );
  tell(text);
  // An app reports the end two seconds after the last key; its page may be closed by then.
  if (!endings.has(client)) client.socket.once('disconnect', () => endTyping(client));
  endings.set(client, () => tell(false));
}

export function endTyping(client: SocketClient): void {
  const end = endings.get(client);
  if (!end) return;
  endings.set(client, () => undefined);
  end();
}

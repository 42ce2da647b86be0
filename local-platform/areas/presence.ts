import { SocketEvents } from '../../src/app/core/constants/socket-events';
import type { Area } from '../area';
import { isRecord } from '../server/incoming';

/** Who is there: the live connection from its confirmation to its end. */
export const presence: Area = {
  events: {
    [SocketEvents.isConnected]: () => [],
    [SocketEvents.hello]: () => undefined,
    [SocketEvents.joinToApp]: (client, [record], { world, sockets }) => {
      // Events go to the user of the session, whoever the client says it is.
      if (!isRecord(record) || Number(record['user']) !== client.user.id) {
        return;
      }
      sockets.join(client);
      return ['true', world.nextId(), client.user.id, client.id];
    },
    [SocketEvents.forseDisconnect]: (client) => {
      client.socket.disconnect(true);
    },
  },
};

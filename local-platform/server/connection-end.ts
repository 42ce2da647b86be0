import type { EventEmitter } from 'node:events';

import type { Socket } from 'socket.io';

/** The WebSocket close code of a tab that is closed or reloaded. */
const goingAway = 1001;

/** Calls back at the disconnect. A lost connection is one that neither side meant to end. */
export function onConnectionEnd(socket: Socket, ended: (wasLost: boolean) => void): void {
  let isTabClosed = false;
  // Socket.IO reports a closed tab and a lost network alike; only the WebSocket knows the code.
  const { socket: webSocket } = socket.conn.transport as unknown as { socket: EventEmitter };
  webSocket.prependOnceListener('close', (code) => (isTabClosed = code === goingAway));
  socket.once('disconnect', (reason) => {
    ended(!isTabClosed && !reason.endsWith('namespace disconnect'));
  });
}

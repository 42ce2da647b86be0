// The check of a token hands out a session at once. It opens no more than its holder may see.
import { ApiEndpoints } from '../../../src/app/core/constants/api-endpoints';
import { SocketEvents } from '../../../src/app/core/constants/socket-events';
import { fieldsOf } from '../../server/incoming';
import type { Session } from '../../server/sessions';
import type { LinkClaims } from '../../world/link-tokens';
import type { World } from '../../world/world';
import { itemCalls } from './item-calls';

interface WaitingSession {
  session: Session;
  linkToken: string;
}

declare module '../../world/world' {
  interface World {
    /** Opened by links whose holders have not passed the check, by the id of that check. */
    waitingSessions: Map<string, WaitingSession>;
  }
}

const connection: readonly string[] = [
  ApiEndpoints.logout,
  SocketEvents.isConnected,
  SocketEvents.hello,
  SocketEvents.joinToApp,
  SocketEvents.forseDisconnect,
];

export function confineUntilChecked(
  world: World,
  checkId: string,
  waiting: WaitingSession,
  { flow, itemId }: LinkClaims,
): void {
  waiting.session.allows = (name, values) =>
    name === ApiEndpoints.logout ||
    // That a code was sent goes into the document's history.
    (name === 'createDocumentActivity' &&
      flow === 'document' &&
      Number(fieldsOf(values['params'])['documentId']) === itemId);
  world.waitingSessions.set(checkId, waiting);
}

/** Nobody was asked who they are, so that the link alone decides what it opens. */
export function confineToItem(world: World, session: Session, claims: LinkClaims): void {
  session.allows = (name, values) =>
    connection.includes(name) || !!itemCalls(world, claims)[name]?.(values);
}

/** Only the browser that has passed the check: others may hold the link too, and wait for this. */
export function releaseSession(world: World, linkToken: unknown, session: Session): void {
  for (const [checkId, waiting] of world.waitingSessions) {
    if (waiting.linkToken !== linkToken || waiting.session !== session) continue;
    delete waiting.session.allows;
    world.waitingSessions.delete(checkId);
  }
}

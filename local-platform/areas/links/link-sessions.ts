// The check of a token hands out a session at once. It opens no more than its holder may see.
import { ApiEndpoints } from '../../../src/app/core/constants/api-endpoints';
import { SocketEvents } from '../../../src/app/core/constants/socket-events';
import type { Session } from '../../server/sessions';
import type { LinkClaims } from '../../world/link-tokens';
import type { World } from '../../world/world';
import { itemCalls, reportsCode } from './item-calls';

interface LinkSession {
  session: Session;
  linkToken: string;
  isWaiting: boolean;
}

declare module '../../world/world' {
  interface World {
    /** By the id of the token's check that opened them. */
    linkSessions: Map<string, LinkSession>;
  }
}

const connection: readonly string[] = [
  ApiEndpoints.logout,
  SocketEvents.isConnected,
  SocketEvents.hello,
  SocketEvents.joinToApp,
  SocketEvents.forseDisconnect,
];

export function confineUntilChecked(session: Session, { flow, itemId }: LinkClaims): void {
  session.allows = (name, values) =>
    name === ApiEndpoints.logout ||
    (name === 'createDocumentActivity' && flow === 'document' && reportsCode(itemId)(values));
}

export function confineToItem(world: World, session: Session, claims: LinkClaims): void {
  session.allows = (name, values) =>
    connection.includes(name) || !!itemCalls(world, claims)[name]?.(values);
}

function openedBy(world: World, linkToken: unknown, session: Session): LinkSession | undefined {
  return [...world.linkSessions.values()].find(
    (one) => one.session === session && one.linkToken === linkToken,
  );
}

/** The answer to the right code may be lost, and the browser then gives that code again. */
export function hasGivenRightCode(world: World, linkToken: unknown, session: Session): boolean {
  return openedBy(world, linkToken, session)?.isWaiting === false && !session.allows;
}

/**
 * For the browser that has passed the check, and no other that has opened the link. A code proves
 * whose mailbox it is, and opens the account as a home link does. Relatives know a birth date too,
 * so that it opens no more than the item.
 */
export function admitSession(
  world: World,
  linkToken: unknown,
  session: Session,
  { claims, hasGivenCode }: { claims: LinkClaims; hasGivenCode: boolean },
): boolean {
  const opened = openedBy(world, linkToken, session);
  if (!opened) return false;
  opened.isWaiting = false;
  if (hasGivenCode) delete session.allows;
  else if (session.allows) confineToItem(world, session, claims);
  return true;
}

// The check of a token hands out a session at once. It is of no use until its holder is known.
import { ApiEndpoints } from '../../../src/app/core/constants/api-endpoints';
import { SocketEvents } from '../../../src/app/core/constants/socket-events';
import { fieldsOf } from '../../server/incoming';
import type { Session } from '../../server/sessions';
import type { World } from '../../world/world';

interface WaitingSession {
  session: Session;
  linkToken: string;
  /** The `sessionId` of the last code that was sent at its request. */
  codeId?: string;
}

declare module '../../world/world' {
  interface World {
    /** Opened by links whose holders have not passed the check, by the id of that check. */
    waitingSessions: Map<string, WaitingSession>;
  }
}

/** That a code was sent goes into a document's history. */
const beforeCheck: readonly string[] = [ApiEndpoints.logout, 'createDocumentActivity'];

const forConsent: readonly string[] = [
  ApiEndpoints.logout,
  ApiEndpoints.associationRequestValidation,
  ApiEndpoints.sendNotificationEmail,
  SocketEvents.isConnected,
  SocketEvents.hello,
  SocketEvents.joinToApp,
  SocketEvents.forseDisconnect,
];

export function confineUntilChecked(world: World, checkId: string, waiting: WaitingSession): void {
  waiting.session.allows = (name) => beforeCheck.includes(name);
  world.waitingSessions.set(checkId, waiting);
}

/** Such a link asks for nothing, so it never gives more than the answer to its request. */
export function confineToConsent(session: Session): void {
  session.allows = (name) => forConsent.includes(name);
}

export function noteCodeSent(world: World, session: Session | undefined, codeId: string): void {
  for (const waiting of world.waitingSessions.values()) {
    if (waiting.session === session) waiting.codeId = codeId;
  }
}

/** The identity request names no session: the code does, so others who hold the link stay out. */
export function releaseSessions(world: World, linkToken: unknown, request: unknown): void {
  const { sessionId } = fieldsOf(request);
  for (const [checkId, waiting] of world.waitingSessions) {
    if (waiting.linkToken !== linkToken || waiting.codeId !== sessionId) continue;
    delete waiting.session.allows;
    world.waitingSessions.delete(checkId);
  }
}

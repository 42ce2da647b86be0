import { randomUUID } from 'node:crypto';

import type { Person } from '../world/people';
import { Refusal } from './route';

export interface Session {
  token: string;
  user: Person;
  /** Unset while the session lasts. */
  ended?: 'logout' | 'expiry';
  /**
   * Of a session that is for one purpose: whether it may use this endpoint with these values (of
   * path, query and body), this GraphQL field with these arguments, or this event with this record.
   * It gets none of the events that go to its user's devices.
   */
  allows?(name: string, values: Record<string, unknown>): boolean;
}

export function requireAllowed(
  session: Session,
  name: string,
  values: Record<string, unknown>,
): void {
  if (session.allows?.(name, values) === false)
    throw new Refusal(403, 'Your link does not allow this.');
}

/** Every session that was ever opened: an ended one is refused, an unknown one is a client's slip. */
export class Sessions {
  private readonly byToken = new Map<string, Session>();

  open(user: Person): Session {
    const session: Session = { token: `session-${randomUUID()}`, user };
    this.byToken.set(session.token, session);
    return session;
  }

  /** The session that this token opens now. */
  find(token: string | undefined): Session | undefined {
    const session = this.issued(token);
    return session?.ended ? undefined : session;
  }

  /** The session that this token ever opened. */
  issued(token: string | undefined): Session | undefined {
    return token ? this.byToken.get(token) : undefined;
  }

  end(session: Session, how: 'logout' | 'expiry'): void {
    session.ended ??= how;
  }

  /** Ends whatever other sessions a user has, as when an administrator signs them out. */
  expire(user: Person, kept?: Session): void {
    for (const session of this.byToken.values()) {
      if (session.user === user && session !== kept) {
        this.end(session, 'expiry');
      }
    }
  }

  get tokens(): string[] {
    return [...this.byToken.keys()];
  }
}

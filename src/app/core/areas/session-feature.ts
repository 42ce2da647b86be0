import { InjectionToken } from '@angular/core';
import { AreaLoader } from './lazy-area';

/** A service of an area that works all through a session, whichever page is open. */
export interface SessionFeature {
  /** Once a session, however it began: by a sign-in, a restore or a link. */
  sessionStarted?(): void;
  /**
   * At every confirmed connection, just before the user is announced on it. A new socket has no
   * listeners, so this is the place to subscribe.
   */
  socketConnected?(): void;
}

export const SESSION_FEATURES = new InjectionToken<readonly AreaLoader<SessionFeature>[]>(
  'session features',
);

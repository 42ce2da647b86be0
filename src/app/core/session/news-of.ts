import { inject } from '@angular/core';
import { takeUntilDestroyed } from '@angular/core/rxjs-interop';
import { type Observable, filter, map, merge, pairwise } from 'rxjs';
import { SocketService } from '../socket/socket-service';
import { SharedService } from '../state/shared-service';
import { SessionTimeout } from './session-timeout';

/** Emits when others may have changed what an open list of this area shows. */
export function injectNewsOf(place: string): Observable<unknown> {
  const socket = inject(SocketService);
  const notified = inject(SharedService).notifiedOf.pipe(filter((each) => each === place));
  // Nobody sends again what was lost with the connection.
  const reconnected = socket.socketStatusUpdated.pipe(
    map(() => socket.status),
    pairwise(),
    filter(([was, is]) => !was && is),
  );
  return merge(notified, reconnected, inject(SessionTimeout).resumed).pipe(takeUntilDestroyed());
}

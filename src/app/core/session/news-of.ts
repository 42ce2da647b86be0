import { inject } from '@angular/core';
import { takeUntilDestroyed } from '@angular/core/rxjs-interop';
import { type Observable, filter, map, merge, pairwise } from 'rxjs';
import { SocketService } from '../socket/socket-service';
import { SharedService } from '../state/shared-service';
import { SessionTimeout } from './session-timeout';

/** Emits when others may have changed what an open list of this area shows. */
export function injectNewsOf(place: string): Observable<unknown> {
  const socket = inject(SocketService);
  const { notifiedOf, outdated } = inject(SharedService);
  const notified = notifiedOf.pipe(filter((each) => each === place));
  // Nobody sends again what was lost with the connection.
  const reconnected = socket.socketStatusUpdated.pipe(
    map(() => socket.status),
    pairwise(),
    filter(([was, is]) => !was && is),
  );
  const { resumed } = inject(SessionTimeout);
  return merge(notified, reconnected, outdated, resumed).pipe(takeUntilDestroyed());
}

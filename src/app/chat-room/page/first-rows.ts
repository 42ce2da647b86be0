import { Injectable, inject, signal } from '@angular/core';
import { takeUntilDestroyed } from '@angular/core/rxjs-interop';
import { animationFrames, delay, race, share, skip, switchMap, take, timer } from 'rxjs';
import { RoomHistory } from '../history/room-history';

/** One frame draws the rows, the next may end the page's entrance. This lets it reach the screen. */
const paintTimeMs = 50;
/** A tab in the background gets no frames. */
const frameTimeoutMs = 2000;

/** Tells when the room's last messages are on screen: whatever they don't need waits for that. */
@Injectable()
export class FirstRows {
  private readonly drawn = signal(false);

  readonly areDrawn = this.drawn.asReadonly();
  readonly drawn$ = inject(RoomHistory).loaded$.pipe(
    take(1),
    switchMap(() => race(animationFrames().pipe(skip(1)), timer(frameTimeoutMs)).pipe(take(1))),
    delay(paintTimeMs),
    takeUntilDestroyed(),
    share(),
  );

  constructor() {
    this.drawn$.subscribe(() => this.drawn.set(true));
  }
}

import { DOCUMENT, Service, inject } from '@angular/core';
import { NavigationEnd, Router } from '@angular/router';
import { filter } from 'rxjs';

/** For this long after a key or a tap another is likely, and a new page waits for its answers. */
const pauseMs = 700;
/** Some browsers call no moment idle before the next tap, though the page does nothing. */
const idleTimeoutMs = 2000;

/** Finds moments for work that blocks the page and that nobody waits for. */
@Service()
export class IdleTime {
  private readonly router = inject(Router);

  private busyUntil = 0;

  constructor() {
    const pause = () => (this.busyUntil = performance.now() + pauseMs);
    for (const name of ['keydown', 'input', 'pointerdown', 'click']) {
      inject(DOCUMENT).addEventListener(name, pause, { capture: true, passive: true });
    }
    const pauseForDrag = ({ buttons }: PointerEvent) => buttons && pause();
    inject(DOCUMENT).addEventListener('pointermove', pauseForDrag, {
      capture: true,
      passive: true,
    });
    this.router.events.pipe(filter((event) => event instanceof NavigationEnd)).subscribe(pause);
  }

  /** Resolves when the browser has nothing to do, the user rests and no page is opening. */
  async next(): Promise<void> {
    for (;;) {
      await new Promise((idle) => {
        // Safari has no idle callback.
        if (!globalThis.requestIdleCallback) setTimeout(idle);
        else requestIdleCallback(idle, { timeout: idleTimeoutMs });
      });
      const waitMs = this.router.currentNavigation() ? pauseMs : this.busyUntil - performance.now();
      if (waitMs <= 0) return;
      await new Promise((paused) => setTimeout(paused, waitMs));
    }
  }
}

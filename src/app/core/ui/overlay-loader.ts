import { DestroyRef, Injector, Service, inject } from '@angular/core';
import type { OverlayKit } from './overlay-kit';
import { Typing } from './typing';

/** Fetches what draws alerts, toasts and messages: the first screen does without it. */
@Service()
export class OverlayLoader {
  private readonly destroyRef = inject(DestroyRef);
  private readonly injector = inject(Injector);

  private kit?: Promise<OverlayKit>;

  constructor() {
    // It counts only the keys that it hears, and the first question may follow right after some.
    inject(Typing);
  }

  /** Nothing while nobody has asked for it. */
  get loading(): Promise<OverlayKit> | undefined {
    return this.kit;
  }

  load(): Promise<OverlayKit> {
    this.kit ??= import('./overlay-kit').then(
      ({ OverlayKit }) =>
        // Nobody waits any more when the app has gone, as after each unit test.
        this.destroyRef.destroyed
          ? new Promise<OverlayKit>(() => undefined)
          : this.injector.get(OverlayKit),
      (error: unknown) => {
        this.kit = undefined; // The next overlay tries again.
        throw error;
      },
    );
    return this.kit;
  }
}

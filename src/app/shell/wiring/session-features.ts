import { ErrorHandler, Injector, Service, effect, inject, untracked } from '@angular/core';
import { AreaLoader } from '../../core/areas/lazy-area';
import { SESSION_FEATURES, SessionFeature } from '../../core/areas/session-feature';
import { SharedService } from '../../core/state/shared-service';

/** Loads and starts what the areas run all through a session. */
@Service()
export class SessionFeatures {
  private readonly errors = inject(ErrorHandler);
  private readonly injector = inject(Injector);
  private readonly loaders = inject(SESSION_FEATURES);
  private readonly shared = inject(SharedService);

  /** The session for which each feature was last started. */
  private readonly startedFor = new Map<SessionFeature, string>();

  follow(): void {
    let last: string | undefined;
    effect(
      () => {
        const session = this.session();
        if (session && session !== last) untracked(() => void this.start());
        last = session;
      },
      { injector: this.injector },
    );
  }

  /** The features that run. One whose code did not arrive is asked for again at the next call. */
  async start(): Promise<SessionFeature[]> {
    const loaded = await Promise.all(this.loaders.map((loader) => this.load(loader)));
    const session = this.session();
    if (!session) return [];
    const features = loaded.flat();
    for (const feature of features.filter((one) => this.startedFor.get(one) !== session)) {
      this.startedFor.set(feature, session);
      feature.sessionStarted?.();
    }
    return features;
  }

  /** A link may let another user in without a sign-out, and the same user may sign in twice. */
  private session(): string | undefined {
    const user = this.shared.isAwaitingCheck() ? undefined : this.shared.userData();
    return user && `${this.shared.endedSessions}/${user.userId}`;
  }

  private async load(loader: AreaLoader<SessionFeature>): Promise<SessionFeature[]> {
    try {
      return [this.injector.get(await loader())];
    } catch (error) {
      this.errors.handleError(error);
      return [];
    }
  }
}

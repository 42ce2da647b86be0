import { Service, computed, effect, inject } from '@angular/core';
import { toSignal } from '@angular/core/rxjs-interop';
import { NavigationEnd, Router } from '@angular/router';
import { filter, map } from 'rxjs';
import { RoutePaths } from '../../core/constants/route-paths';
import { SharedService } from '../../core/state/shared-service';
import { isVirtualSession } from '../../core/storage/web-storage';

/** These pages show the unread messages themselves. */
const pagesWithMessages: readonly string[] = [RoutePaths.home, RoutePaths.activeMessages];

/**
 * The number on every header's menu button: unread messages, until the user has been where they are
 * shown. The next new message brings it back.
 */
@Service()
export class UnreadBadge {
  private readonly router = inject(Router);
  private readonly shared = inject(SharedService);

  private readonly address = toSignal(
    this.router.events.pipe(
      filter((event) => event instanceof NavigationEnd),
      map((event) => event.urlAfterRedirects),
    ),
    { initialValue: this.router.url },
  );
  private readonly isSeen = computed(() =>
    pagesWithMessages.includes(this.address().split(/[?#]/)[0]!),
  );

  /** 0 shows none. */
  readonly count = computed(() =>
    this.shared.hideMessageCount() || this.isSeen() || isVirtualSession()
      ? 0
      : (this.shared.messageCount() ?? 0),
  );

  constructor() {
    effect(() => {
      if (this.isSeen() && this.shared.messageCount() && !this.shared.hideMessageCount()) {
        this.shared.hideMessageCount.set(true);
      }
    });
  }
}

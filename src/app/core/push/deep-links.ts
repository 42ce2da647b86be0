import { Service, inject } from '@angular/core';
import { Router } from '@angular/router';
import { StartConstants } from '../constants/start-constants';
import { parseJsonDeep } from '../helpers/json';
import { SessionTimeout } from '../session/session-timeout';
import { SharedService } from '../state/shared-service';
import { TenantSettings } from '../state/tenant-settings';
import { CommonService } from '../ui/common-service';
import { UnsavedInput } from '../unsent/unsaved-input';
import { PushDeepLink, deepLinkTarget } from './deep-link-target';

/** Opens the page that a notification or an opened address is about. */
@Service()
export class DeepLinks {
  private readonly common = inject(CommonService);
  private readonly router = inject(Router);
  private readonly sessionTimeout = inject(SessionTimeout);
  private readonly settings = inject(TenantSettings);
  private readonly shared = inject(SharedService);
  private readonly unsaved = inject(UnsavedInput);

  /** While nobody is signed in it only remembers the page, and the sign-in opens it. */
  async deepLinkRedirect(link: PushDeepLink): Promise<void> {
    const now = Date.now();
    const target = deepLinkTarget(link, now);
    if (!target) return;
    const { path, data } = target;
    // A sign-out after this would take the page with it.
    await this.sessionTimeout.endIfExpired();
    if (!this.settings.isUserLoggedIn()) {
      this.shared.setRouterLink.set(path);
      return;
    }
    // Before the question, or "Cancel" would find the page without its open dialog.
    const isHeld = () => this.unsaved.asksBefore(path);
    // A page that has waited for its answer may have left by itself, which is no refusal.
    if (isHeld() && !(await this.unsaved.mayLeave()) && isHeld()) return;
    // What lies over the pages would hide the new one too. A ringing call can only be answered in
    // its alert, and this may be the tap on its own notification.
    this.common.closeAllAlertExcept(StartConstants.ringAlertId);
    this.common.dismissPopover();
    // The time makes each address new, or a second notification about the same thing would do nothing.
    void this.router.navigateByUrl(`${path}?timestamp=${now}`, {
      replaceUrl: true,
      state: { data },
    });
  }

  /** @param data what a notification carries: the JSON text of a record with `pushDeepLink` */
  addRouteLink(data: string): void {
    const link = readDeepLink(data);
    if (link) void this.deepLinkRedirect(link);
  }
}

export function readDeepLink(data: string): PushDeepLink | undefined {
  const record = parseJsonDeep<{ pushDeepLink?: unknown }>(data);
  const link = record && parseJsonDeep<PushDeepLink>(record.pushDeepLink);
  return link || undefined;
}

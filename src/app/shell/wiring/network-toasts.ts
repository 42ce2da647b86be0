import { Service, inject } from '@angular/core';
import { Router } from '@angular/router';
import { ActivityService } from '../../core/activity/activity-service';
import { StartConstants } from '../../core/constants/start-constants';
import { CoreActivities } from '../../core/constants/core-activities';
import { RoutePaths } from '../../core/constants/route-paths';
import { AuthService } from '../../core/session/auth-service';
import { SharedService } from '../../core/state/shared-service';
import { CommonService } from '../../core/ui/common-service';
import { preloadDelay } from '../preload-when-idle';

/** Tells when the network goes and comes back. */
@Service()
export class NetworkToasts {
  private readonly activity = inject(ActivityService);
  private readonly auth = inject(AuthService);
  private readonly common = inject(CommonService);
  private readonly router = inject(Router);
  private readonly shared = inject(SharedService);

  follow(): void {
    // The message has to be here before the network goes.
    preloadDelay.subscribe(() => this.common.preloadOverlays().catch(() => undefined));
    addEventListener('offline', () => {
      this.common.showMessage('CUSTOM_ERROR.OFFLINE', {
        id: StartConstants.offline,
        autoDismissTimeOut: 5000,
      });
    });
    addEventListener('online', () => this.onOnline());
  }

  private onOnline(): void {
    // Also the one about a request that could not be sent.
    this.common.dismissPopover(StartConstants.offline);
    this.common.showMessage('CUSTOM_ERROR.ONLINE', {
      id: StartConstants.online,
      autoDismissTimeOut: 3000,
    });
    if (this.shared.userData() || !this.isAtLoginWithSession()) return;
    this.activity.trackActivity({
      type: '',
      name: CoreActivities.pageNavigation,
      des: { data: {}, desConstant: CoreActivities.offlineModeRedirectDes },
    });
    // Only a fresh start restores a session that could not be asked for while offline.
    location.reload();
  }

  /** At the login page only with a session to go back to; others may be typing there. */
  private isAtLoginWithSession(): boolean {
    const { url } = this.router;
    if (url === RoutePaths.login) return this.auth.isUserLoggedIn();
    return url === RoutePaths.home || url === RoutePaths.root;
  }
}

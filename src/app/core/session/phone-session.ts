import { Service, inject } from '@angular/core';
import { RoutePaths } from '../constants/route-paths';
import { StartConstants } from '../constants/start-constants';
import { SharedService } from '../state/shared-service';
import type { UserData } from '../state/user-data';
import { PersistentService } from '../storage/persistent-service';
import { CommonService } from '../ui/common-service';
import { NavController } from '../ui/nav-controller';
import { UnsentOnPhone, phoneLimit } from '../unsent/unsent-on-phone';

/** What the start of a session owes to its user's last one on this phone. Browsers don't load it. */
@Service()
export class PhoneSession {
  private readonly common = inject(CommonService);
  private readonly navigation = inject(NavController);
  private readonly shared = inject(SharedService);
  private readonly store = inject(PersistentService);
  private readonly unsent = inject(UnsentOnPhone);

  /** Before the session begins, which finds everything as after a new start of the app. */
  async prepare(user: UserData): Promise<void> {
    const limit = phoneLimit();
    const hasForms = this.hasUnsentForms(user);
    await this.unsent.changeTo(user.userId, limit);
    if (this.shared.setRouterLink()) return;
    const isLeft = await Promise.race([hasForms, limit]);
    // Else a visit that was written down without a network would pass for documented.
    if (isLeft) this.shared.setRouterLink.set(RoutePaths.offlineForms);
    else if (isLeft === undefined) void this.remindOfForms(user, hasForms);
  }

  /** The same for a session that has begun: at a new start of the app, or before a slow phone answered. */
  async remindOfForms(
    user = this.shared.userData()!,
    hasForms = this.hasUnsentForms(user),
  ): Promise<void> {
    const isLeft = await hasForms;
    if (!isLeft || this.shared.userData()?.userId !== user.userId) return;
    const follow = () => void this.navigation.navigateForward(RoutePaths.offlineForms);
    this.common.showMessage('MESSAGES.FORMS_NOT_SENT', {
      isFailure: true,
      way: { text: 'BUTTONS.SHOW_FORMS', follow },
    });
  }

  /** Only staff fill in forms on the phone. */
  private async hasUnsentForms({ userId, group }: UserData): Promise<boolean> {
    if (Number(group) === StartConstants.patientGroupId) return false;
    return this.store.hasUnsentForms(String(userId)).catch(() => false);
  }
}

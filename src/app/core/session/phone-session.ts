import { Service, inject } from '@angular/core';
import { RoutePaths } from '../constants/route-paths';
import type { Id } from '../helpers/ids';
import { SharedService } from '../state/shared-service';
import type { UserData } from '../state/user-data';
import { PersistentService } from '../storage/persistent-service';
import { UnsentWords } from '../storage/unsent-words';
import { CommonService } from '../ui/common-service';
import { NavController } from '../ui/nav-controller';

/** What the start of a session owes to its user's last one on this phone. Browsers don't load it. */
@Service()
export class PhoneSession {
  private readonly common = inject(CommonService);
  private readonly navigation = inject(NavController);
  private readonly shared = inject(SharedService);
  private readonly store = inject(PersistentService);
  private readonly words = inject(UnsentWords);

  /** Before the session begins, which finds everything as after a new start of the app. */
  async prepare({ userId }: UserData): Promise<void> {
    await this.words.changeTo(userId);
    if (this.shared.setRouterLink()) return;
    // Else a visit that was written down without a network would pass for documented.
    if (await this.hasUnsentForms(userId)) this.shared.setRouterLink.set(RoutePaths.offlineForms);
  }

  /** The same for a session that a new start of the app goes on with. */
  async remindOfForms(): Promise<void> {
    const { userId } = this.shared.userData()!;
    if (!(await this.hasUnsentForms(userId))) return;
    const follow = () => void this.navigation.navigateForward(RoutePaths.offlineForms);
    this.common.showMessage('MESSAGES.FORMS_NOT_SENT', {
      isFailure: true,
      way: { text: 'BUTTONS.SHOW_FORMS', follow },
    });
  }

  private hasUnsentForms(userId: Id): Promise<boolean> {
    return this.store.hasUnsentForms(String(userId)).catch(() => false);
  }
}

/*
 * Sends each press of the back button through a fixed chain in which the first match ends the
 * press. `backSteps` may use it up, one of the first pages asks whether to leave, a history at its
 * first page goes home, and anything else goes one page back. No state is kept between presses:
 * the address and the history are read anew each time.
 */
import { Location, LocationStrategy } from '@angular/common';
import { Service, inject } from '@angular/core';
import { Router } from '@angular/router';
import { Platform } from '@ionic/angular/platform';
import { RoutePaths } from '../../core/constants/route-paths';
import { AppDevice } from '../../core/device/app-device';
import { SessionHistory } from '../../core/session/session-history';
import { NavController } from '../../core/ui/nav-controller';
import { Questions } from '../../core/ui/questions';
import { BackSteps } from './back-steps';

/** Before the kit's own handlers, which close overlays by other rules than the browser's Back. */
const beforeKit = 101;

const firstPages: readonly string[] = [RoutePaths.login, RoutePaths.home, RoutePaths.root];

/** The phone's back button: one page back, home where there is none, or out of the app after a question. */
@Service()
export class HardwareBackButton {
  private readonly backSteps = inject(BackSteps);
  private readonly device = inject(AppDevice);
  private readonly history = inject(LocationStrategy) as SessionHistory;
  private readonly location = inject(Location);
  private readonly navigation = inject(NavController);
  private readonly platform = inject(Platform);
  private readonly questions = inject(Questions);
  private readonly router = inject(Router);

  follow(): void {
    // The callback doesn't hand the press on, so handlers of lower priority don't get it.
    this.platform.backButton.subscribeWithPriority(beforeKit, () => {
      if (this.backSteps.stayOnPage()) return;
      // The query is cut off, since `/x?tab=2` would not be found in a list that holds `/x`.
      const [page] = this.router.url.split('?');
      if (firstPages.includes(page)) void this.askToLeave();
      else if (this.history.isAtFirstPage)
        void this.navigation.navigateBack(RoutePaths.home, { replaceUrl: true });
      else this.location.back();
    });
  }

  private async askToLeave(): Promise<void> {
    const question = { message: 'MESSAGES.EXIT_APP', deed: 'BUTTONS.LEAVE_APP' };
    if (await this.questions.ask(question)) await this.device.exit();
  }
}

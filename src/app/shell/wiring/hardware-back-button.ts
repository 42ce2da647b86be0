import { Location } from '@angular/common';
import { DOCUMENT, Service, inject } from '@angular/core';
import { Router } from '@angular/router';
import { Platform } from '@ionic/angular/platform';
import { RoutePaths } from '../../core/constants/route-paths';
import { AppDevice } from '../../core/device/app-device';
import { SharedService } from '../../core/state/shared-service';
import { CommonService } from '../../core/ui/common-service';
import { presentedOverlay } from './overlay-cleanup';

/**
 * Behind the menus and overlays that the kit closes first, and before its own step back through the
 * open pages: both steps together would turn the page below the question whether to leave.
 */
const beforePageStack = 1;

const firstPages: readonly string[] = [RoutePaths.login, RoutePaths.home, RoutePaths.root];

/** The phone's back button: one page back, or out of the app after a question. */
@Service()
export class HardwareBackButton {
  private readonly common = inject(CommonService);
  private readonly device = inject(AppDevice);
  private readonly document = inject(DOCUMENT);
  private readonly location = inject(Location);
  private readonly platform = inject(Platform);
  private readonly router = inject(Router);
  private readonly shared = inject(SharedService);

  follow(): void {
    this.platform.backButton.subscribeWithPriority(beforePageStack, () => {
      // A call lies over the page, which would change unseen and lose what was typed.
      if (this.shared.videoCall()) return;
      // One that the kit has not closed wants an answer, such as a ringing call.
      if (this.document.querySelector(presentedOverlay)) return;
      const [page] = this.router.url.split('?');
      if (firstPages.includes(page)) void this.askToLeave();
      else this.location.back();
    });
  }

  private async askToLeave(): Promise<void> {
    const leave = await this.common.showAlert({
      header: 'MESSAGES.ARE_YOU_SURE',
      message: 'MESSAGES.EXIT_APP',
      buttons: [
        { text: 'BUTTONS.NO', confirm: false },
        { text: 'BUTTONS.YES', confirm: true },
      ],
    });
    if (leave === true) await this.device.exit();
  }
}

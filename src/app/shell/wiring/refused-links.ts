import { Service, inject } from '@angular/core';
import { InAppBrowser } from '../../core/device/in-app-browser';
import { CommonService } from '../../core/ui/common-service';

/** Tells the user why a link did not open. */
@Service()
export class RefusedLinks {
  private readonly browser = inject(InAppBrowser);
  private readonly common = inject(CommonService);

  follow(): void {
    this.browser.refused.subscribe(() => this.common.showMessage('ERROR_MESSAGES.LINK_REFUSED'));
  }
}

/*
 * Wraps the shared action button and settles its look once, from whether the logged-in user is a
 * patient. For the signature button, a click leads to the request page.
 */
import { Component, inject } from '@angular/core';
import { RoutePaths } from '../../core/constants/route-paths';
import { TenantSettings } from '../../core/state/tenant-settings';
import { CommonService } from '../../core/ui/common-service';
import {
  ActionButtonComponent,
  type ActionButtonConfig,
} from '../../shared-ui/action-button/action-button-component';

/** Leads staff to a new signature request, and patients to a new chat. */
@Component({
  selector: 'app-new-request-button',
  imports: [ActionButtonComponent],
  template: '<app-action-button [button]="button" (buttonClick)="doAction()" />',
  styles: ':host { display: contents; }',
})
export class NewRequestButtonComponent {
  private readonly common = inject(CommonService);

  /**
   * Evaluated when the component is created, so a later change of user doesn't reach it. It uses
   * `common`, which must stay declared above. The icon settings come after the spread, so they win
   * over what `setActionButton` returns.
   */
  protected readonly button: ActionButtonConfig = inject(TenantSettings).loggedUserIsPatient()
    ? { type: 'new-chat' }
    : {
        ...this.common.setActionButton('BUTTONS.REQUEST_SIGNATURE', 'request-signature.png'),
        buttonIcon: 'assets/icon/button/signature.svg',
        iconCustom: true,
        customClass: 'document-center-btn',
      };

  protected doAction(): void {
    this.common.redirectToPage(`${RoutePaths.documentCenter}/request-signature`);
  }
}

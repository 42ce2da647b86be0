import { Service, inject } from '@angular/core';
import { ConfigKeys } from '../core/constants/config-keys';
import { isPresent } from '../core/helpers/blank';
import { TenantSettings } from '../core/state/tenant-settings';
import { CommonService } from '../core/ui/common-service';

/** An organisation may greet its new patients in its own words. */
@Service()
export class PatientWelcome {
  private readonly common = inject(CommonService);
  private readonly settings = inject(TenantSettings);

  /** Of the signed-in user; empty for staff. */
  text(): string {
    const text = this.settings.getConfigValue(ConfigKeys.newPatientWelcomeMessage);
    return this.settings.loggedUserIsPatient() && isPresent(text) ? text : '';
  }

  show(message = this.text()): void {
    if (!message) return;
    void this.common.showAlert({
      message,
      buttons: [{ text: 'BUTTONS.OK', confirm: false, class: 'cancel-btn' }],
    });
  }
}

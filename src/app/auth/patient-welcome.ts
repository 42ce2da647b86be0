import { Service, inject } from '@angular/core';
import { StartConfigKeys } from '../core/constants/start-config-keys';
import { isPresent } from '../core/helpers/blank';
import { TenantSettings } from '../core/state/tenant-settings';
import { Questions } from '../core/ui/questions';

/** An organisation may greet its new patients in its own words. */
@Service()
export class PatientWelcome {
  private readonly questions = inject(Questions);
  private readonly settings = inject(TenantSettings);

  /** Of the signed-in user; empty for staff. */
  text(): string {
    const text = this.settings.getConfigValue(StartConfigKeys.newPatientWelcomeMessage);
    return this.settings.loggedUserIsPatient() && isPresent(text) ? text : '';
  }

  show(message = this.text()): void {
    if (!message) return;
    void this.questions.ask({ message, choices: [{ text: 'BUTTONS.CLOSE', answer: true }] });
  }
}

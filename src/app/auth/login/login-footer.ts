import { Component, Injector, inject } from '@angular/core';
import { AppIdentity } from '../../core/config/app-identity';
import { alternativeSignUpTheme, appThemeConfig } from '../../core/config/theme-features';
import { TextService } from '../../core/ui/text-service';
import { TranslatePipe } from '../../core/ui/translate-pipe';

interface HelpContact {
  /** Number to dial, as the address of a link. */
  number: string;
  /** The number as people read it. */
  display: string;
  /** Of the pharmacy. */
  alternativeContact?: string;
  email?: string;
}

/** Below the login form: how to get an account, and whom to call. Editions of the app differ here. */
@Component({
  selector: 'app-login-footer',
  imports: [TranslatePipe],
  templateUrl: './login-footer.html',
  styleUrl: './login-footer.scss',
})
export class LoginFooter {
  private readonly injector = inject(Injector);
  private readonly texts = inject(TextService);

  protected readonly signUpSectionCheck = shows('signUpSectionCheck');
  protected readonly useAlternativeSignupText = AppIdentity.theme === alternativeSignUpTheme;
  protected readonly hereToHelpSectionDisplay = shows('hereToHelpSectionDisplay');
  protected readonly medicalEmergencyDisplay = shows('medicalEmergencyDisplay');
  protected readonly technicalAndPharmacySupport = shows('technicalAndPharmacySupport');
  protected readonly hereToHelpTechnicalSupport = shows('hereToHelpTechnicalSupport');
  protected readonly showEmailUsAt = shows('showEmailUsAt');
  protected readonly contact: HelpContact = AppIdentity.details.contact;

  protected async showSignUPModal(): Promise<void> {
    const { SignUpSheet } = await import('../../shared-ui/sign-up/sign-up-sheet');
    await this.injector.get(SignUpSheet).open();
  }

  /** A text with the contact's address as a link in it. */
  protected withMailLink(key: string): string {
    const { email = '' } = this.contact;
    return this.texts.translate(key, { email: `<a href="mailto:${email}">${email}</a>` });
  }
}

function shows(section: keyof typeof appThemeConfig): boolean {
  return appThemeConfig[section].includes(AppIdentity.theme);
}

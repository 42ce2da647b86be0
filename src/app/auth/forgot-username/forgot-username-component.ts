/*
 * Collects a person's kind, name and contact details and looks up their user name. One signal
 * holds the details; the form writes to it, and the contact rules, the email check and canLookUp
 * all follow from it. The rules also depend on their own previous state, because the order in
 * which email and mobile are filled in matters. The platform's reply is shown as a message and the
 * page stays open.
 */
import { Component, computed, inject, linkedSignal, signal } from '@angular/core';
import { FormField, form, validate } from '@angular/forms/signals';
import { ApiEndpoints } from '../../core/constants/api-endpoints';
import { validateEmail } from '../../core/helpers/validate-email';
import { HttpService } from '../../core/http/http-service';
import { SharedService } from '../../core/state/shared-service';
import { CommonService } from '../../core/ui/common-service';
import { Failures } from '../../core/ui/failures';
import { TranslatePipe } from '../../core/ui/translate-pipe';
import { BirthDateFieldComponent } from '../../shared-ui/field/birth-date-field-component';
import { FieldComponent } from '../../shared-ui/field/field-component';
import { FooterComponent } from '../../shared-ui/footer/footer-component';
import { HeaderPlainComponent } from '../../shared-ui/header/header-plain-component';
import {
  ContactRules,
  LookupDetails,
  UserType,
  emailAndMobile,
  formData,
  isComplete,
  noDetails,
  rulesAfter,
} from './lookup-details';

/** Asks people who they are, and the platform for their user name. */
@Component({
  selector: 'app-forgot-username',
  imports: [
    BirthDateFieldComponent,
    FieldComponent,
    FooterComponent,
    FormField,
    HeaderPlainComponent,
    TranslatePipe,
  ],
  templateUrl: './forgot-username-component.html',
  styleUrl: '../recovery-page.scss',
})
export class ForgotUsernameComponent {
  private readonly common = inject(CommonService);
  private readonly failures = inject(Failures);
  private readonly http = inject(HttpService);
  private readonly shared = inject(SharedService);

  /**
   * Empty until a kind is chosen.
   */
  protected readonly userType = signal<UserType>('');
  protected readonly forgotUsernameForm = signal<LookupDetails>(noDetails);
  /**
   * A linked signal rather than a computed one, since rulesAfter needs the rules that held before
   * the change.
   */
  private readonly contactRules = linkedSignal<LookupDetails, ContactRules>({
    source: this.forgotUsernameForm,
    // On the first run there is nothing before, so both ways of contact start out as required.
    computation: (details, before) => rulesAfter(before?.value ?? emailAndMobile, details),
  });
  protected readonly fields = form(this.forgotUsernameForm, ({ email }) =>
    validate(email, ({ value }) => {
      const text = value().trim();
      // An empty address is not called wrong here, but canLookUp still stays false while the rule
      // asks for one. Once a number has been typed first, the email rule is off and "ann@clinic"
      // passes.
      return this.contactRules().email && text && !validateEmail(text)
        ? { kind: 'email', message: 'VALIDATION_MESSAGES.INVALID_EMAIL' }
        : null;
    }),
  );

  protected readonly canLookUp = computed(() =>
    isComplete(this.userType(), this.forgotUsernameForm(), this.contactRules()),
  );

  protected onUserTypeChange(userType: string): void {
    this.userType.set(userType as UserType);
    // A new kind of person starts with empty fields. Emptying email and mobile also brings both
    // contact rules back, as rulesAfter does for two empty fields.
    this.fields().reset(noDetails);
  }

  protected async userLookup(): Promise<void> {
    // The busy overlay blocks taps, not the Enter key.
    if (this.shared.isLoading() || !this.canLookUp()) return;
    // Sent without a token, because whoever has forgotten the user name is not signed in.
    const reply = await this.failures.answerOf(
      this.http.doGet<{ message?: string }>({
        endpoint: ApiEndpoints.userLookupEndpoint,
        extraParams: formData(this.userType(), this.forgotUsernameForm()),
        hasAuthToken: false,
      }),
    );
    // A reply without a message is treated as a failure. With no reply at all, nothing more is
    // shown from here.
    if (reply?.message) this.common.showMessage(reply.message);
    else if (reply) this.failures.show();
  }
}

import { Component, computed, inject, signal } from '@angular/core';
import { ApiEndpoints } from '../../core/constants/api-endpoints';
import { AppConstants } from '../../core/constants/app-constants';
import { formatDate, formatNow } from '../../core/helpers/dates';
import { validateEmail } from '../../core/helpers/validate-email';
import { ErrorReporter } from '../../core/http/error-reporter';
import { HttpService } from '../../core/http/http-service';
import { SharedService } from '../../core/state/shared-service';
import { CommonService } from '../../core/ui/common-service';
import { TranslatePipe } from '../../core/ui/translate-pipe';
import {
  CustomDatepickerComponent,
  PickedDate,
} from '../../shared-ui/custom-datepicker/custom-datepicker-component';
import { FooterComponent } from '../../shared-ui/footer/footer-component';
import { HeaderPlainComponent } from '../../shared-ui/header/header-plain-component';
import {
  LookupDetails,
  UserType,
  emailAndMobile,
  formData,
  isComplete,
  noDetails,
  rulesAfter,
} from './lookup-details';

const { dateFormat, minDate } = AppConstants;

/** Asks people who they are, and the platform for their user name. */
@Component({
  selector: 'app-forgot-username',
  imports: [CustomDatepickerComponent, FooterComponent, HeaderPlainComponent, TranslatePipe],
  templateUrl: './forgot-username-component.html',
  styleUrl: '../recovery-page.scss',
})
export class ForgotUsernameComponent {
  private readonly common = inject(CommonService);
  private readonly errors = inject(ErrorReporter);
  private readonly http = inject(HttpService);
  private readonly shared = inject(SharedService);

  protected readonly userType = signal<UserType>('');
  protected readonly forgotUsernameForm = signal<LookupDetails>(noDetails);
  private readonly contactRules = signal(emailAndMobile);
  private readonly hasLeftEmail = signal(false);

  protected readonly minDate = minDate;
  protected readonly maxDate = formatNow(dateFormat.yyyMMDDT);
  protected readonly selectedDate = signal(this.maxDate);

  protected readonly canLookUp = computed(() =>
    isComplete(this.userType(), this.forgotUsernameForm(), this.contactRules()),
  );
  protected readonly isEmailWrong = computed(() => {
    const email = this.forgotUsernameForm().email.trim();
    return this.hasLeftEmail() && this.contactRules().email && !!email && !validateEmail(email);
  });

  protected onUserTypeChange(userType: string): void {
    this.userType.set(userType as UserType);
    this.forgotUsernameForm.set(noDetails);
    this.contactRules.set(emailAndMobile);
    this.selectedDate.set(this.maxDate);
  }

  protected type(field: keyof LookupDetails, text: string): void {
    this.forgotUsernameForm.update((form) => ({ ...form, [field]: text }));
  }

  protected onChange(field: 'email' | 'mobile', text: string): void {
    this.type(field, text);
    this.contactRules.update((rules) => rulesAfter(rules, this.forgotUsernameForm()));
    if (field === 'email') this.hasLeftEmail.set(false);
  }

  protected leaveEmail(): void {
    this.hasLeftEmail.set(true);
  }

  /** The picker's clear button sends an empty value. */
  protected setDateValue({ value }: PickedDate): void {
    this.selectedDate.set(value ? formatDate(value, dateFormat.yyyMMDDT) : this.maxDate);
    this.type('dob', value && formatDate(value, dateFormat.mdy));
  }

  protected userLookup(): void {
    // The busy overlay blocks taps, not the Enter key.
    if (this.shared.isLoading() || !this.canLookUp()) return;
    this.http
      .doGet<{ message?: string }>({
        endpoint: ApiEndpoints.userLookupEndpoint,
        extraParams: formData(this.userType(), this.forgotUsernameForm()),
        hasAuthToken: false,
      })
      .subscribe({
        next: ({ message = '' }) => this.common.showMessage(message),
        error: (error: unknown) =>
          this.errors.handleErrorWithToast(error, (text) =>
            this.common.showMessage(this.common.getTranslateData(text)),
          ),
      });
  }
}

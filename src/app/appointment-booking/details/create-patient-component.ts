/*
 * Collects who is booking, has a code mailed to them, and opens the code step in a modal. The
 * signal `values` is the model of the form, and `settled` is the copy that unsaved input is
 * measured against. Sending stores the details in the session, resets the code step, starts its
 * countdown and presents the modal, in that order. Once the code step reports success, the modal
 * closes and the booking goes on to the slots.
 */
import { Component, inject, signal, viewChild } from '@angular/core';
import { FormField, form } from '@angular/forms/signals';
import { IonModal } from '@ionic/angular/ion-modal';
import { environment } from '../../../environments/environment';
import { AppConstants } from '../../core/constants/app-constants';
import { isSameRecord } from '../../core/helpers/objects';
import { oneAtATime } from '../../core/helpers/one-at-a-time';
import { CommonService } from '../../core/ui/common-service';
import { Failures } from '../../core/ui/failures';
import { NavController } from '../../core/ui/nav-controller';
import { TranslatePipe } from '../../core/ui/translate-pipe';
import type { PageWithInput } from '../../core/unsent/unsaved-input';
import { CountryChooser } from '../../shared-ui/country/country-chooser';
import { BirthDateFieldComponent } from '../../shared-ui/field/birth-date-field-component';
import { FieldComponent } from '../../shared-ui/field/field-component';
import { nationalNumber } from '../../shared-ui/field/phone-digits';
import { PhoneFieldComponent } from '../../shared-ui/field/phone-field-component';
import { ApiService } from '../api-service';
import { BookingFeedback } from '../booking-feedback';
import { bookingPaths } from '../booking-paths';
import { BookingSession } from '../booking-session';
import type { PatientInfo } from '../booking.records';
import { VerifyOtpComponent } from '../code/verify-otp-component';
import { detailsOf, noDetails, patientSchema } from './patient-form';

/** The first step: who books. The code step lies in its modal, so that its captcha is ready. */
@Component({
  selector: 'app-create-patient',
  imports: [
    BirthDateFieldComponent,
    FieldComponent,
    FormField,
    IonModal,
    PhoneFieldComponent,
    TranslatePipe,
    VerifyOtpComponent,
  ],
  templateUrl: './create-patient-component.html',
  styleUrl: './create-patient-component.scss',
  host: { class: 'barlow-regular' },
})
export class CreatePatientComponent implements PageWithInput {
  private readonly apiService = inject(ApiService);
  private readonly common = inject(CommonService);
  private readonly failures = inject(Failures);
  private readonly feedback = inject(BookingFeedback);
  private readonly navCtrl = inject(NavController);
  private readonly session = inject(BookingSession);
  private readonly codeStep = viewChild(VerifyOtpComponent);
  private readonly modal = viewChild.required(IonModal);

  /**
   * Read once, when the component is created. It is undefined when the session can't tell whether
   * the details belong to this visitor, and then the form starts empty.
   */
  private readonly kept = this.session.begunDetails;
  private readonly values = signal(this.kept ? detailsOf(this.kept) : noDetails);
  /** What outlives a reload, or nothing yet. */
  private settled = this.values();

  protected readonly patientForm = form(this.values, patientSchema);
  /**
   * The dial code and the country fall back to the environment separately, and just when nothing
   * was kept. An empty text that was kept stays empty.
   */
  protected readonly countryDetails = signal(
    inject(CountryChooser).getCountryDetails(
      this.kept?.countryCode ?? environment.appointmentBookingCountryCode,
      this.kept?.countryIsoCode ?? environment.appointmentBookingCountryISO,
    ),
  );
  protected readonly patientUuid = signal('');
  protected readonly showOtpTimer = signal(false);

  constructor() {
    // Reset is disabled until then, and somebody else may have to clear these details.
    if (this.kept) this.patientForm().markAsTouched();
  }

  /**
   * Compares contents and does not ask whether a field was touched, so a form that was filled from
   * the session has nothing unsaved until a value differs.
   */
  hasUnsavedInput(): boolean {
    return !isSameRecord(this.values(), this.settled);
  }

  /**
   * Without preventDefault the browser would submit the form itself and load the page anew.
   */
  protected submit(event: Event): void {
    event.preventDefault();
    if (this.patientForm().valid()) void this.sendOTP();
  }

  /**
   * The baseline moves to the empty details as well, otherwise the emptied form would count as
   * unsaved input. The chosen country stays as it is.
   */
  protected resetForm(): void {
    this.session.forgetPatient();
    this.settled = noDetails;
    this.patientForm().reset(noDetails);
  }

  protected closeModal(): void {
    void this.modal().dismiss();
  }

  /** The Escape key and a phone's back button close it too. */
  protected onModalClosed(): void {
    // The code step starts its countdown when this value changes. If it stayed true, the next code
    // would get no countdown.
    this.showOtpTimer.set(false);
    this.codeStep()?.resetAllStates();
  }

  /**
   * Runs after the code step has stored the token. The modal is closed before the navigation, so
   * it doesn't stay open over the next page.
   */
  protected async handleOtpVerification(verified: boolean): Promise<void> {
    if (!verified) return;
    await this.modal().dismiss();
    if (this.patientForm().valid()) void this.navCtrl.navigateForward(bookingPaths.slots);
  }

  /**
   * A second submit while one is running must not send another code, since that would make the
   * first one wrong.
   */
  private readonly sendOTP = oneAtATime(async () => {
    // One snapshot serves both the request and `settled`. What is typed while the request runs
    // still counts as unsaved afterwards.
    const details = this.values();
    const { email, firstName, lastName, dateOfBirth, phoneNumber } = details;
    // An empty birth date goes out as the default date, which detailsOf turns back into an empty
    // field when the details are read again.
    const patientInfo: PatientInfo = {
      email,
      firstName,
      lastName,
      dob: dateOfBirth || AppConstants.defaultDateOfBirth,
      countryCode: this.countryDetails()?.dialCode ?? '',
      countryIsoCode: this.countryDetails()?.code ?? '',
      phoneNumber: nationalNumber(phoneNumber, this.countryDetails()?.dialCode),
    };
    const reply = await this.feedback.waitFor(this.apiService.sendOTP(patientInfo));
    if (!reply) return;
    // A reply without a patientUuid is a failure too, as the code step could neither check nor
    // resend without it. Nothing has been stored up to here.
    if (!reply.patientUuid) return this.failures.show();
    // Also drops an earlier token, so the slots stay closed until the new code has been verified.
    this.session.keepPatient(patientInfo);
    this.settled = details;
    this.patientUuid.set(reply.patientUuid);
    // Empties the boxes and the captcha answer of an earlier try before the modal shows them. The
    // countdown is not part of this reset and is started by the next line.
    this.codeStep()?.onModalWillPresent();
    this.showOtpTimer.set(true);
    await this.modal().present();
    this.common.showMessage('MESSAGES.OTP_SEND_MESSAGE', { isFailure: false });
  });
}

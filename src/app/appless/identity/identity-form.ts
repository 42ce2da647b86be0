/*
 * Shows the identity questions and writes the answers into the signals of IdentityCheck, which
 * judges and sends them. Typing, the date picker and the code input all end in that shared state,
 * and labels, values and errors are read back from it. The signals held here concern the display
 * alone.
 */
import { Component, inject, input, signal } from '@angular/core';
import { AppConstants } from '../../core/constants/app-constants';
import { formatCalendarDay } from '../../core/helpers/dates';
import { TextService } from '../../core/ui/text-service';
import { TranslatePipe } from '../../core/ui/translate-pipe';
import { CustomDatepickerComponent } from '../../shared-ui/custom-datepicker/custom-datepicker-component';
import { MAX_DATE_LENGTH, digitsDateMask } from '../../shared-ui/field/date-masks';
import { FieldComponent } from '../../shared-ui/field/field-component';
import { OtpInputComponent } from '../../shared-ui/otp-input/otp-input-component';
import { IdentityCheck } from './identity-check';
import { birthDateField, isoDay, otpSize } from './identity-fields';

/** To patients, and to those who look after one. */
const labels: Record<string, [string, string] | undefined> = {
  DOB: ['LABELS.YOUR_DOB', 'LABELS.PATIENTS_DOB'],
  FIRST_NAME: ['LABELS.YOUR_FIRST_NAME', 'LABELS.PAT_FIRST_NAME'],
  LAST_NAME: ['LABELS.YOUR_LAST_NAME', 'LABELS.PAT_LAST_NAME'],
  MRN: ['LABELS.YOUR_MRN', 'LABELS.PATIENTS_MRN'],
  ZIP: ['LABELS.YOUR_ZIP', 'LABELS.PATIENTS_ZIP'],
};

/** Like the login page it does without the forms library, for which an old phone would wait. */
@Component({
  selector: 'app-identity-form',
  imports: [CustomDatepickerComponent, FieldComponent, OtpInputComponent, TranslatePipe],
  templateUrl: './identity-form.html',
  styleUrl: './identity-form.scss',
})
export class IdentityForm {
  readonly subTitle = input<string>();
  readonly logo = input.required<string>();

  /**
   * Not provided in root, so an injector above this form has to provide it, and the form shares
   * that instance.
   */
  protected readonly check = inject(IdentityCheck);
  private readonly texts = inject(TextService);

  /**
   * A template reaches only members of its class, so imported constants need a field here.
   */
  protected readonly birthDateField = birthDateField;
  protected readonly minDate = AppConstants.minDate;
  protected readonly otpSize = otpSize;
  protected readonly otpConfig = { otpLength: otpSize, autofocus: true, autoblur: false };
  protected readonly hasLeftDate = signal(false);
  protected readonly isLogoMissing = signal(false);

  protected labelOf(name: string): string {
    // A field that the settings name but the table lacks is labelled with its own name for both
    // readers.
    const [own, ofPatient] = labels[name] ?? [name, name];
    return this.texts.translate(this.check.isPatient() ? own : ofPatient);
  }

  protected valueOf(name: string): string {
    return this.check.values()[name] ?? '';
  }

  protected typedDay(): string | undefined {
    return isoDay(this.valueOf(birthDateField));
  }

  /** Not while the date is still being typed. */
  protected dateError(): string {
    const { length } = this.valueOf(birthDateField);
    // A date of full length is judged at once, a shorter one only after the field was left. An
    // empty field shows no error, though it still keeps the form from being valid.
    const isDue = length === MAX_DATE_LENGTH || (length > 0 && this.hasLeftDate());
    return isDue && !this.typedDay() ? 'VALIDATION_MESSAGES.INVALID_DOB' : '';
  }

  protected setValue(name: string, value: string): void {
    // A new object each time: a signal compares by identity, so changing the old one in place
    // would not update what is computed from it.
    this.check.values.update((values) => ({ ...values, [name]: value }));
  }

  protected formatDateInput(field: HTMLInputElement): void {
    const { text, caret } = digitsDateMask({
      text: field.value,
      caret: field.selectionStart ?? field.value.length,
    });
    // Setting the value can move the caret to the end, so the caret is put back after it, not
    // before.
    field.value = text;
    field.setSelectionRange(caret, caret);
    this.setValue(birthDateField, text);
  }

  protected onDateChange(picked: string): void {
    // Stored as text under the same name as a typed date, so isoDay judges both alike.
    this.setValue(birthDateField, formatCalendarDay(picked));
  }

  protected handleOtpChange(code: string | readonly string[]): void {
    // A list of digits is joined, because isCodeComplete counts the characters of a single string.
    this.check.otp.set(typeof code === 'string' ? code : code.join(''));
  }

  protected submit(event: Event): void {
    // Without this the browser would submit the form itself and load a page, losing what was
    // typed.
    event.preventDefault();
    void this.check.verifyMobileOrEmail();
  }
}

/*
 * Shows what was typed about a patient and their contact for a last look before saving. The rows
 * are computed from the two forms of the `PatientEntry`, so they follow its values and nothing is
 * changed here. Submitting is only reported to the host, while going back and cancelling are calls
 * on the entry itself.
 */
import { Component, computed, inject, input, output } from '@angular/core';
import { AppConstants } from '../../core/constants/app-constants';
import { formatCalendarDay } from '../../core/helpers/dates';
import { ReviewGroup, ReviewStepComponent } from '../fields/review-step-component';
import { EnrolmentSettings } from '../flows/enrolment-settings';
import { mobileOf } from '../flows/requests';
import type { PatientEntry } from './patient-entry';

@Component({
  selector: 'app-contact-review',
  imports: [ReviewStepComponent],
  template: `
    <app-review-step
      [groups]="groups()"
      (submitted)="submitted.emit()"
      (previous)="entry().previousPage()"
      (cancelled)="entry().cancel()"
    />
  `,
})
export class ContactReviewComponent {
  readonly entry = input.required<PatientEntry>();
  readonly submitted = output();

  private readonly settings = inject(EnrolmentSettings);

  protected readonly groups = computed<ReviewGroup[]>(() => {
    const patient = this.entry().invitePatientForm().value();
    const contact = this.entry().caregiverDetailsForm().value();
    // The draft holds the day as MM/DD/YYYY; only the displayed text is reformatted, not the form.
    const dob = formatCalendarDay(patient.dob, AppConstants.dateFormat.MMMDYYYY);
    const ofPatient = [
      { label: 'LABELS.FIRST_NAME', value: patient.firstName },
      { label: 'LABELS.LAST_NAME', value: patient.lastName },
      { label: 'LABELS.DATE_OF_BIRTH', value: dob },
      { label: 'LABELS.MRN', value: patient.mrnForPatient },
    ];
    const facts = [
      { label: 'LABELS.FIRST_NAME', value: contact.firstName },
      { label: 'LABELS.LAST_NAME', value: contact.lastName },
      { label: 'LABELS.USERNAME', value: contact.userName },
      { label: 'LABELS.MOBILE', value: mobileOf(contact) },
      { label: 'LABELS.EMAIL', value: contact.email },
    ];
    const ofAlternateContact = [
      { label: 'LABELS.RELATION', value: contact.relation },
      { label: 'LABELS.ALTERNATE_CONTACT_ID', value: contact.contactAlternateContactId },
    ];
    // An alternate contact gets the five shared facts plus relation and id, seven in all.
    // Otherwise the five stand alone, and without a title if the settings report no caregivers
    // either.
    return [
      { title: 'LABELS.PATIENT', facts: ofPatient },
      this.settings.hasAlternateContacts()
        ? { title: 'LABELS.ALTERNATE_CONTACT', facts: [...facts, ...ofAlternateContact] }
        : { title: this.settings.hasCaregivers() ? 'LABELS.CAREGIVER' : undefined, facts },
    ];
  });
}

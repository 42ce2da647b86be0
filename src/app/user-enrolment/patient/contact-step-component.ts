/*
 * Collects the details of the person who goes with a patient. The typed values live in the entry's
 * forms and not in this component, so they are still there when the user comes back from the
 * review. The settings decide the wording, and the page on which the entry began decides which
 * flow gets the submitted entry.
 */
import { oneAtATime } from '../../core/helpers/one-at-a-time';
import { Component, computed, inject, input } from '@angular/core';
import { FormField } from '@angular/forms/signals';
import { TranslatePipe } from '../../core/ui/translate-pipe';
import { FieldComponent } from '../../shared-ui/field/field-component';
import { NameFieldsComponent } from '../fields/name-fields-component';
import { NotificationSwitchesComponent } from '../fields/notification-switches-component';
import { ReachFieldsComponent } from '../fields/reach-fields-component';
import { UserNameFieldComponent } from '../fields/user-name-field-component';
import { EnrolmentSettings } from '../flows/enrolment-settings';
import { nameWithBirth } from '../flows/invitation';
import { ContactFlows } from './contact-flows';
import type { PatientEntry } from './patient-entry';

const caregiverLabels = {
  title: 'LABELS.CAREGIVER_DETAILS',
  subtitle: 'LABELS.ENTER_CAREGIVER_INFORMATION',
  firstName: 'LABELS.CAREGIVER_FIRST_NAME',
  lastName: 'LABELS.CAREGIVER_LAST_NAME',
  mobile: 'LABELS.CAREGIVER_MOBILE_NUMBER',
  email: 'LABELS.CAREGIVER_EMAIL',
};

/**
 * The `typeof` makes the compiler demand the same six keys in both records, so whatever reads
 * `labels()` needn't know which one it got.
 */
const alternateContactLabels: typeof caregiverLabels = {
  title: 'LABELS.ALTERNATE_CONTACT_DETAILS',
  subtitle: 'LABELS.ENTER_ALTERNATE_CONTACT_INFORMATION',
  firstName: 'LABELS.ALTERNATE_CONTACT_FIRST_NAME',
  lastName: 'LABELS.ALTERNATE_CONTACT_LAST_NAME',
  mobile: 'LABELS.ALTERNATE_CONTACT_MOBILE_NUMBER',
  email: 'LABELS.ALTERNATE_CONTACT_EMAIL',
};

/** A patient's caregiver or alternate contact. */
@Component({
  selector: 'app-contact-step',
  imports: [
    FieldComponent,
    FormField,
    NameFieldsComponent,
    NotificationSwitchesComponent,
    ReachFieldsComponent,
    TranslatePipe,
    UserNameFieldComponent,
  ],
  templateUrl: './contact-step-component.html',
  styleUrl: '../fields/form-styles.scss',
})
export class ContactStepComponent {
  readonly entry = input.required<PatientEntry>();

  private readonly flows = inject(ContactFlows);
  protected readonly settings = inject(EnrolmentSettings);

  protected readonly labels = computed(() =>
    this.settings.hasAlternateContacts() ? alternateContactLabels : caregiverLabels,
  );
  /** The add page says it in its own title. */
  protected readonly hasTitle = computed(
    () =>
      this.settings.hasCaregivers() ||
      (this.settings.hasAlternateContacts() && this.entry().start.isInvitePage),
  );

  /**
   * Read from the form and not from `entry.record`, which is undefined for a patient who was just
   * typed in.
   */
  protected readonly patient = computed(() => {
    const patient = this.entry().invitePatientForm().value();
    return nameWithBirth(patient, patient.dob);
  });

  /**
   * The entry is read inside the callback, on each call: a required input has no value yet while
   * the fields are initialised, and reading it then would throw.
   */
  protected readonly submit = oneAtATime(() =>
    this.entry().start.isInvitePage
      ? this.flows.caregiverDetailsSubmit(this.entry())
      : this.flows.registerAlternate(this.entry()),
  );
}

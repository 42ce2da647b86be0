/*
 * Shows the patient form of a given entry and sends it on to one of two flows. The form's
 * caregiver switch steers the step: it picks the label of the submit button and, at the moment of
 * submitting, the flow that receives the entry. The component keeps no draft of its own; the form
 * state belongs to the entry, and the site choice is written back into it.
 */
import { Component, computed, inject, input } from '@angular/core';
import { FormField } from '@angular/forms/signals';
import { AppConstants } from '../../core/constants/app-constants';
import { PlatformInfo } from '../../core/device/platform-info';
import { oneAtATime } from '../../core/helpers/one-at-a-time';
import { TenantSettings } from '../../core/state/tenant-settings';
import { TranslatePipe } from '../../core/ui/translate-pipe';
import { BirthDateFieldComponent } from '../../shared-ui/field/birth-date-field-component';
import { FieldComponent } from '../../shared-ui/field/field-component';
import { TrimSpacesDirective } from '../../shared-ui/field/trim-spaces-directive';
import { LoadFailureComponent } from '../../shared-ui/load-failure/load-failure-component';
import { SitesComponent } from '../../shared-ui/sites/sites-component';
import { NameFieldsComponent } from '../fields/name-fields-component';
import { NotificationSwitchesComponent } from '../fields/notification-switches-component';
import { ReachFieldsComponent } from '../fields/reach-fields-component';
import { SwitchRowComponent } from '../../shared-ui/field/switch-row-component';
import { UserNameFieldComponent } from '../fields/user-name-field-component';
import { UserTagsComponent } from '../fields/user-tags-component';
import { EnrolmentSettings } from '../flows/enrolment-settings';
import type { PatientEntry } from './patient-entry';
import { PatientFlows } from './patient-flows';
import { PatientLoader } from './patient-loader';

/** The patient's details: to add or invite them, or to say whom a contact is for. */
@Component({
  selector: 'app-patient-step',
  imports: [
    BirthDateFieldComponent,
    FieldComponent,
    FormField,
    LoadFailureComponent,
    NameFieldsComponent,
    NotificationSwitchesComponent,
    ReachFieldsComponent,
    SitesComponent,
    SwitchRowComponent,
    TranslatePipe,
    TrimSpacesDirective,
    UserNameFieldComponent,
    UserTagsComponent,
  ],
  templateUrl: './patient-step-component.html',
  styleUrl: '../fields/form-styles.scss',
})
export class PatientStepComponent {
  readonly entry = input.required<PatientEntry>();

  /**
   * This component provides none of these services itself, so it shares the instances of the
   * injectors around it.
   */
  private readonly flows = inject(PatientFlows);
  protected readonly loader = inject(PatientLoader);
  protected readonly settings = inject(EnrolmentSettings);
  protected readonly isMobilePlatform = inject(PlatformInfo).isNative;
  protected readonly siteLabel = inject(TenantSettings).getSiteLabelBasedOnMultiAdmission('SITE');
  protected readonly patientGroupId = AppConstants.patientGroupId;

  /**
   * Wrapped in a computed because a required input throws when it is read before it is bound, as
   * it would be in a plain field initialiser.
   */
  protected readonly isCaregiverSignup = computed(() =>
    this.entry().invitePatientForm.isCaregiverSignup().value(),
  );
  /**
   * Alternate contacts win when both settings are on. The text is empty when the clinic has
   * neither.
   */
  protected readonly signupLabel = computed(() => {
    if (this.settings.hasAlternateContacts()) return 'LABELS.ALTERNATE_CONTACT_SIGNUP';
    return this.settings.hasCaregivers() ? 'LABELS.CAREGIVER_SIGNUP' : '';
  });
  /**
   * Checked in this order: a caregiver signup gives NEXT even where alternate contacts are on.
   * Otherwise SAVE_PATIENT_DETAILS needs both the add page and alternate contacts, so an invite
   * page falls through to SUBMIT.
   */
  protected readonly submitLabel = computed(() => {
    if (this.isCaregiverSignup()) return 'BUTTONS.NEXT';
    const leadsOn = !this.entry().start.isInvitePage && this.settings.hasAlternateContacts();
    return leadsOn ? 'BUTTONS.SAVE_PATIENT_DETAILS' : 'BUTTONS.SUBMIT';
  });

  /**
   * The switch is read on each call, not when the field is set up, so the flow matches the label
   * the user sees.
   */
  protected readonly submit = oneAtATime(() =>
    this.isCaregiverSignup()
      ? this.flows.inviteCaregiver(this.entry())
      : this.flows.registerUser(this.entry()),
  );

  /**
   * Goes through the field's controlValue, as a bound control does, instead of replacing the
   * form's model. The copy turns the readonly list into the mutable one that the form holds.
   */
  protected getSiteIds(ids: readonly number[]): void {
    this.entry()
      .invitePatientForm.siteIds()
      .controlValue.set([...ids]);
  }
}

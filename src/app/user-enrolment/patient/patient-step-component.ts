import { Component, computed, inject, input } from '@angular/core';
import { FormField } from '@angular/forms/signals';
import { AppConstants } from '../../core/constants/app-constants';
import { PlatformInfo } from '../../core/device/platform-info';
import { oneAtATime } from '../../core/helpers/one-at-a-time';
import { TenantSettings } from '../../core/state/tenant-settings';
import { TranslatePipe } from '../../core/ui/translate-pipe';
import { BirthDateField } from '../../shared-ui/field/birth-date-field';
import { FieldComponent } from '../../shared-ui/field/field-component';
import { TrimSpacesDirective } from '../../shared-ui/field/trim-spaces-directive';
import { SitesComponent } from '../../shared-ui/sites/sites-component';
import { NameFields } from '../fields/name-fields';
import { NotificationSwitches } from '../fields/notification-switches';
import { ReachFields } from '../fields/reach-fields';
import { SwitchRow } from '../../shared-ui/field/switch-row';
import { UserNameField } from '../fields/user-name-field';
import { UserTagsComponent } from '../fields/user-tags-component';
import { EnrolmentSettings } from '../flows/enrolment-settings';
import type { PatientEntry } from './patient-entry';
import { PatientFlows } from './patient-flows';
import { PatientLoader } from './patient-loader';

/** The patient's details: to add or invite them, or to say whom a contact is for. */
@Component({
  selector: 'app-patient-step',
  imports: [
    BirthDateField,
    FieldComponent,
    FormField,
    NameFields,
    NotificationSwitches,
    ReachFields,
    SitesComponent,
    SwitchRow,
    TranslatePipe,
    TrimSpacesDirective,
    UserNameField,
    UserTagsComponent,
  ],
  templateUrl: './patient-step-component.html',
  styleUrl: '../fields/form-styles.scss',
})
export class PatientStepComponent {
  readonly entry = input.required<PatientEntry>();

  private readonly flows = inject(PatientFlows);
  protected readonly loader = inject(PatientLoader);
  protected readonly settings = inject(EnrolmentSettings);
  protected readonly isMobilePlatform = inject(PlatformInfo).isNative;
  protected readonly siteLabel = inject(TenantSettings).getSiteLabelBasedOnMultiAdmission('SITE');
  protected readonly patientGroupId = AppConstants.patientGroupId;

  protected readonly isCaregiverSignup = computed(() =>
    this.entry().invitePatientForm.isCaregiverSignup().value(),
  );
  protected readonly signupLabel = computed(() => {
    if (this.settings.hasAlternateContacts()) return 'LABELS.ALTERNATE_CONTACT_SIGNUP';
    return this.settings.hasCaregivers() ? 'LABELS.CAREGIVER_SIGNUP' : '';
  });
  protected readonly submitLabel = computed(() => {
    if (this.isCaregiverSignup()) return 'BUTTONS.NEXT';
    const leadsOn = !this.entry().start.isInvitePage && this.settings.hasAlternateContacts();
    return leadsOn ? 'BUTTONS.SAVE_PATIENT_DETAILS' : 'BUTTONS.SUBMIT';
  });

  protected readonly submit = oneAtATime(() =>
    this.isCaregiverSignup()
      ? this.flows.inviteCaregiver(this.entry())
      : this.flows.registerUser(this.entry()),
  );

  protected getSiteIds(ids: readonly number[]): void {
    this.entry()
      .invitePatientForm.siteIds()
      .value.set([...ids]);
  }
}

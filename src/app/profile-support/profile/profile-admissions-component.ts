/*
 * Lets a user who acts for others choose a patient, and lists the admissions of the chosen one.
 * The choice is an id held as text and shared with the parent through a two-way binding; the list
 * gets both the id and the matching display name.
 */
import { Component, computed, inject, model } from '@angular/core';
import { AdmissionListComponent } from '../../patients';
import { FieldComponent } from '../../shared-ui/field/field-component';
import { ProfileForm } from './profile-form';

/** The user's own admissions, or those of one of the patients they act for. */
@Component({
  selector: 'app-profile-admissions',
  imports: [AdmissionListComponent, FieldComponent],
  template: `
    @if (profile.view().associatedUsers?.length) {
      <app-field label="GENERAL.ASSOCIATED_PATIENT">
        <select #choice (change)="selectedPatientForAdmission.set(choice.value)">
          @for (patient of profile.view().associatedUsers; track $index) {
            <option [value]="patient.patientId" [selected]="isChosen(patient.patientId)">
              {{ patient.firstName }} {{ patient.lastName }}
            </option>
          }
        </select>
      </app-field>
    }
    <app-admission-list
      [patientID]="selectedPatientForAdmission()"
      [patientActivityDetails]="patient()"
    />
  `,
})
export class ProfileAdmissionsComponent {
  /**
   * Held by the parent, so the choice is still there when this segment is closed and opened again.
   */
  readonly selectedPatientForAdmission = model.required<string>();

  protected readonly profile = inject(ProfileForm);

  /** Not the user, where they act for others. */
  protected readonly patient = computed(() => {
    const chosen = this.profile
      .view()
      .associatedUsers?.find(({ patientId }) => this.isChosen(patientId));
    // A missing name part leaves no gap: 'Bo' without a last name gives 'Bo'. With no match, the
    // name is the user's own.
    return chosen
      ? { displayName: `${chosen.firstName ?? ''} ${chosen.lastName ?? ''}`.trim() }
      : { displayName: this.profile.userDetails().displayName };
  });

  protected isChosen(patientId: number | string | undefined): boolean {
    // Option values are text while ids may be numbers: 2 has to match '2'.
    return String(patientId) === this.selectedPatientForAdmission();
  }
}

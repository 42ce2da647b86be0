/*
 * Lets staff pick a patient for a document or a form, by search or by registering one. The
 * embedded form sends a search request, which is kept in `searchData` and brings up the matches;
 * choosing one checks the patient and closes the modal with a result shaped for the page that
 * asked. Cancelling goes back one step at a time and closes the modal only when no step is left.
 */
import { Component, computed, inject, input, signal, viewChild } from '@angular/core';
import { IonContent } from '@ionic/angular/ion-content';
import { AppConstants } from '../../core/constants/app-constants';
import { SharedService } from '../../core/state/shared-service';
import { CommonService } from '../../core/ui/common-service';
import { Modals } from '../../core/ui/modals';
import {
  type PatientRecord,
  type PatientSearchContext,
  PatientsListComponent,
} from '../../patients';
import { HeaderPlainComponent } from '../../shared-ui/header/header-plain-component';
import { InvitePatientComponent } from '../../user-enrolment';
import type { AddPatientRequest, AddedPatient } from './picker-records';

/** Finds a patient or registers a new one; the form that registers closes this modal itself. */
@Component({
  selector: 'app-add-virtual-patient',
  imports: [HeaderPlainComponent, InvitePatientComponent, IonContent, PatientsListComponent],
  templateUrl: './add-virtual-patient-component.html',
  styleUrl: './add-virtual-patient-component.scss',
})
export class AddVirtualPatientComponent {
  readonly page = input.required<AddPatientRequest['page']>();
  readonly form = input<unknown>();
  readonly tagId = input<AddPatientRequest['tagId']>();
  readonly formFacing = input<string>();

  private readonly common = inject(CommonService);
  private readonly modals = inject(Modals);
  private readonly shared = inject(SharedService);
  /**
   * Required, so the form has to stay in the template even while matches show: `cancel` reads it
   * in either state, and a required query throws when it finds nothing.
   */
  private readonly invitePatient = viewChild.required(InvitePatientComponent);

  private readonly isForForm = computed(() => this.page() === 'formCenter');
  protected readonly userDetails = computed(() =>
    this.isForForm()
      ? AppConstants.formPatientSearchOptions
      : AppConstants.documentPatientSearchOptions,
  );
  /** While it is set, its matches show in place of the form. */
  protected readonly searchData = signal<PatientSearchContext | undefined>(undefined);

  protected getSearchRequestProcess(request: PatientSearchContext): void {
    this.searchData.set(request);
  }

  protected selectPatient({ patient }: { patient: PatientRecord }): void {
    const refusal = this.refusalOf(patient);
    // A refused patient leaves the modal and the matches as they are, so that another can be
    // chosen.
    if (refusal) {
      this.common.showMessage(refusal);
      return;
    }
    // A form gets its own data back along with the patient, so the opener can go on without having
    // kept it.
    const result: AddedPatient = this.isForForm()
      ? { form: this.form(), recipient: patient, facing: this.formFacing(), tagId: this.tagId() }
      : { recipient: patient };
    void this.modals.close(result, 'add-patient');
  }

  protected cancel(): void {
    // `backToSearch` has to stand first. With the operands swapped, `||` would skip it whenever
    // matches show. `searchData` must also be read before the next line clears it.
    const hasSteppedBack = this.invitePatient().backToSearch() || !!this.searchData();
    this.searchData.set(undefined);
    if (!hasSteppedBack) void this.modals.close(undefined, 'add-patient');
  }

  private refusalOf({ userRole, tenantid }: PatientRecord): string | undefined {
    if (userRole === AppConstants.roleName.caregiver) {
      return 'MESSAGES.CAREGIVER_NOT_ALLOWED_AS_PATIENT';
    }
    // Compared as text, so a tenant id of 12 equals '12'. Without user data the right side is
    // 'undefined', which matches no real id.
    return String(tenantid) === String(this.shared.userData()?.tenantId)
      ? undefined
      : 'MESSAGES.PATIENT_NOT_ALLOWED_FROM_OTHER_BRANCH';
  }
}

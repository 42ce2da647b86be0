/*
 * Shows who is assigned to a visit and how staff and patient have answered, with the reasons and
 * actual times that go with some statuses. One computed view gathers what the template needs from
 * the store's form and context. Each change runs a rule from form-changes or statuses inside
 * store.change, after which the view is computed anew.
 */
import { Component, computed, inject } from '@angular/core';
import { FormField } from '@angular/forms/signals';
import { PatientStatus, StaffStatus } from '../../../core/constants/visit-schedule-constants';
import { TranslatePipe } from '../../../core/ui/translate-pipe';
import { FieldComponent } from '../../../shared-ui/field/field-component';
import { SwitchRowComponent } from '../../../shared-ui/field/switch-row-component';
import { SelectFieldComponent } from '../../../shared-ui/field/select-field-component';
import { subcontractChange } from '../rules/form-changes';
import { isAssigneeRequired } from '../rules/form-errors';
import {
  checkUserStatus,
  needsPatientReason,
  needsStaffReason,
  patientStatusChange,
  staffStatusChange,
} from '../rules/statuses';
import { visitAssignedTo } from '../rules/visit-form';
import { VisitChoosers } from '../services/visit-choosers';
import { VisitStore } from '../services/visit-store';
import { ActualTimesComponent } from './actual-times-component';
import { ChooserFieldComponent } from '../../chooser-field-component';

/**
 * Anything that isn't canceled gets the decline label, so callers first check that the status
 * needs a reason at all.
 */
const reasonLabel = (isCanceled: boolean) =>
  isCanceled ? 'LABELS.VISIT_CANCEL_REASON' : 'LABELS.VISIT_DECLINE_REASON';

@Component({
  selector: 'app-schedule-status',
  imports: [
    ActualTimesComponent,
    ChooserFieldComponent,
    FieldComponent,
    FormField,
    SelectFieldComponent,
    SwitchRowComponent,
    TranslatePipe,
  ],
  templateUrl: './schedule-status-component.html',
  styleUrl: './section.scss',
})
export class ScheduleStatusComponent {
  protected readonly choosers = inject(VisitChoosers);
  protected readonly store = inject(VisitStore);

  protected readonly view = computed(() => {
    const form = this.store.form();
    const { staffPartnerVisitStatus: staff, patientVisitStatus: patient } = form;
    // The two reason labels are false when no reason is needed, so one value both hides the field
    // and names it. The actual times stay visible once a time in is recorded, even if the staff
    // status is no longer completed.
    return {
      ...checkUserStatus(form, this.store.context()),
      visitAssignedTo: visitAssignedTo(form),
      isAssigneeRequired: isAssigneeRequired(form),
      staffReasonLabel: needsStaffReason(staff) && reasonLabel(staff === StaffStatus.canceled),
      patientReasonLabel:
        needsPatientReason(patient) && reasonLabel(patient === PatientStatus.canceled),
      hasActualTimes: staff === StaffStatus.completed || !!form.actualTimeIn,
    };
  });

  protected subcontractChange(isOn: boolean): void {
    this.store.change((form, context) => subcontractChange(form, isOn, context));
  }

  /**
   * The status arrives as text, but the rules compare numbers, so it is converted before the rule
   * runs.
   */
  protected staffStatusChange(status: string): void {
    this.store.change((form, context) => staffStatusChange(form, Number(status), context));
  }

  protected patientStatusChange(status: string): void {
    this.store.change((form) => patientStatusChange(form, Number(status)));
  }
}

/*
 * Shows the patients of a site in the shared picker screen and closes the modal with the one that
 * is tapped. Opening, searching and resetting go through one load method, which asks the paged
 * list for the rows that match the keyword. The row that the opener named is highlighted until a
 * reset; a tap doesn't move the highlight, since it closes the modal at once.
 */
import { Component, OnInit, inject, input, linkedSignal } from '@angular/core';
import { AppConstants } from '../../core/constants/app-constants';
import { VisitScheduleConstants } from '../../core/constants/visit-schedule-constants';
import type { Id } from '../../core/helpers/ids';
import { TextService } from '../../core/ui/text-service';
import { injectClose } from '../inject-close';
import { patientNameDisplay } from '../rules/visit-labels';
import type { VisitUserRow } from '../visit.records';
import { PickerComponent } from './picker-component';
import { pagedUserList } from './user-list';

export interface PatientChoice {
  /** An empty list, with empty texts beside it, when the picker was closed on an empty list. */
  patientData: VisitUserRow | [];
  patientName: string;
  patientID: Id;
}

/** Picks one patient. */
@Component({
  selector: 'app-patient-filter',
  imports: [PickerComponent],
  template: `
    <app-picker
      headerTitle="TITLES.PATIENTS"
      [list]="patientList"
      [nameOf]="nameOf"
      [isChosen]="isChosen"
      (searched)="loadPatientsOnChange($event)"
      (searchReset)="onCancel()"
      (tapped)="selectPatient($event)"
      (closed)="dismiss()"
    />
  `,
})
export class PatientPickerComponent implements OnInit {
  readonly patientID = input<Id>('');
  /** Joined by ",". */
  readonly siteId = input('');
  /** `createVisit` marks the virtual patients. */
  readonly form = input('');

  private readonly close = injectClose<PatientChoice>();
  private readonly mrn = inject(TextService).translate('LABELS.MRN');
  /**
   * Starts as the opener's patient and follows that input, yet can be emptied by a reset, which an
   * input itself does not allow.
   */
  private readonly highlighted = linkedSignal(this.patientID);

  protected readonly patientList = pagedUserList();

  protected readonly isChosen = (row: VisitUserRow) =>
    String(row.userid) === String(this.highlighted());

  /**
   * The mark needs both the "false" text in the row's `password` and the `createVisit` form; on
   * any other form the same row shows its plain name.
   */
  protected readonly nameOf = (row: VisitUserRow) => {
    const isMarked =
      row.password === AppConstants.falseAsString &&
      this.form() === VisitScheduleConstants.createVisit;
    const name = patientNameDisplay(row, this.mrn);
    return isMarked ? `${name} (${AppConstants.showVirtualUser})` : name;
  };

  ngOnInit(): void {
    this.loadPatientsOnChange('');
  }

  protected loadPatientsOnChange(searchKeyword: string): void {
    const { patientSearchParam } = VisitScheduleConstants;
    void this.patientList.load({
      ...patientSearchParam,
      searchKeyword,
      siteId: this.siteId() ?? '',
    });
  }

  /**
   * Clears the highlight as well as the search, so a reset followed by closing a filled list still
   * answers undefined, not an empty choice.
   */
  protected onCancel(): void {
    this.highlighted.set('');
    this.loadPatientsOnChange('');
  }

  protected selectPatient(patientData: VisitUserRow): void {
    const patientName = patientNameDisplay(patientData, this.mrn);
    this.close({ patientData, patientName, patientID: patientData.userid });
  }

  /**
   * With rows listed, or after a failed load, this answers undefined and the opener can keep its
   * patient. With no rows and no failure it answers the empty choice.
   */
  protected dismiss(): void {
    const { rows, status } = this.patientList;
    // A list that could not be loaded must not take the chosen patient away.
    const isEmpty = rows().length === 0 && status() !== 'failed';
    this.close(isEmpty ? { patientData: [], patientName: '', patientID: '' } : undefined);
  }
}

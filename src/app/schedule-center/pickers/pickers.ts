/*
 * Opens the picker components as modals and hands their choice back as a promise. The methods for
 * the single pickers fix the component, the type of the answer and the label, and pass through
 * `open`, which makes the request to the modal service. The inputs travel as component props, so
 * their keys have to match the input names of the component.
 */
import { Service, Type, inject } from '@angular/core';
import type { Observable } from 'rxjs';
import type { Id } from '../../core/helpers/ids';
import { Modals } from '../../core/ui/modals';
import type { AsyncSelectPage, PagedSearch } from '../visit.records';
import {
  AsyncAdvanceSelectComponent,
  EmptyItemChoice,
  ItemChoice,
} from './async-advance-select-component';
import { ClinicianPickerComponent, UserChoice } from './clinician-picker-component';
import { PatientChoice, PatientPickerComponent } from './patient-picker-component';
import { ClinicianChoice, StaffPartnerSearchComponent } from './staff-partner-search-component';

export interface ItemQuestion<Item> {
  loadDataFunction: (search: PagedSearch) => Observable<AsyncSelectPage<Item>>;
  searchParams: PagedSearch;
  /**
   * Limited to the item's own string keys, so a misspelt key does not compile.
   */
  displayKey: keyof Item & string;
  headerTitle: string;
  selectedItems?: readonly { id: Id }[];
  singleSelect?: boolean;
}

/** Opens the schedule's pickers. Each answers nothing when it was closed without a result. */
@Service()
export class Pickers {
  private readonly modals = inject(Modals);

  patient(inputs: { patientID?: Id; siteId?: string; form?: string }) {
    return this.open<PatientChoice>(PatientPickerComponent, inputs, 'TITLES.PATIENTS');
  }

  staffOrPartner(inputs: {
    siteId?: Id | readonly Id[];
    singleSelect?: boolean;
    isOtherStaffList?: boolean;
    clinicianIds?: readonly Id[];
  }) {
    return this.open<ClinicianChoice>(
      StaffPartnerSearchComponent,
      inputs,
      'LABELS.STAFF_CLINICIAN',
    );
  }

  clinician(inputs: { type: string; siteId?: Id; userId?: Id }) {
    return this.open<UserChoice>(ClinicianPickerComponent, inputs, 'TITLES.CLINICIAN');
  }

  item<Item extends { id: Id }>(inputs: ItemQuestion<Item>) {
    const { headerTitle } = inputs;
    return this.open<ItemChoice<Item> | EmptyItemChoice>(
      AsyncAdvanceSelectComponent,
      inputs,
      headerTitle,
    );
  }

  /** For any other modal that closes with a choice. */
  async open<Choice>(
    component: Type<unknown>,
    inputs: object,
    title: string,
  ): Promise<Choice | undefined> {
    // `Choice` is the caller's word: the compiler checks neither it nor the inputs against the
    // component, so a change to what a picker closes with must be repeated in the type named here.
    return this.modals.ask<Choice>({
      component,
      componentProps: { ...inputs },
      cssClass: 'common-advanced-select',
      label: title,
    });
  }
}

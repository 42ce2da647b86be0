/*
 * Lets a user pick staff from a searchable, paged list and closes with the ids and rows chosen.
 * The choice lives in one map by id, filled from the input at the start and then changed by taps
 * and by the buttons for all rows, while a search touches only the list. The user's staff access
 * decides what is searched for.
 */
import { Component, OnInit, computed, input, signal } from '@angular/core';
import { AppConstants } from '../../../core/constants/app-constants';
import type { Id } from '../../../core/helpers/ids';
import {
  PickerComponent,
  type VisitUserRow,
  formatStaffName,
  injectClose,
  pagedUserList,
} from '../../../schedule-center';
import { injectStaffAccess } from './staff-access';

/** A row, or only the id of somebody who was chosen before and whose row was never listed. */
export type PickedStaff = VisitUserRow | { userId: string };

export interface StaffChoice {
  staffData: PickedStaff[];
  /**
   * In the same order as staffData, so equal indexes mean the same person.
   */
  staffIds: string[];
}

@Component({
  selector: 'app-search-staff',
  imports: [PickerComponent],
  template: `
    <app-picker
      headerTitle="TITLES.VIEW_STAFF_LIST"
      [list]="staffList"
      [nameOf]="formatStaffName"
      [isChosen]="isChosen"
      [isLocked]="isLocked"
      [multiple]="!singleSelect()"
      [buttons]="{ selectAll: !maxSelection(), clearAll: !maxSelection() }"
      [hasChoice]="chosen().size > 0"
      (searched)="getStaffList($event)"
      (searchReset)="getStaffList('')"
      (tapped)="selectStaff($event)"
      (markedAll)="patchOptionValue($event)"
      (choiceReset)="patchOptionValue(false)"
      (done)="submit()"
      (closed)="close()"
    />
  `,
})
export class SearchStaffComponent implements OnInit {
  readonly staffIds = input<readonly string[]>([]);
  readonly param = input.required<{ type: string; siteId?: Id }>();
  readonly maxSelection = input<number>();
  readonly singleSelect = input(false);

  private readonly access = injectStaffAccess();

  protected readonly close = injectClose<StaffChoice>();
  protected readonly formatStaffName = formatStaffName;
  protected readonly staffList = pagedUserList();
  /** By id. It outlives searches, so it holds the rows that are no longer listed. */
  protected readonly chosen = signal<ReadonlyMap<string, VisitUserRow | undefined>>(new Map());

  /**
   * Without a maximum the limit is Infinity, which no size reaches. With a maximum of 2 and two
   * chosen, every other row is locked, but those two are not.
   */
  private readonly selectionLimitReached = computed(
    () => this.chosen().size >= (this.maxSelection() ?? Infinity),
  );

  protected readonly isChosen = (row: VisitUserRow) => this.chosen().has(String(row.userid));
  protected readonly isLocked = (row: VisitUserRow) =>
    this.selectionLimitReached() && !this.isChosen(row);

  ngOnInit(): void {
    // Only ids are known here, so each starts without a row. The input is read once; later values
    // don't reach the choice.
    this.chosen.set(new Map(this.staffIds().map((id) => [id, undefined])));
    this.getStaffList('');
  }

  protected getStaffList(searchKeyword: string): void {
    const { seesRows, query } = this.access();
    // The access query comes after param, so its id wins over one given there.
    const search = { ...this.param(), ...query, searchKeyword, limit: AppConstants.offset };
    if (seesRows && this.param().siteId) void this.staffList.load(search);
    else this.staffList.startWith(search, []);
  }

  protected selectStaff(row: VisitUserRow): void {
    const id = String(row.userid);
    // With single selection the copy starts empty, so tapping another row replaces the choice.
    // Tapping the chosen row again leaves nothing, and then the picker isn't submitted.
    const next = new Map(this.singleSelect() ? [] : this.chosen());
    if (this.isChosen(row)) next.delete(id);
    else next.set(id, row);
    this.chosen.set(next);
    if (this.singleSelect() && next.size) this.submit();
  }

  protected patchOptionValue(isChosen: boolean): void {
    const listed = this.staffList.rows().map((row) => [String(row.userid), row] as const);
    // Marking all adds the rows loaded so far to the earlier choice; clearing also drops people
    // whom the present search doesn't list.
    this.chosen.set(new Map(isChosen ? [...this.chosen(), ...listed] : []));
  }

  protected submit(): void {
    const listed = (id: string) => this.staffList.rows().find(({ userid }) => `${userid}` === id);
    // The keys of a record put whole numbers in ascending order, and other ids behind them.
    const staffIds = Object.keys(Object.fromEntries(this.chosen()));
    // A row seen when it was chosen comes first, then one in the present list, then the bare id.
    // Chosen as 12, x7 and 5, people leave as 5, 12 and x7.
    const staffData = staffIds.map((id) => this.chosen().get(id) ?? listed(id) ?? { userId: id });
    this.close({ staffData, staffIds });
  }
}

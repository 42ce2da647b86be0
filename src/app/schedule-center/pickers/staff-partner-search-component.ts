/*
 * Lets the user choose staff or partners, one or several, from two tabs over one paged list. The
 * tab, the search text and the site make up the query, and each load replaces what the list was
 * asked for. Which rows are chosen is kept apart from the list, in marks that start from the
 * opener's ids. A tap either answers at once or flips a mark, depending on the single-select
 * input.
 */
import { Component, OnInit, inject, input, signal } from '@angular/core';
import { AppConstants } from '../../core/constants/app-constants';
import type { Id } from '../../core/helpers/ids';
import { SharedService } from '../../core/state/shared-service';
import { SegmentBarComponent, segment } from '../../shared-ui/segment-bar/segment-bar-component';
import { injectClose } from '../inject-close';
import type { VisitUserRow } from '../visit.records';
import { Marks } from './marks';
import { PickerButtons, PickerComponent } from './picker-component';
import { formatStaffName } from './staff-name';
import { pagedUserList } from './user-list';

export interface ClinicianChoice {
  clinicianIds: Id[];
  clinicianNames: string[];
}

@Component({
  selector: 'app-staff-partner-search',
  imports: [PickerComponent, SegmentBarComponent],
  template: `
    <app-picker
      headerTitle="LABELS.STAFF_CLINICIAN"
      [list]="users"
      [nameOf]="formatStaffName"
      [isChosen]="marks.has"
      [multiple]="!singleSelect()"
      [buttons]="showButtons()"
      [hasChoice]="marks.chosen().length > 0"
      [(searchText)]="searchText"
      (searched)="loadUsers()"
      (searchReset)="loadUsers()"
      (tapped)="selection($event)"
      (markedAll)="marks.setAll($event)"
      (choiceReset)="marks.preselect([])"
      (done)="submit(marks.chosen())"
      (closed)="close()"
    >
      <app-segment-bar
        [segments]="tabs"
        [selectedValue]="activeTabValue()"
        (selectedValueChange)="segmentChanged($event)"
      />
    </app-picker>
  `,
})
export class StaffPartnerSearchComponent implements OnInit {
  readonly siteId = input<Id | readonly Id[]>();
  readonly singleSelect = input(true);
  /** Leaves the signed-in user out. */
  readonly isOtherStaffList = input(false);
  readonly clinicianIds = input<readonly Id[]>();
  readonly showButtons = input<PickerButtons>({ selectAll: true, clearAll: true });

  /**
   * Read once, when the component is created, and kept as text so that a numeric id and a textual
   * one compare equal.
   */
  private readonly userId = String(inject(SharedService).userData()?.userId);

  protected readonly close = injectClose<ClinicianChoice>();
  protected readonly tabs = [
    segment(AppConstants.staffs, 'GENERAL.STAFF'),
    segment(AppConstants.partners, 'GENERAL.PARTNER'),
  ];
  protected readonly activeTabValue = signal<string>(AppConstants.staffs);
  protected readonly searchText = signal('');
  /**
   * The test runs as pages arrive, not here, so it sees the input's value although inputs are not
   * yet set while fields are initialised.
   */
  protected readonly users = pagedUserList(
    ({ userid }) => !this.isOtherStaffList() || String(userid) !== this.userId,
  );
  /**
   * Has to stay below `users`, whose rows it reads.
   */
  protected readonly marks = new Marks(this.users.rows, (row) => row.userid);
  protected readonly formatStaffName = formatStaffName;

  /**
   * The marks come first, so that rows are already highlighted when they arrive.
   */
  ngOnInit(): void {
    this.marks.preselect(this.clinicianIds() ?? []);
    this.loadUsers();
  }

  /**
   * Drops what the user ticked or unticked, but not the opener's preselection: a row that was
   * preselected and then unticked is chosen again after a search.
   */
  protected loadUsers(): void {
    this.marks.forgetChanges();
    void this.users.load({
      ...AppConstants.scheduleFilterParams,
      siteId: this.siteId() ?? '',
      type: this.activeTabValue(),
      searchKeyword: this.searchText(),
    });
  }

  /**
   * Both signals are set before loading because the query reads them; the old keyword would
   * otherwise narrow the new tab.
   */
  protected segmentChanged(tab: string): void {
    this.activeTabValue.set(tab);
    this.searchText.set('');
    this.loadUsers();
  }

  protected selection(row: VisitUserRow): void {
    if (this.singleSelect()) this.submit([row]);
    else this.marks.toggle(row);
  }

  /**
   * Ids and names run in parallel, so the name at index 1 belongs to the id at index 1. The names
   * are bare, without the role that the list shows.
   */
  protected submit(rows: readonly VisitUserRow[]): void {
    this.close({
      clinicianIds: rows.map(({ userid }) => userid),
      clinicianNames: rows.map(({ displayname }) => displayname),
    });
  }
}

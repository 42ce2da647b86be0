/*
 * Lets the user change the interval, site, clinicians and statuses of the staffing filter. Each
 * chooser starts from the current copy and writes its answer back through `change`, after which
 * the shown texts and the validity follow by themselves. A chooser closed without an answer leaves
 * the copy as it was.
 */
import { Component, computed, inject, input, linkedSignal } from '@angular/core';
import { IonContent } from '@ionic/angular/ion-content';
import { AppConstants } from '../../../core/constants/app-constants';
import { splitList } from '../../../core/helpers/lists';
import { oneAtATime } from '../../../core/helpers/one-at-a-time';
import { TranslatePipe } from '../../../core/ui/translate-pipe';
import { Pickers, injectClose } from '../../../schedule-center';
import { HeaderPlainComponent } from '../../../shared-ui/header/header-plain-component';
import { DateTimeFieldComponent } from '../../../shared-ui/field/date-time-field-component';
import type { Span } from '../../timing/span';
import { AvailabilityChoosers } from '../availability-choosers';
import { ChooserFieldComponent } from '../../chooser-field-component';
import { type StaffingFilter, endsAfterStart, setDateTime, statusesOf } from './staffing-rules';

/**
 * Ids and names are emptied together, so that no name stays behind without its id.
 */
const nobody = { userId: '', clinicianName: '' };

/** Narrows the staffing view. It works on a copy, which only Done hands back. */
@Component({
  selector: 'app-view-availability-filter',
  imports: [
    ChooserFieldComponent,
    DateTimeFieldComponent,
    HeaderPlainComponent,
    IonContent,
    TranslatePipe,
  ],
  templateUrl: './view-availability-filter-component.html',
  styleUrl: './view-availability-filter-component.scss',
})
export class ViewAvailabilityFilterComponent {
  readonly paramValues = input.required<StaffingFilter>();
  readonly listView = input.required<boolean>();

  private readonly choosers = inject(AvailabilityChoosers);
  private readonly pickers = inject(Pickers);

  protected readonly close = injectClose<StaffingFilter>();
  protected readonly halfHours = [0, 30];
  protected readonly hasSites = this.choosers.hasSites();
  /**
   * Can be written like any signal, but starts over if the input brings another filter.
   */
  protected readonly filter = linkedSignal(() => this.paramValues());
  protected readonly isValid = computed(() => endsAfterStart(this.filter()));
  /**
   * In the list view the unavailable status is left out here, even if the filter still holds it
   * from the calendar view.
   */
  private readonly statuses = computed(() =>
    statusesOf(this.filter().statusFilter, this.listView()),
  );
  protected readonly siteText = computed(() =>
    this.choosers.siteNames([this.filter().siteId]).join(', '),
  );
  protected readonly statusText = computed(() =>
    this.choosers.kindNames(this.statuses()).join(', '),
  );

  protected readonly selectSite = oneAtATime(async () => {
    const ids = await this.choosers.site([this.filter().siteId], { hideCheckbox: true });
    // A new site also empties the clinicians, because their picker is asked by site. An empty
    // answer stores '' for no site.
    if (ids) this.change({ siteId: ids[0] ?? '', ...nobody });
  });

  protected readonly selectClinician = oneAtATime(async () => {
    const { siteId, userId } = this.filter();
    // A site of 0 means none and is passed on as ''.
    const question = { siteId: siteId || '', clinicianIds: splitList(userId), singleSelect: false };
    const choice = await this.pickers.staffOrPartner(question);
    if (!choice) return;
    const { clinicianIds, clinicianNames } = choice;
    this.change({ userId: clinicianIds.join(','), clinicianName: clinicianNames.join(', ') });
  });

  protected readonly selectAvailability = oneAtATime(async () => {
    // Keeps the chooser from offering a status that the list view would filter out again.
    const hidden = this.listView() ? AppConstants.userAvailability.unavailable : undefined;
    const ids = await this.choosers.kind(this.statuses(), hidden);
    // An empty list is an answer too and clears the statuses; only undefined changes nothing.
    if (ids) this.change({ statusFilter: ids.join(',') });
  });

  protected pick(field: keyof Span, value: string): void {
    // May move the end as well: with an end at 12:00, a start at 15:00 makes it 16:00. An end
    // picked before the start stays, and `isValid` turns false.
    this.change(setDateTime(this.filter(), field, value));
  }

  protected reset(): void {
    // The interval goes back to the one given at opening, while site, statuses and clinicians
    // become empty, whatever was given.
    this.filter.set({ ...this.paramValues(), siteId: '', statusFilter: '', ...nobody });
  }

  private change(part: Partial<StaffingFilter>): void {
    // Makes a new object, since a signal given the same one back would not report a change.
    this.filter.update((filter) => ({ ...filter, ...part }));
  }
}

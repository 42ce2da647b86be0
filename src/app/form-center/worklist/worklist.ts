/*
 * Holds the state of one worklist tab and carries out what the user does there. Changes to the
 * filter lead to a fresh load, while returning to the page and finished actions refresh the list
 * with its rows in place. Either way the query is built anew from the filter as it stands. The
 * offline tab takes its rows from the phone instead of the server, which is why many members
 * branch on it. Actions go to the service that performs them, and their yes or no decides whether
 * the list changes.
 */
import { computed, inject } from '@angular/core';
import { ActivityNames } from '../../core/constants/activity-names';
import { AppConstants } from '../../core/constants/app-constants';
import { RoutePaths } from '../../core/constants/route-paths';
import { storageKeys } from '../../core/constants/storage-keys';
import { getFilterDateRange } from '../../core/helpers/filter-date-range';
import { oneAtATime } from '../../core/helpers/one-at-a-time';
import { NavController } from '../../core/ui/nav-controller';
import { TextService } from '../../core/ui/text-service';
import type { DataListEvent } from '../../shared-ui/data-list/data-list-extra-data';
import { PagedList } from '../../shared-ui/paged-list/paged-list';
import { limitingPeriod } from '../../shared-ui/search-bar/date-period';
import { FilterNotice } from '../../shared-ui/search-bar/filter-notice';
import { ListFilter } from '../../shared-ui/search-bar/list-filter';
import { hasMoreOnOtherDays } from '../../shared-ui/search-bar/other-days';
import type { DateFilterChange } from '../../shared-ui/search-bar/search-bar-component';
import { FormActivities } from '../form-activities';
import type { OfflineWorklistItem } from '../offline/offline-records';
import { OfflineWorklist } from '../offline/offline-worklist';
import { FormReminder } from './form-reminder';
import type { FormWorklistItem } from './form-worklist-item';
import { WorklistActions } from './worklist-actions';
import type { WorklistFilter } from './worklist-query';
import { WorklistSource } from './worklist-source';
import type { WorklistTab } from './worklist-tabs';

/**
 * The two kinds are told apart by `offlineFormId`, which only the offline rows are tested for.
 */
type Row = FormWorklistItem | OfflineWorklistItem;

/** The rows of one tab, and what the user does to them. Make it where `inject` works. */
export class Worklist {
  private readonly actions = inject(WorklistActions);
  private readonly activities = inject(FormActivities);
  private readonly navigation = inject(NavController);
  private readonly offline = inject(OfflineWorklist);
  private readonly reminder = inject(FormReminder);
  private readonly source = inject(WorklistSource);
  private readonly texts = inject(TextService);

  /**
   * Set in the constructor, after the field initializers below have run. Those may read it only
   * inside callbacks and computed values, not directly.
   */
  private readonly isOffline: boolean;
  readonly filter: ListFilter;
  private readonly notice: FilterNotice;
  /**
   * Offline rows come all at once, so that answer is marked as the last page.
   */
  readonly list = new PagedList<Row, WorklistFilter>({
    fetchPage: (request) =>
      this.isOffline
        ? this.offline.load(request.query.siteIds).then((rows) => ({ rows, isLast: true }))
        : this.source.getForms(this.tab, request),
    // The same id is used to remove a row after an action.
    idOf: ({ id }) => id,
    pageSize: AppConstants.offset,
    keepsPlace: true,
  });
  /**
   * Repeats the request without its period to look beyond the chosen days. It gives `undefined`,
   * and so sends nothing, when the tab is offline or the filter limits no days. `list` must be
   * declared first, as it is passed in here.
   */
  readonly hasMoreOnOtherDays = hasMoreOnOtherDays(this.list, (request) =>
    this.isOffline || !this.filter.limitsDays()
      ? undefined
      : this.source.getForms(this.tab, {
          ...request,
          query: { ...this.wanted(), period: undefined },
        }),
  );
  /** What the rows answer; forms on the phone are not searched. */
  readonly searchedText = computed(() => (this.isOffline ? '' : this.list.query()?.searchText));

  readonly searchedPeriod = computed(() => {
    const { selectedDateOptions, dateRange } = this.filter.query();
    return this.isOffline ? '' : limitingPeriod(selectedDateOptions, dateRange, this.texts);
  });

  /** Some answers are on this phone only. */
  readonly hasUnsent = computed(() =>
    this.list.rows().some((row) => 'offlineFormId' in row && row.isFormDataExist && !row.sync),
  );

  readonly selectAction = oneAtATime(({ action, item }: DataListEvent<Row>) =>
    action === 'click' ? this.viewForm(item) : this.act(action, item),
  );

  constructor(private readonly tab: WorklistTab) {
    this.isOffline = tab.formType === AppConstants.formTypes.offline;
    // The search text has a key for each tab, and the offline tab has none. The two date keys are
    // the same for all tabs.
    this.filter = new ListFilter({
      searchText: tab.searchKey,
      selectedDateOptions: storageKeys.dateRangeSelectedDateOptionsMyForms,
      dateRange: storageKeys.dateRangeFilterMyForms,
    });
    const { completed, archived } = AppConstants.formTypes;
    // Pending, draft and offline forms count as open work.
    const isOfOpenWork = tab.formType !== completed && tab.formType !== archived;
    this.notice = new FilterNotice(this.filter, this.hasMoreOnOtherDays, isOfOpenWork);
  }

  /** At each showing of the page. */
  initializeFormPage(): void {
    // Only the first showing loads from scratch; later ones keep the rows. This must come before
    // `notice.enter()`, because starting over ends the notice.
    if (this.list.status() === 'idle') this.startOver();
    else void this.reload();
    // Forms on the phone are not narrowed.
    if (this.isOffline) void this.goOnSyncing();
    else this.notice.enter();
  }

  /** For this visit. */
  showAll(): void {
    this.filter.showAll();
    // Before the first showing the list is idle, and `initializeFormPage` will load with the
    // changed filter anyway. Loading here too would ask twice.
    if (this.list.status() !== 'idle') this.startOver();
  }

  showAllDays(): void {
    this.filter.showAllDays();
    this.startOver();
  }

  /** The rows stay until the new ones have come. */
  reload(): Promise<boolean> {
    return this.list.refresh(this.wanted());
  }

  /** After news and actions: the user hasn't asked for it. */
  reloadQuietly(): void {
    void this.list.refreshQuietly(this.wanted());
  }

  searchForms(text: string): void {
    // When the filter reports no change, nothing is loaded and no search is tracked.
    if (!this.filter.setSearchText(text)) return;
    this.startOver();
    this.activities.track(ActivityNames.searchForms, ActivityNames.searchFormDes, {
      formType: this.tab.formStatus,
      keyWord: text,
    });
  }

  closeSearch(): void {
    if (this.filter.setSearchText('')) this.startOver();
  }

  loadFilterData(change: DateFilterChange): void {
    // Dates start a load every time, unlike text and sites, which do so only if the filter says
    // they changed.
    this.filter.setDates(change);
    this.startOver();
  }

  filterSitesData(siteIds: readonly number[]): void {
    if (this.filter.setSites(siteIds)) this.startOver();
  }

  private async goOnSyncing(): Promise<void> {
    // The rows are read again only if syncing reports that it did something.
    if (await this.offline.goOnSyncing()) this.reloadQuietly();
  }

  private startOver(): void {
    this.notice.end();
    void this.list.load(this.wanted());
  }

  private wanted(): WorklistFilter {
    // The date choice and range are taken out of the query and replaced by the period worked out
    // from them at this moment.
    const { selectedDateOptions, dateRange, ...query } = this.filter.query();
    const period = getFilterDateRange(selectedDateOptions, dateRange);
    return { ...query, formType: this.tab.formType, period };
  }

  private async viewForm(form: Row): Promise<void> {
    const path = this.isOffline ? RoutePaths.viewOfflineForm : RoutePaths.viewForms;
    const state = { viewData: { form }, formStatus: this.tab.formStatus };
    await this.navigation.navigateForward(path, { state });
  }

  private async act(action: string, row: Row): Promise<void> {
    // A refused or failed action that reports false leaves the list untouched.
    if (!(await this.run(action, row))) return;
    // A reminded or synced form keeps its row here. After a cancel, archive, restore or delete the
    // row goes at once, without waiting for the reload.
    if (action !== 'reminder' && action !== 'sync') this.list.remove(row.id);
    this.reloadQuietly();
  }

  /** Whether the action has changed anything. */
  private async run(action: string, row: Row): Promise<boolean> {
    // For an offline row every action except 'sync' deletes it, so a new offline button needs its
    // own branch here.
    if ('offlineFormId' in row) {
      return action === 'sync'
        ? this.offline.doSyncOfflineForm(row)
        : this.offline.doDeleteOfflineForm(row);
    }
    // An unknown action reports false and therefore causes neither a removal nor a reload.
    switch (action) {
      case 'reminder':
        return this.reminder.doResend(row);
      case 'cancel':
        return this.actions.doCancel(row, this.tab.formType);
      case 'archive':
        return this.actions.doArchive(row);
      case 'restore':
        return this.actions.doRestore(row);
      case 'cancelDraft':
        return this.actions.doDeleteDraft(row);
      default:
        return false;
    }
  }
}

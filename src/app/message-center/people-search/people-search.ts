import { inject, signal } from '@angular/core';
import { ActivityService } from '../../core/activity/activity-service';
import { ActivityNames } from '../../core/constants/activity-names';
import { AppConstants } from '../../core/constants/app-constants';
import { UserRow, usersPerPage } from '../../core/people/user-row';
import { SharedService } from '../../core/state/shared-service';
import { PagedList, PagedListOptions } from '../../shared-ui/paged-list/paged-list';

interface PeopleQuery {
  searchKeyword: string;
  /** Joined by commas; "0" for all. */
  siteIds: string;
}

/** Under the names of the user search, so that it can be spread into `fetchUsers`. */
export interface PeoplePage extends PeopleQuery {
  /** From 0 on. */
  pageCount: number;
}

export interface PeopleSearchOptions<Row> {
  fetchPage(page: PeoplePage): ReturnType<PagedListOptions<Row, PeopleQuery>['fetchPage']>;
  /** `userId` unless said otherwise. */
  idOf?(row: Row): string | number;
  /** Nothing is listed until there is a text to search for. */
  needsText?: boolean;
  /** Each search is recorded as an activity with this description. */
  activityDescription?: string;
}

/**
 * A list that is narrowed by a text and by sites; `app-people-search` shows it. Make it where
 * `inject` works.
 */
export class PeopleSearch<Row = UserRow> {
  private readonly activity = inject(ActivityService);
  private readonly shared = inject(SharedService);

  private readonly text = signal('');
  private readonly sites = signal<readonly number[] | undefined>(undefined);

  readonly list: PagedList<Row, PeopleQuery>;
  readonly searchText = this.text.asReadonly();
  /** Unknown until the owner or the site selector has said. */
  readonly siteIds = this.sites.asReadonly();

  constructor(private readonly options: PeopleSearchOptions<Row>) {
    this.list = new PagedList<Row, PeopleQuery>({
      fetchPage: ({ query, page }) => options.fetchPage({ ...query, pageCount: page }),
      idOf: options.idOf ?? ((row) => (row as UserRow).userId),
      pageSize: usersPerPage,
    });
  }

  /** The user's own search. */
  search(keyword: string): void {
    this.restart(keyword);
    const { activityDescription: desConstant } = this.options;
    if (!desConstant) return;
    this.activity.trackActivity({
      type: ActivityNames.messaging,
      name: ActivityNames.searchUser,
      des: { data: { displayName: this.shared.userData()?.displayName, keyword }, desConstant },
    });
  }

  /** From the first page again, as after a change of what `fetchPage` asks for. */
  restart(searchText = ''): void {
    this.text.set(searchText);
    if (this.options.needsText && !searchText.trim()) return this.list.clear();
    void this.list.load(this.query());
  }

  /** Takes up an earlier search with the rows that it had found. */
  startWith(searchText: string, rows: readonly Row[]): void {
    this.text.set(searchText);
    this.list.startWith(this.query(), { rows, isLast: rows.length < usersPerPage });
  }

  /** The sites of the next search. Without any the site selector's usual ones hold. */
  presetSites(siteIds: readonly number[] | undefined): void {
    this.sites.set(siteIds);
  }

  filterSites(siteIds: readonly number[]): void {
    this.sites.set(siteIds);
    this.restart(this.searchText());
  }

  private query(): PeopleQuery {
    const siteIds = this.siteIds()?.join(',') || AppConstants.defaultSiteId;
    return { searchKeyword: this.text(), siteIds };
  }
}

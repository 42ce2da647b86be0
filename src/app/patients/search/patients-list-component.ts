/*
 * Shows search results page by page and passes on the patient that is tapped. The inputs are
 * turned into a query, and the query decides whether rows come from the cache that the search
 * client keeps or from the server. Each fetched page goes to the list and, through the client, to
 * the cache, so a list opened later can carry on where this one stopped. A tap ends in an event
 * for an embedding chooser or in the details page, and is tracked either way.
 */
import {
  Component,
  DestroyRef,
  OnChanges,
  SimpleChanges,
  inject,
  input,
  output,
} from '@angular/core';
import { ActivityService } from '../../core/activity/activity-service';
import { ActivityNames } from '../../core/constants/activity-names';
import { AppConstants } from '../../core/constants/app-constants';
import { RoutePaths } from '../../core/constants/route-paths';
import { SharedService } from '../../core/state/shared-service';
import { NavController } from '../../core/ui/nav-controller';
import { TranslatePipe } from '../../core/ui/translate-pipe';
import { ListStateComponent } from '../../shared-ui/paged-list/list-state-component';
import { PagedList } from '../../shared-ui/paged-list/paged-list';
import { PatientHandOver } from '../hand-over/patient-hand-over';
import { PatientPaths } from '../hand-over/patient-paths';
import { PatientRowComponent } from './patient-row-component';
import { PatientSearchClient, isSameQuery } from './patient-search-client';
import type {
  PatientRecord,
  PatientSearchContext,
  PatientSearchQuery,
} from './patient-search.records';

/** The patients that a search has found. Its host gives it something to scroll in. */
@Component({
  selector: 'app-patients-list',
  imports: [ListStateComponent, PatientRowComponent, TranslatePipe],
  templateUrl: './patients-list-component.html',
  styleUrl: './patients-list-component.scss',
})
export class PatientsListComponent implements OnChanges {
  readonly manageSearchData = input<PatientSearchContext>({});
  /** A translation key or a finished text; it may carry markup. */
  readonly listTitle = input('');
  /** Only for a chooser, which says so by its `page`. */
  readonly selectPatient = output<{ patient: PatientRecord }>();

  private readonly client = inject(PatientSearchClient);
  private readonly handOver = inject(PatientHandOver);
  private readonly shared = inject(SharedService);
  private readonly activities = inject(ActivityService);
  private readonly navigation = inject(NavController);

  /**
   * `search` also stores each page in the shared cache as a side effect, which is why the list has
   * to be cleared when the component goes.
   */
  protected readonly list = new PagedList<PatientRecord, PatientSearchQuery>({
    fetchPage: ({ query, offset }) => this.client.search(query, { offset }),
    idOf: ({ userid }) => userid,
    pageSize: AppConstants.defaultLimit,
  });

  constructor() {
    // A late reply would take the cache from a newer search.
    inject(DestroyRef).onDestroy(() => this.list.clear());
  }

  /**
   * While the list is idle, `listPatients` may use cached rows. After that a new title alone
   * changes nothing, and a new context with the same query refreshes, because `listPatients` would
   * only show the cached rows again.
   */
  ngOnChanges(changes: SimpleChanges): void {
    const isFirst = this.list.status() === 'idle';
    if (!isFirst && !changes['manageSearchData']) return;
    if (!isFirst && isSameQuery(this.query(), this.list.query())) void this.list.refresh();
    else this.listPatients();
  }

  /** Shows the rows that the search has left, or fetches the first page. */
  listPatients(): void {
    const query = this.query();
    const cache = this.client.cached(query);
    // An empty cache is no reason to skip the request by itself: `forgetRows` leaves no rows but
    // `isLast` false, and that leads to a load. A search that found nothing has `isLast` true and
    // is not repeated for the list's own query.
    if (cache?.rows.length) {
      // Rounded up for a last page that isn't full: with 10 to a page, 32 rows count as 4 pages
      // and 30 as 3.
      const pageCount = Math.ceil(cache.rows.length / AppConstants.defaultLimit);
      this.list.startWith(query, cache, pageCount);
    } else if (cache?.isLast === false || !isSameQuery(query, this.list.query())) {
      void this.list.load(query);
    }
  }

  protected goToPatientDetailsPage(row: PatientRecord): void {
    // The server sends the id as a number or as text. Receivers get a copy with text, and the row
    // in the list stays as it was.
    const patient = { ...row, tenantid: String(row.tenantid) };
    // `page` goes before `settings`. With neither, the tap is only tracked.
    const { page, settings } = this.manageSearchData();
    if (page) {
      this.selectPatient.emit({ patient });
    } else if (settings) {
      const state = this.handOver.stamped({ patient, displayData: settings });
      void this.navigation.navigateForward(PatientPaths.details, { state });
    }
    const displayName = this.shared.userData()?.displayName;
    this.activities.trackActivity({
      type: page ? ActivityNames.forms : ActivityNames.userCenter,
      name: ActivityNames.selectPatient,
      des: {
        data: { displayName, patientName: row.displayname, id: row.userid },
        desConstant: ActivityNames.selectPatientDes,
      },
    });
  }

  /**
   * A chooser passes no `settings` in its context and so gets the associated search, as does any
   * `userPage` other than add or invite.
   */
  private query(): PatientSearchQuery {
    const { searchKey, settings } = this.manageSearchData();
    const isUserCenter =
      settings?.userPage === RoutePaths.add || settings?.userPage === RoutePaths.invite;
    return this.client.queryFor(
      searchKey,
      isUserCenter ? AppConstants.operationSearch : AppConstants.associatedPatientSearch,
    );
  }
}

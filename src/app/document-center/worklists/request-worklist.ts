import type { HttpContext } from '@angular/common/http';
import { Injectable, inject } from '@angular/core';
import { takeUntilDestroyed } from '@angular/core/rxjs-interop';
import { ActivatedRoute } from '@angular/router';
import {
  EMPTY,
  Observable,
  catchError,
  filter,
  firstValueFrom,
  groupBy,
  map,
  mergeMap,
  switchMap,
} from 'rxjs';
import { AppConstants } from '../../core/constants/app-constants';
import { signatureStatus } from '../../core/constants/signature-status';
import { StartConstants } from '../../core/constants/start-constants';
import { storageKeys } from '../../core/constants/storage-keys';
import type { DocumentsRequest } from '../../core/graphql/graphql-requests';
import { GraphqlService } from '../../core/graphql/graphql-service';
import { getFilterDateRange } from '../../core/helpers/filter-date-range';
import { readRows } from '../../core/http/read-rows';
import { untold } from '../../core/interceptors/app-http-interceptor';
import { PermissionService } from '../../core/permissions/permission-service';
import { injectNewsOf } from '../../core/session/news-of';
import type { DocumentPollingEvent } from '../../core/socket/socket-protocol';
import { SharedService } from '../../core/state/shared-service';
import { TenantSettings } from '../../core/state/tenant-settings';
import { type Page, type PageRequest, PagedList } from '../../shared-ui/paged-list/paged-list';
import { FilterNotice } from '../../shared-ui/search-bar/filter-notice';
import { ListFilter, type ListQuery } from '../../shared-ui/search-bar/list-filter';
import { hasMoreOnOtherDays } from '../../shared-ui/search-bar/other-days';
import type { SignatureRequest } from '../records';
import { type WorklistRow, worklistKindOf, worklistRow } from './worklist-kinds';

const { all, custom } = AppConstants.filterSelectedOptions;

/** The rows of one worklist, which follow what is sent and signed while it is open. */
@Injectable()
export class RequestWorklist {
  private readonly graphql = inject(GraphqlService);
  private readonly permissions = inject(PermissionService);
  private readonly settings = inject(TenantSettings);
  private readonly shared = inject(SharedService);

  /** The route's guard has refused any other type, and each type gets a page of its own. */
  readonly kind = worklistKindOf(inject(ActivatedRoute).snapshot.params['type'])!;
  readonly filter = new ListFilter({
    searchText: this.kind.searchKey,
    selectedDateOptions: storageKeys.dateRangeSelectedDateOptionsMyDocuments,
    dateRange: storageKeys.dateRangeFilterMyDocuments,
  });
  private isPageLoaded = false;

  readonly paged = new PagedList<WorklistRow, ListQuery>({
    fetchPage: (request) => this.fetchPage(request),
    idOf: ({ id }) => id,
    pageSize: AppConstants.defaultLimit,
    keepsPlace: true,
  });
  readonly hasMoreOnOtherDays = hasMoreOnOtherDays(this.paged, (request) =>
    this.filter.limitsDays()
      ? this.fetchPage({
          ...request,
          query: { ...this.filter.query(), selectedDateOptions: all },
        }).pipe(map(({ rows }) => rows))
      : undefined,
  );
  private readonly notice = new FilterNotice(
    this.filter,
    this.hasMoreOnOtherDays,
    this.kind.documentStatus === signatureStatus.signaturePendingStatus,
  );

  constructor() {
    this.shared.documentPollingEvent
      .pipe(
        map(([event]) => (event ?? {}) as DocumentPollingEvent),
        filter(({ notifyOnSubmit }) => !!notifyOnSubmit),
        groupBy(({ documentId }) => String(documentId)),
        // A late answer to older news would bring back what has been signed since.
        mergeMap((ofDocument) => ofDocument.pipe(switchMap((event) => this.fetchAnnounced(event)))),
        takeUntilDestroyed(),
      )
      .subscribe(({ id, row }) => (row ? this.paged.moveToTop(row) : this.paged.remove(id)));
    injectNewsOf(StartConstants.deepLinkingStates.documentCenter).subscribe(
      () => void (this.isPageLoaded && this.paged.refreshQuietly()),
    );
  }

  /** At each visit of the page. */
  enter(): Promise<boolean> {
    this.notice.enter();
    return this.getDocuments({ keepsRows: true });
  }

  /** From the first page on; resolves with whether it came. */
  getDocuments({ keepsRows = false } = {}): Promise<boolean> {
    this.isPageLoaded = true;
    const query = this.filter.query();
    if (keepsRows) return this.paged.refresh(query);
    this.notice.end();
    return this.paged.load(query);
  }

  /** After a refusal: somebody else may have signed, canceled or archived the document. */
  async renew(id: number): Promise<void> {
    const rows = await firstValueFrom(this.fetchOne(id), { defaultValue: undefined });
    if (rows?.[0]) this.paged.replace(rows[0]);
    else if (rows) this.paged.remove(id);
  }

  private fetchPage({
    query,
    offset,
    limit = AppConstants.defaultLimit,
    context,
  }: PageRequest<ListQuery>): Observable<Page<WorklistRow>> {
    const request = {
      signatureRequestFilterInput: {
        signatureStatus: this.kind.documentStatus,
        searchText: query.searchText,
      },
      paginationInput: {
        fetchCount: true,
        limit,
        offset,
        orderData: '',
        orderby: AppConstants.sortOrderAsc,
      },
      ...getFilterDateRange(query.selectedDateOptions, query.dateRange),
    };
    return this.fetch(query, request, context).pipe(
      map(({ rows, received }) => ({ rows, isLast: received < limit })),
    );
  }

  /** The server answers with nothing when the document does not belong in this list any more. */
  private fetchAnnounced({
    documentId,
  }: DocumentPollingEvent): Observable<{ id: string; row?: WorklistRow }> {
    const { searchText, selectedDateOptions } = this.filter.query();
    // Of one document by itself the server doesn't say whether it is searched for, or was hidden.
    const isNarrowed = searchText || selectedDateOptions === custom || this.hasMoreOnOtherDays();
    if (!documentId || isNarrowed) {
      void this.paged.refreshQuietly();
      return EMPTY;
    }
    const isListed = () => !!this.paged.find(String(documentId));
    const wasListed = isListed();
    return this.fetchOne(Number(documentId)).pipe(
      // The user may have canceled or archived it meanwhile.
      filter(() => !wasListed || isListed()),
      map(([row]) => ({ id: String(documentId), row })),
    );
  }

  private fetchOne(documentId: number): Observable<WorklistRow[]> {
    const query = this.paged.query();
    if (!query) return EMPTY;
    const signatureStatus = this.kind.documentStatus;
    return this.fetch(query, { notifyOnSubmit: true, documentId, signatureStatus }, untold).pipe(
      map(({ rows }) => rows),
      filter(() => this.paged.query() === query),
      // Nobody asked for this row, and the next load brings it.
      catchError(() => EMPTY),
    );
  }

  /** With how many rows have come: one that can't be read must not pass for the list's end. */
  private fetch(
    query: ListQuery,
    request: DocumentsRequest,
    context?: HttpContext,
  ): Observable<{ rows: WorklistRow[]; received: number }> {
    const { userId, tenantId, crossTenantId } = this.shared.userData() ?? {};
    const viewer = {
      userId,
      isPatient: this.settings.loggedUserIsPatient(),
      has: (privilege: string) => this.permissions.userHasPermission(privilege),
    };
    const siteId = query.siteIds.join() || AppConstants.defaultSiteId;
    return this.graphql
      .getDocuments<SignatureRequest>({ ...request, siteId, tenantId, crossTenantId }, context)
      .pipe(
        map(({ data }) => data.mySignatureRequest?.signatureRequest ?? []),
        map((requests) => ({
          rows: readRows(requests, (one) => worklistRow(one, this.kind, viewer)),
          received: requests.length,
        })),
      );
  }
}

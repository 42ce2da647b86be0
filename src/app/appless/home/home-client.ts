/*
 * Builds the item rows of the home page by joining a form request with a document request.
 * `getWorklistItems` serves the pending and the completed list and fails as soon as one half does;
 * `getDownloadItemData` puts up with the loss of one half. Both bring the two kinds of entry into
 * one row type and sort them together before they return them.
 */
import type { HttpContext } from '@angular/common/http';
import { Service, inject } from '@angular/core';
import { Observable, catchError, forkJoin, map, of, timeout } from 'rxjs';
import { ApiEndpoints } from '../../core/constants/api-endpoints';
import { AppConstants } from '../../core/constants/app-constants';
import { signatureStatus } from '../../core/constants/signature-status';
import { GraphqlService } from '../../core/graphql/graphql-service';
import { getFilterDateRange } from '../../core/helpers/filter-date-range';
import { HttpService } from '../../core/http/http-service';
import type { DateRange } from '../../core/state/date-filter';
import { SharedService } from '../../core/state/shared-service';
import { FormService } from '../../form-center';
import { ApplessNavigationService } from '../appless-navigation-service';
import {
  mapDocumentData,
  mapFormData,
  ofLast30Days,
  sortByDateDesc,
  type ApplessHomeItem,
  type DocumentEntry,
  type FormEntry,
} from './home-items';

export interface HomeFilter {
  selectedDateOptions: number;
  dateRange: DateRange;
}

/**
 * Covers the two worklist requests together; the downloads do not use it.
 */
const timeoutMs = 30_000;

/**
 * What differs between the two lists. The item types decide how a row is opened later, and
 * `status` both asks for documents and sifts the answer.
 */
const worklists = {
  pending: {
    formItem: 'form',
    documentItem: 'document',
    status: signatureStatus.signaturePendingStatus,
  },
  completed: {
    formItem: 'completedForm',
    documentItem: 'completedDocument',
    status: signatureStatus.signatureSignedStatus,
  },
} as const;

/** The rows of the home page's three item cards, newest first. */
@Service()
export class HomeClient {
  private readonly forms = inject(FormService);
  private readonly graphql = inject(GraphqlService);
  private readonly http = inject(HttpService);
  private readonly navigation = inject(ApplessNavigationService);
  private readonly shared = inject(SharedService);

  getWorklistItems(
    list: keyof typeof worklists,
    filter: HomeFilter,
    context?: HttpContext,
  ): Observable<ApplessHomeItem[]> {
    const { formItem, documentItem, status } = worklists[list];
    const completed = list === 'completed';
    const formStatus = completed
      ? AppConstants.formCompletedStatus
      : AppConstants.formPendingStatus;
    const user = this.shared.userData();
    // `forkJoin` gives one result once both requests have completed, and an error in either ends
    // the whole.
    return forkJoin([
      this.navigation.fetchWorklist(
        this.navigation.getFormRequestPayload({ ...filter, completed }),
        context,
      ),
      this.graphql.getDocuments<DocumentEntry>(
        {
          siteId: '0',
          tenantId: user?.tenantId,
          crossTenantId: user?.crossTenantId,
          signatureRequestFilterInput: { signatureStatus: status, searchText: '' },
          ...getFilterDateRange(filter.selectedDateOptions, filter.dateRange),
          paginationInput: { fetchCount: true, orderData: '', orderby: AppConstants.sortOrderAsc },
        },
        context,
      ),
    ]).pipe(
      timeout(timeoutMs),
      map(([forms, { data }]) => {
        // The documents are compared with the status once more, although the query already names
        // it, so an entry with a different one gets no row.
        const items = sortByDateDesc([
          ...this.forms
            .generalizeResponse(forms, AppConstants.formTypes[list], formStatus)
            .map((entry, position) => mapFormData(entry, formItem, position)),
          ...(data.mySignatureRequest?.signatureRequest ?? [])
            .filter((entry) => entry.signatureStatus === status)
            .map((entry) => mapDocumentData(entry, documentItem)),
        ]);
        // Pending items are not cut, since old ones still have to be done.
        return completed ? ofLast30Days(items) : items;
      }),
    );
  }

  /** One half shows without the other; a failure that leaves nothing to show is passed on. */
  getDownloadItemData({
    selectedDateOptions,
    dateRange,
  }: HomeFilter): Observable<ApplessHomeItem[]> {
    const isCustom = selectedDateOptions === AppConstants.filterSelectedOptions.custom;
    // For a choice other than custom this is `false`, and spreading `false` adds no fields: the
    // payload then holds only paging and order, and no dates.
    const days = isCustom && getFilterDateRange(selectedDateOptions, dateRange, true);
    // A failure becomes undefined, while a reply without content becomes `[]`. The check on
    // `items.length` below relies on this difference, and catching here keeps `forkJoin` from
    // dropping the other half.
    const fetch = <Entry>(endpoint: string, rowsPerPage: number, sortBy: string) =>
      this.http
        .doPost<{ content?: Entry[] } | null>({
          endpoint,
          loader: false,
          payload: { rowsPerPage, currentPage: 0, sortDirection: 'DESC', sortBy, ...days },
        })
        .pipe(
          map((reply) => reply?.content ?? []),
          catchError(() => of(undefined)),
        );
    // One page of each is all that is asked for: at most 100 forms and 300 documents, the latest
    // first.
    return forkJoin([
      fetch<FormEntry>(ApiEndpoints.getDownloadForms, 100, 'submitted_date'),
      fetch<DocumentEntry>(ApiEndpoints.getDownloadDocuments, 300, 'send_date'),
    ]).pipe(
      map(([forms, documents]) => {
        const items = sortByDateDesc([
          ...(forms ?? []).map((entry, position) => mapFormData(entry, 'downloadForm', position)),
          ...(documents ?? []).map((entry) => mapDocumentData(entry, 'downloadDocument')),
        ]);
        // If the forms fail and two documents arrive, two rows show. If the forms fail and the
        // documents are `[]`, this throws, because an empty card would claim that there is
        // nothing. Two empty replies give an empty list without an error.
        if (!items.length && !(forms && documents)) throw new Error('The downloads did not load.');
        return items;
      }),
    );
  }
}

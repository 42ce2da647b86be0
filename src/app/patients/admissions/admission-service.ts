/*
 * Asks the core service for admissions, as a plain list, as a searched page or as a single record.
 * Both list requests take their patient, search pattern and order from newestFirst, but they treat
 * failure differently. getAdmissionList turns an error into a reply without page, which its caller
 * has to check, while the other two requests catch nothing and leave errors to the subscriber.
 */
import { Service, inject } from '@angular/core';
import { Observable, catchError, of } from 'rxjs';
import { ApiEndpoints } from '../../core/constants/api-endpoints';
import { AppConstants } from '../../core/constants/app-constants';
import { ChatWithType } from '../../core/constants/chat-enumerations';
import { isBlank } from '../../core/helpers/blank';
import { FilterDateRange } from '../../core/helpers/filter-date-range';
import type { Id } from '../../core/helpers/ids';
import { pathSegment } from '../../core/helpers/path-segment';
import { toShow } from '../../core/http/awaited';
import { HttpService } from '../../core/http/http-service';
import { AdmissionRecord } from '../../core/people/admission-choice';

export interface AdmissionListQuery {
  patientId: Id;
  currentPage?: number;
  searchKey?: string | null;
  /** Who asks, which decides the fields of the rows. */
  from?: string;
  /** A list, or ids joined by commas. None, or 0, means all sites. */
  siteIds?: readonly Id[] | Id | null;
  /** Without it `siteIds` count for nothing. */
  showSiteSelection?: boolean;
}

export interface AdmissionSearch extends FilterDateRange {
  patientId: Id;
  currentPage: number;
  searchText: string;
}

export interface AdmissionSearchReply {
  content: AdmissionRecord[];
  page?: { totalElements: number };
}

export const patientStartNewChat = 'PatientStartNewChat';

/**
 * Keyed by the `from` of a query. A caller that is not listed, or that gives none, sends undefined
 * as its requested fields.
 */
const requestedFields = new Map<string | undefined, string>([
  [patientStartNewChat, 'admissionId,admissionName,siteId,siteName,startDate,lineOfService,status'],
  [
    ChatWithType.PATIENT_GROUP,
    'admissionId,admissionName,allowMultiChatThread,isDiscussionGroupPublic,chatRoomId,chatRoomCreatedBy,topic,participant,siteId,siteName',
  ],
]);

/** The client of the core service's admissions. */
@Service()
export class AdmissionService {
  private readonly http = inject(HttpService);

  /** Never fails: a reply without `page` tells that the request did. */
  getAdmissionList(query: AdmissionListQuery): Observable<AdmissionSearchReply> {
    // A missing page number means the first page, 0. Spreading a false or undefined
    // showSiteSelection adds no key, so siteIds is then absent from the payload rather than an
    // empty list.
    return this.http
      .doPost<AdmissionSearchReply>({
        endpoint: ApiEndpoints.getAdmissionNamesList,
        extraParams: { requestedFields: requestedFields.get(query.from) },
        payload: {
          ...newestFirst(query.patientId, query.searchKey),
          currentPage: query.currentPage ?? 0,
          rowsPerPage: AppConstants.offset,
          ...(query.showSiteSelection && { siteIds: siteFilter(query.siteIds) }),
        },
      })
      .pipe(catchError(() => of({ content: [] })));
  }

  searchAdmissions(search: AdmissionSearch): Observable<AdmissionSearchReply> {
    const { patientId, searchText, currentPage, startDate, endDate } = search;
    // Pages count from 0. The first one asks for the loader and passes the toShow context; later
    // pages do neither.
    return this.http.doPost<AdmissionSearchReply>({
      endpoint: ApiEndpoints.getAdmissionSearchList,
      payload: {
        ...newestFirst(patientId, searchText),
        currentPage,
        rowsPerPage: 25,
        startDate,
        endDate,
      },
      loader: currentPage === 0,
      ...(currentPage === 0 && { context: toShow }),
    });
  }

  getAdmission(admissionId: Id): Observable<AdmissionRecord> {
    return this.http.doGet({
      endpoint: ApiEndpoints.getAdmissionDetails + pathSegment(admissionId),
    });
  }
}

function newestFirst(patientId: Id, searchText?: string | null) {
  // A blank text gives an empty key. Any other is wrapped as it stands, so "ab" is sent as "%ab%".
  return {
    patientIds: [patientId],
    searchKey: isBlank(searchText) ? '' : `%${searchText}%`,
    sortBy: 'startDate',
    sortDirection: 'DESC',
  };
}

function siteFilter(siteIds: AdmissionListQuery['siteIds']): string[] {
  // String joins a list with commas, so a list and a ready-made string take the same path: [3, 7]
  // becomes "3,7" and then ["3", "7"]. The check for blank text is needed because splitting an
  // empty text would give a list with one empty id instead of an empty list.
  const text = String(siteIds ?? '');
  return isBlank(text) || text === '0' ? [] : text.split(',');
}

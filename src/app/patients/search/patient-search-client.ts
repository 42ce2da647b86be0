import { Service, inject } from '@angular/core';
import { Observable, firstValueFrom, map, tap } from 'rxjs';
import { ApiEndpoints } from '../../core/constants/api-endpoints';
import { AppConstants } from '../../core/constants/app-constants';
import { ConfigKeys } from '../../core/constants/config-keys';
import { isSameId } from '../../core/helpers/ids';
import { HttpService } from '../../core/http/http-service';
import { TenantSettings } from '../../core/state/tenant-settings';
import { PatientHandOver } from '../hand-over/patient-hand-over';
import type {
  PatientDataList,
  PatientRecord,
  PatientSearchQuery,
  PatientSearchRequest,
  WireNumber,
} from './patient-search.records';

const { defaultLimit, defaultOffset, defaultSiteId } = AppConstants;

function setPatientSearchReqBody(
  searchText: string,
  offset: number,
  limit: number,
  operation: string,
  siteIds: string,
): PatientSearchRequest {
  return { searchText: searchText.trim(), offset, limit, operation, siteIds };
}

export function isSameQuery(one: PatientSearchQuery, other?: PatientSearchQuery): boolean {
  return (
    one.searchText === other?.searchText &&
    one.operation === other.operation &&
    one.siteIds === other.siteIds
  );
}

/** Searches patients, and leaves the rows in `patientDataList` for the list that shows them. */
@Service()
export class PatientSearchClient {
  private readonly http = inject(HttpService);
  private readonly tenant = inject(TenantSettings);
  private readonly handOver = inject(PatientHandOver);

  /** A search at the sites of `patientSearchSiteIds`. Without a text it is the last one's. */
  queryFor(searchText: string | undefined, operation: string): PatientSearchQuery {
    const isMultiSite = this.tenant.isEnableConfig(ConfigKeys.enableMultiSite);
    return {
      searchText: searchText ?? this.handOver.patientDataList()?.query.searchText ?? '',
      operation,
      siteIds: (isMultiSite && this.handOver.patientSearchSiteIds()) || defaultSiteId,
    };
  }

  cached(query: PatientSearchQuery): PatientDataList | undefined {
    const cache = this.handOver.patientDataList();
    return isSameQuery(query, cache?.query) ? cache : undefined;
  }

  /** After a patient has changed: the last search stays, and its list fetches it anew. */
  forgetRows(): void {
    this.handOver.patientDataList.update((cache) => cache && { ...cache, rows: [], isLast: false });
  }

  /** One page of rows. */
  search(
    query: PatientSearchQuery,
    { offset = defaultOffset, loader = false }: { offset?: number; loader?: boolean } = {},
  ): Observable<PatientRecord[]> {
    return this.fetch(query, offset, loader).pipe(tap((rows) => this.keep(query, offset, rows)));
  }

  /**
   * A patient's row as it is now: rows can't be asked for by id.
   * @param name the patient's present one
   */
  async findRow(userid: WireNumber, name: string): Promise<PatientRecord | undefined> {
    const { operationSearch: operation } = AppConstants;
    const query = { searchText: name, operation, siteIds: defaultSiteId };
    for (let offset = defaultOffset; ; offset += defaultLimit) {
      const rows = await firstValueFrom(this.fetch(query, offset, true));
      const row = rows.find((one) => isSameId(one.userid, userid));
      if (row || rows.length < defaultLimit) return row;
    }
  }

  private fetch(
    { searchText, operation, siteIds }: PatientSearchQuery,
    offset: number,
    loader: boolean,
  ): Observable<PatientRecord[]> {
    return this.http
      .doPost<{ data?: PatientRecord[] | null }>({
        endpoint: ApiEndpoints.checkPatientForCaregiverDocument,
        // The server reads JSON text under the content type of a form.
        payload: JSON.stringify(
          setPatientSearchReqBody(searchText, offset, defaultLimit, operation, siteIds),
        ),
        contentType: 'form',
        loader,
      })
      .pipe(map(({ data }) => data ?? []));
  }

  private keep(query: PatientSearchQuery, offset: number, page: PatientRecord[]): void {
    const before = offset === defaultOffset ? [] : this.cached(query)?.rows;
    // Another search has taken the cache since the earlier pages came.
    if (before?.length !== offset) return;
    const isLast = page.length < defaultLimit;
    this.handOver.patientDataList.set({ query, rows: [...before, ...page], isLast });
  }
}

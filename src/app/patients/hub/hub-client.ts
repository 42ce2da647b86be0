/*
 * Asks the GraphQL service for the activity hub's patients, a single patient or their documents,
 * and unwraps the replies to plain rows. The session token is read anew for each call. A missing
 * list in a reply becomes an empty one, or undefined for the single patient, while errors aren't
 * caught here and reach the subscriber.
 */
import { Service, inject } from '@angular/core';
import { Observable, map, take } from 'rxjs';
import { PeopleGraphqlService } from '../../core/graphql/people-graphql-service';
import { comesOnScroll, toShow } from '../../core/http/awaited';
import { SharedService } from '../../core/state/shared-service';
import { PatientActivityDetails } from '../shared/patient-record';

export interface PatientHubRow {
  id: number;
  patientFirstName?: string | null;
  patientLastName?: string | null;
  patientMRN?: string | null;
  patientEmail?: string | null;
  patientPatStat?: string | null;
  patientGender?: string | null;
  patientDob?: string | null;
}

export interface PatientDocumentRow {
  id: number;
  description?: string | null;
  fileName?: string | null;
  docCategory?: string | null;
  docSource?: string | null;
  /** An instant. */
  modifiedAt?: string | null;
  docFileUrl: string;
}

export const rowsPerWindow = 10;

/**
 * The same search text is sent as a `contains` filter for each of these.
 */
const searchedColumns: (keyof PatientHubRow)[] = [
  'patientFirstName',
  'patientLastName',
  'patientMRN',
  'patientEmail',
  'patientPatStat',
];

/** The queries of the patient activity hub, each under the busy overlay. */
@Service()
export class HubClient {
  private readonly graphql = inject(PeopleGraphqlService);
  private readonly shared = inject(SharedService);

  /**
   * Pages count from 0 and their windows adjoin: page 0 asks for rows 0 to 10, page 2 for 20 to
   * 30. `take(1)` completes the result after the first value, so later changes to the watched
   * query don't emit again.
   */
  searchPatients(searchText: string, page: number): Observable<PatientHubRow[]> {
    return this.graphql
      .patientExternalInfo<PatientHubRow>(
        {
          sessionId: this.token(),
          crossTenantId: this.shared.userData()?.crossTenantId,
          startRow: page * rowsPerWindow,
          endRow: (page + 1) * rowsPerWindow,
          sorting: [],
          rowGroups: [],
          filter: searchedColumns.map((column) => ({
            column,
            type: 'contains',
            filter: searchText,
          })),
          groupKeys: [],
          widgetField: ['patientPatStat'],
        },
        page > 0 ? comesOnScroll : toShow,
      )
      .valueChanges.pipe(
        take(1),
        map(({ data }) => data.patientExternalInfo?.data ?? []),
      );
  }

  /**
   * The reply is a list though one id is asked for; its first entry is taken, or undefined if the
   * list is empty or missing.
   */
  getPatient(patientId: number): Observable<PatientActivityDetails | undefined> {
    return this.graphql
      .patientDetails<PatientActivityDetails>(
        {
          sessionToken: this.token(),
          patientUsersId: patientId,
        },
        toShow,
      )
      .pipe(map(({ data }) => data.getSessionTenant.patientUsers?.at(0)));
  }

  /** The newest that match, one window of them. */
  searchDocuments(patientId: number, searchText: string): Observable<PatientDocumentRow[]> {
    // `startRow` stays 0, so further matches are reached by a narrower search text, not by paging.
    return this.graphql
      .patientDocuments<PatientDocumentRow>(
        {
          sessionToken: this.token(),
          patientId,
          searchText,
          startRow: 0,
          endRow: rowsPerWindow,
        },
        toShow,
      )
      .pipe(map(({ data }) => data.getSessionTenant.patientDocuments?.data ?? []));
  }

  private token(): string {
    return this.shared.userData()?.authenticationToken ?? '';
  }
}

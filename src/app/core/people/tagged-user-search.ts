import { Service, inject } from '@angular/core';
import { Observable, map } from 'rxjs';
import { ApiEndpoints } from '../constants/api-endpoints';
import { isBlank } from '../helpers/blank';
import { comesOnScroll } from '../http/awaited';
import { QueryParams } from '../http/http-request-options';
import { HttpService } from '../http/http-service';
import { SharedService } from '../state/shared-service';
import { accessSecurityFields } from './access-security';
import { UserRow } from './user-row';

/** A patient, or somebody who acts for one, as the choosers of a form's or document's patient list them. */
export interface AssociatedPatientRow extends UserRow {
  patientId?: number | string;
  siteId: number | string;
  sitename: string;
  formattedDisplayName?: string;
  admissionId?: string;
}

/** Finds the recipients and patients of forms, documents and tagged messages. Pages count from 0. */
@Service()
export class TaggedUserSearch {
  private readonly http = inject(HttpService);
  private readonly shared = inject(SharedService);

  getUsersByTenantRoleWithTagId(query: QueryParams): Observable<UserRow[]> {
    return this.find(ApiEndpoints.getUsersByTenantRole, query);
  }

  getAssociatedPatientsByTagId({
    tagId,
    ...query
  }: QueryParams): Observable<AssociatedPatientRow[]> {
    // A form without a tag has the word "null" for it, which the server would search for.
    return this.find(
      ApiEndpoints.getAssociatedPatients,
      isBlank(tagId) ? query : { ...query, tagId },
    );
  }

  private find<Row>(endpoint: string, query: QueryParams): Observable<Row[]> {
    const extraParams = { ...query, ...accessSecurityFields(this.shared.userData()) };
    const context = query['pageCount'] ? comesOnScroll : undefined;
    return this.http
      .doGet<Row[] | null>({ endpoint, extraParams, context })
      .pipe(map((rows) => rows ?? []));
  }
}

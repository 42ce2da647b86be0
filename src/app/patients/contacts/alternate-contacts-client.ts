/*
 * Reads and saves alternate contacts through the app's HTTP service. Contacts are read for one
 * patient within the tenant of the shared user data, while the different kinds of change share one
 * endpoint. Errors are not caught here, so the caller has to deal with a failed request.
 */
import type { HttpContext } from '@angular/common/http';
import { Service, inject } from '@angular/core';
import { Observable, map } from 'rxjs';
import { ApiEndpoints } from '../../core/constants/api-endpoints';
import { HttpService } from '../../core/http/http-service';
import { SharedService } from '../../core/state/shared-service';
import type { WireNumber } from '../search/patient-search.records';
import type { AlternateContact, AlternateContactSaveReply } from './alternate-contact.records';

@Service()
export class AlternateContactsClient {
  private readonly http = inject(HttpService);
  private readonly shared = inject(SharedService);

  getAlternateContacts(
    patientId: WireNumber,
    context?: HttpContext,
  ): Observable<AlternateContact[]> {
    // The tenant is read at the moment of the call and is undefined while there is no user data.
    // Null or absent data becomes an empty list, so callers can map the rows without a check.
    return this.http
      .doGet<{ data?: AlternateContact[] | null }>({
        endpoint: ApiEndpoints.getAlternateContacts,
        extraParams: { tenantId: this.shared.userData()?.tenantId, patientId },
        context,
      })
      .pipe(map(({ data }) => data ?? []));
  }

  /** Adds, edits or links a contact, or changes its status: the request's `action` says which. */
  saveAlternateContact(
    request: object,
    context?: HttpContext,
  ): Observable<AlternateContactSaveReply> {
    const endpoint = ApiEndpoints.createAlternateContact;
    return this.http.doPost({ endpoint, payload: request, context });
  }
}

import { HttpContext } from '@angular/common/http';
import { Service, inject } from '@angular/core';
import { Observable, map } from 'rxjs';
import { GraphqlService } from '../../core/graphql/graphql-service';
import type { Id } from '../../core/helpers/ids';
import { CALLER_SHOWS_FAILURE } from '../../core/interceptors/app-http-interceptor';
import type { SignatureRequest } from '../../document-center';

/** For calls of whose failure the user hears from their caller, if at all. */
export const untold = new HttpContext().set(CALLER_SHOWS_FAILURE, true);

/** A request as it stands at the server: others may have changed it, or an answer may have got lost. */
@Service()
export class StoredRequest {
  private readonly graphql = inject(GraphqlService);

  fetch(id: Id, senderTenant: Id = 0): Observable<SignatureRequest | undefined> {
    return this.graphql
      .getDocumentDetails<SignatureRequest>(id, senderTenant, untold)
      .pipe(map(({ data }) => data.signatureRequest?.[0]));
  }
}

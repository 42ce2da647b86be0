import { Service, inject } from '@angular/core';
import { Observable, map } from 'rxjs';
import { GraphqlService } from '../../core/graphql/graphql-service';
import type { Id } from '../../core/helpers/ids';
import { untold } from '../../core/interceptors/app-http-interceptor';
import type { SignatureRequest } from '../../document-center';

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

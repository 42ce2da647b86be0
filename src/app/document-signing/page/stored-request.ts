import { Service, inject } from '@angular/core';
import { Observable, map } from 'rxjs';
import { GraphqlService } from '../../core/graphql/graphql-service';
import type { Id } from '../../core/helpers/ids';
import { untold } from '../../core/interceptors/app-http-interceptor';
import type { SignatureRequest } from '../../document-center';

/**
 * The request in an answer, if it can be opened: without its type, which may have been deleted, nobody
 * knows who signs it.
 */
export function requestIn({
  signatureRequest,
}: {
  signatureRequest?: SignatureRequest[] | null;
}): SignatureRequest | undefined {
  const [request] = signatureRequest ?? [];
  if (!request?.type) return undefined;
  const text = request.displayText?.text ?? '';
  return { ...request, displayText: { ...request.displayText, text } };
}

/** A request as it stands at the server: others may have changed it, or an answer may have got lost. */
@Service()
export class StoredRequest {
  private readonly graphql = inject(GraphqlService);

  fetch(id: Id, senderTenant: Id = 0): Observable<SignatureRequest | undefined> {
    return this.graphql
      .getDocumentDetails<SignatureRequest>(id, senderTenant, untold)
      .pipe(map(({ data }) => requestIn(data)));
  }
}

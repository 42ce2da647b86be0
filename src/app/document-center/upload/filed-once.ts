import { Injectable, inject } from '@angular/core';
import { Observable, catchError, map, of, switchMap, tap, throwError } from 'rxjs';
import { GraphqlService } from '../../core/graphql/graphql-service';
import type { Id } from '../../core/helpers/ids';
import { isUnanswered } from '../../core/http/request-failure';
import { untold } from '../../core/interceptors/app-http-interceptor';
import type { DocDeliveryDetails, SignatureRequest } from '../records';
import { type Description, patientIdOf } from './meta-data';

type Reply = DocDeliveryDetails | null;

/** More than one person files under one name in a minute. */
const newest = 25;

/**
 * Keeps a document that is filed at once from standing in a chart twice. An upload has no id by which
 * the server would know it again. So when its answer was lost, it is looked for in the list.
 */
@Injectable()
export class FiledOnce {
  private readonly graphql = inject(GraphqlService);

  /** What was in the list before an upload of which nobody knows whether it has arrived. */
  private before?: ReadonlySet<Id>;

  send(sent: Description, upload: Observable<Reply>): Observable<Reply> {
    return this.fetch(sent).pipe(
      // Without a doubt to clear up, the upload needs no list.
      catchError((error: unknown) => (this.before ? throwError(() => error) : of([]))),
      switchMap((listed) => {
        const filed = this.newOf(listed);
        if (filed) return of({ gqlResp: filed });
        const before = this.before ?? new Set(listed.map(({ id }) => id));
        return upload.pipe(
          tap(() => (this.before = undefined)),
          catchError((error: unknown) => {
            if (!isUnanswered(error)) return throwError(() => error);
            this.before = before;
            return this.fetch(sent).pipe(
              catchError(() => of([])),
              map((latest) => this.newOf(latest)),
              switchMap((found) => (found ? of({ gqlResp: found }) : throwError(() => error))),
            );
          }),
        );
      }),
    );
  }

  private newOf(listed: readonly SignatureRequest[]): SignatureRequest | undefined {
    return this.before && listed.find(({ id }) => !this.before?.has(id));
  }

  /** The sender's finished documents of this name, type and patient. */
  private fetch(sent: Description): Observable<SignatureRequest[]> {
    const { sender, text, type } = sent;
    return this.graphql
      .getDocuments<SignatureRequest>(
        {
          signatureRequestFilterInput: { signatureStatus: 'SIGNED', searchText: text },
          paginationInput: { limit: newest, offset: 0 },
          siteId: '0',
          tenantId: sender.tenantId,
          crossTenantId: sender.crossTenantId,
        },
        untold,
      )
      .pipe(
        map(({ data }) => data.mySignatureRequest?.signatureRequest ?? []),
        map((rows) =>
          rows.filter(
            (row) =>
              row.displayText.text === text &&
              Number(row.ownerId) === Number(sender.userId) &&
              Number(row.type.id) === Number(type.id) &&
              Number(row.associatedP) === patientIdOf(sent),
          ),
        ),
      );
  }
}

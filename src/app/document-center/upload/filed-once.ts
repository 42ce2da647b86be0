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
/** No clock is off by more. */
const dayInSeconds = 86_400;

/**
 * Keeps a document that is filed at once from standing in a chart twice. An upload has no id by which
 * the server would know it again. So when its answer was lost, it is looked for in the list.
 */
@Injectable()
export class FiledOnce {
  private readonly graphql = inject(GraphqlService);

  /** What the list had before uploads of which nobody knows whether they have arrived. */
  private readonly doubts = new Map<string, ReadonlySet<Id>>();

  send(sent: Description, upload: Observable<Reply>): Observable<Reply> {
    const document = [sent.type.id, patientIdOf(sent), sent.text].join();
    const doubt = this.doubts.get(document);
    return this.fetch(sent).pipe(
      // Without a doubt to clear up, the upload needs no list.
      catchError((error: unknown) => (doubt ? throwError(() => error) : of([]))),
      switchMap((listed) => {
        const before = doubt ?? new Set(listed.map(({ id }) => id));
        const filed = newOf(listed, before);
        if (filed) return of(filed);
        return upload.pipe(
          catchError((error: unknown) => {
            if (!isUnanswered(error)) return throwError(() => error);
            this.doubts.set(document, before);
            return this.fetch(sent).pipe(
              catchError(() => of([])),
              switchMap((latest) => {
                const found = newOf(latest, before);
                return found ? of(found) : throwError(() => error);
              }),
            );
          }),
        );
      }),
      tap(() => this.doubts.delete(document)),
    );
  }

  /** What the sender has just filed under this name and type for this patient. */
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
              row.createdOn > Date.now() / 1000 - dayInSeconds &&
              row.displayText.text === text &&
              Number(row.ownerId) === Number(sender.userId) &&
              Number(row.type.id) === Number(type.id) &&
              Number(row.associatedP) === patientIdOf(sent),
          ),
        ),
      );
  }
}

function newOf(listed: readonly SignatureRequest[], before: ReadonlySet<Id>): Reply {
  const gqlResp = listed.find(({ id }) => !before.has(id));
  return gqlResp ? { gqlResp } : null;
}

import { Service, inject } from '@angular/core';
import { EMPTY, Subject, catchError, switchMap } from 'rxjs';
import { GraphqlService } from '../graphql/graphql-service';
import { logError } from '../http/log-error';
import { awaited } from '../http/awaited';
import { DocumentCounts } from '../state/shared-events';
import { SharedService } from '../state/shared-service';

/** Counts the documents that wait for the user's signature, are signed or archived. */
@Service()
export class DocumentCounter {
  private readonly graphql = inject(GraphqlService);
  private readonly shared = inject(SharedService);
  private readonly requests = new Subject<{ loader: boolean }>();
  private readonly failed = this.shared.ofSession(false);

  /** The numbers shown are not the latest: the last request for them came to nothing. */
  readonly hasFailed = this.failed.asReadonly();

  constructor() {
    // The newest request counts: an answer that was under way before may be out of date.
    this.requests
      .pipe(
        switchMap(({ loader }) =>
          this.graphql.getDocumentsDetailedCounts(loader ? awaited : undefined).valueChanges.pipe(
            catchError((error: unknown) => {
              this.failed.set(true);
              logError(error);
              return EMPTY;
            }),
          ),
        ),
      )
      .subscribe(({ data }) => {
        this.failed.set(!data.mySignatureRequestCount);
        this.updateDocumentDetailedCount(data);
      });
  }

  getDocumentsDetailedCounts({ loader = false } = {}): void {
    this.requests.next({ loader });
  }

  updateDocumentDetailedCount(data: { mySignatureRequestCount?: DocumentCounts | null }): void {
    const counts = data.mySignatureRequestCount;
    if (!counts) return;
    this.shared.documentCount.set({
      totalPendingCount: Number(counts.totalPendingCount),
      totalSignedCount: Number(counts.totalSignedCount),
      totalArchiveCount: Number(counts.totalArchiveCount),
    });
  }
}

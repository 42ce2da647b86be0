/*
 * Drives DocumentCounter with a fake GraphqlService whose answers the tests send by hand. That
 * lets them choose the order in which requests succeed or fail, and then read the shared count and
 * the failure flag.
 */
import { TestBed } from '@angular/core/testing';
import { Subject } from 'rxjs';
import { GraphqlService } from '../graphql/graphql-service';
import { DocumentCounts } from '../state/shared-events';
import { SharedService } from '../state/shared-service';
import { DocumentCounter } from './document-counter';

type Answer = { data: { mySignatureRequestCount: DocumentCounts | null } };

/** Some servers count in texts. */
const counts = (pending: number): Answer => {
  // The counter has to convert this: toBe(4) would not accept "4".
  const totalPendingCount = String(pending) as unknown as number;
  const rest = { totalSignedCount: 0, totalArchiveCount: 0 };
  return { data: { mySignatureRequestCount: { totalPendingCount, ...rest } } };
};

describe('DocumentCounter', () => {
  let answers: Subject<Answer>[];
  let counter: DocumentCounter;
  let shared: SharedService;

  beforeEach(() => {
    answers = [];
    // Every request gets a Subject of its own, so `answers[1]` belongs to the second call.
    const getDocumentsDetailedCounts = () => {
      const valueChanges = new Subject<Answer>();
      answers.push(valueChanges);
      return { valueChanges };
    };
    TestBed.configureTestingModule({
      providers: [{ provide: GraphqlService, useValue: { getDocumentsDetailedCounts } }],
    });
    shared = TestBed.inject(SharedService);
    counter = TestBed.inject(DocumentCounter);
  });

  it('lets a late answer not replace a newer one', () => {
    counter.getDocumentsDetailedCounts();
    counter.getDocumentsDetailedCounts();
    answers[1].next(counts(4));
    // The second request has made switchMap unsubscribe from this one, so the 3 reaches nobody.
    answers[0].next(counts(3));
    expect(shared.documentCount()?.totalPendingCount).toBe(4);
  });

  it('says that a request failed, keeps the old count and can ask again', () => {
    counter.getDocumentsDetailedCounts();
    answers[0].next(counts(4));
    counter.getDocumentsDetailedCounts();
    answers[1].error('Error Code: 500');
    expect(counter.hasFailed()).toBe(true);
    expect(shared.documentCount()?.totalPendingCount).toBe(4);
    // The error was caught within its own request. Had it reached the outer stream, that would
    // have ended, and this call would do nothing.
    counter.getDocumentsDetailedCounts();
    answers[2].next(counts(5));
    expect(counter.hasFailed()).toBe(false);
    expect(shared.documentCount()?.totalPendingCount).toBe(5);
    answers[2].next({ data: { mySignatureRequestCount: null } });
    expect(counter.hasFailed()).toBe(true);
  });
});

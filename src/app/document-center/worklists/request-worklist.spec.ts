/*
 * Tests how the pending worklist copes with unreadable entries and with answers that arrive in an
 * awkward order. The GraphQL service is replaced by a function that hands out prepared answers,
 * and subjects let a test decide when each one arrives.
 */
import { ElementRef } from '@angular/core';
import { TestBed } from '@angular/core/testing';
import { ActivatedRoute } from '@angular/router';
import { Observable, Subject, of } from 'rxjs';
import { AppConstants } from '../../core/constants/app-constants';
import { GraphqlService } from '../../core/graphql/graphql-service';
import { SESSION_COUNTDOWN } from '../../core/session/session-countdown';
import { SharedService } from '../../core/state/shared-service';
import { RequestWorklist } from './request-worklist';

/**
 * Called without arguments, it gives an answer with no documents.
 */
const answerOf = (...signatureRequest: unknown[]) => ({
  data: { mySignatureRequest: { signatureRequest } },
});

/**
 * The function stands in for each fetch, so a test that shifts answers off an array decides what
 * each successive call receives.
 */
function pendingList(getDocuments: () => Observable<unknown>): RequestWorklist {
  TestBed.configureTestingModule({
    providers: [
      RequestWorklist,
      { provide: ElementRef, useValue: new ElementRef(document.body) },
      { provide: SESSION_COUNTDOWN, useValue: vi.fn() },
      {
        provide: ActivatedRoute,
        useValue: { snapshot: { params: { type: 'pending-documents' } } },
      },
      { provide: GraphqlService, useValue: { getDocuments } },
    ],
  });
  return TestBed.inject(RequestWorklist);
}

it('goes on after a full page with a document that can’t be read', async () => {
  vi.spyOn(console, 'error').mockReturnValue();
  // One short of the limit, because the null below fills the page. The page must count as full by
  // what the server sent, not by the rows that could be read, or loading would stop here.
  const documents = Array.from({ length: AppConstants.defaultLimit - 1 }, (_, id) => ({ id }));
  const worklist = pendingList(() => of(answerOf(null, ...documents)));
  await worklist.getDocuments();
  expect(worklist.paged.rows()).toHaveLength(documents.length);
  expect(worklist.paged.status()).toBe('more');
});

it('keeps a signed document away, though an older answer about it comes last', async () => {
  const [beforeSigning, afterSigning] = [new Subject(), new Subject()];
  // Handed out in the order of the calls: the first load, then the lookups that the news sets off.
  const answers = [of(answerOf({ id: 7 })), beforeSigning, afterSigning];
  const worklist = pendingList(() => answers.shift() ?? of(answerOf()));
  await worklist.getDocuments();
  const { documentPollingEvent } = TestBed.inject(SharedService);
  // The same document as a number and as text, since both forms of the id must be matched.
  for (const documentId of [7, '7'])
    documentPollingEvent.next([{ documentId, notifyOnSubmit: true }]);
  // The newer lookup finishes first and finds nothing; the older answer that still contains the
  // document must then be ignored.
  afterSigning.next(answerOf());
  beforeSigning.next(answerOf({ id: 7 }));
  expect(worklist.paged.rows()).toEqual([]);
});

it('keeps a canceled document away, though news of it is still being looked up', async () => {
  const beforeCancel = new Subject();
  const answers = [of(answerOf({ id: 7 })), beforeCancel];
  const worklist = pendingList(() => answers.shift() ?? of(answerOf()));
  await worklist.getDocuments();
  const news = { documentId: 7, notifyOnSubmit: true };
  TestBed.inject(SharedService).documentPollingEvent.next([news]);
  // Removes the row directly, as a confirmed cancellation does, while the lookup is still open;
  // its late answer must not bring the row back.
  worklist.paged.remove(7);
  beforeCancel.next(answerOf({ id: 7 }));
  expect(worklist.paged.rows()).toEqual([]);
});

/*
 * Tests InboxService against Angular's HTTP testing backend. Each test asks for counts, answers
 * the captured requests itself and reads the outcome from SharedService, where the service keeps
 * the numbers. Answers may be partial, late, empty or failed.
 */
import { provideHttpClient } from '@angular/common/http';
import { HttpTestingController, provideHttpClientTesting } from '@angular/common/http/testing';
import { TestBed } from '@angular/core/testing';
import { SharedService } from '../state/shared-service';
import { UserData } from '../state/user-data';
import { InboxService } from './inbox-service';

describe('InboxService', () => {
  let inbox: InboxService;
  let shared: SharedService;
  let http: HttpTestingController;

  const request = (endpoint: string) => http.expectOne(({ url }) => url.endsWith(endpoint));

  beforeEach(() => {
    TestBed.configureTestingModule({
      providers: [provideHttpClient(), provideHttpClientTesting()],
    });
    inbox = TestBed.inject(InboxService);
    shared = TestBed.inject(SharedService);
    http = TestBed.inject(HttpTestingController);
    shared.userData.set({ userId: 34, displayName: 'Ann Lee' } as UserData);
  });

  it('counts messages and forms, whatever the server leaves out', () => {
    const updates = vi.fn();
    shared.messageFormCountUpdated.subscribe(updates);
    inbox.getMessageFormCounts();
    const counts = request('get-user-inbox-counts.php');
    expect(counts.request.params.get('type')).toBe('messages,forms');
    // Numbers may come as texts, and kinds of forms that are left out count as 0. The total of 3
    // expected below fits 2 pending and 1 draft.
    counts.flush({ messages: '3', forms: { pending: '2', draft: 1 } });
    expect(shared.messageCount()).toBe(3);
    expect(shared.formIndividualCounts()).toEqual({
      pending: 2,
      completed: 0,
      archived: 0,
      draft: 1,
    });
    expect(shared.formCount()).toBe(3);
    expect(updates).toHaveBeenCalledWith({ countType: 'messages,forms', isPolling: false });

    // A reply without messages leaves their count at 3. The form counts are replaced as a whole,
    // so the earlier draft falls back to 0 and the total is 9, not 10.
    inbox.getMessageFormCounts('forms', true);
    request('get-user-inbox-counts.php').flush({ forms: { pending: 9 } });
    expect(shared.messageCount()).toBe(3);
    expect(shared.formCount()).toBe(9);
  });

  it('shows the newest counts, whichever answer comes last', () => {
    inbox.getMessageFormCounts('messages', true);
    inbox.getMessageFormCounts('messages', true);
    const [older, newer] = http.match(({ url }) => url.endsWith('get-user-inbox-counts.php'));
    newer.flush({ messages: 2 });
    // Request 2 has already set the messages, so the 1 from request 1 is dropped. No newer answer
    // has brought forms, so its 4 is still taken: each kind is tracked by itself.
    older.flush({ messages: 1, forms: { pending: 4 } });
    expect([shared.messageCount(), shared.formCount()]).toEqual([2, 4]);
  });

  // The first row goes through the error handler. The other two succeed as requests but hold
  // nothing to count, which must raise the same flag.
  it.each([
    ['an error', 500, null],
    ['an empty answer', 200, null],
    ['an answer without counts', 200, []],
  ])('tells of %s, but not the next user', (_case, status, body) => {
    inbox.getMessageFormCounts();
    request('get-user-inbox-counts.php').flush(body, { status, statusText: 'Status' });
    expect(inbox.haveCountsFailed()).toBe(true);
    // The flag belongs to the session and falls back to false with it, without a new request.
    shared.forgetSession();
    expect(inbox.haveCountsFailed()).toBe(false);
  });
});

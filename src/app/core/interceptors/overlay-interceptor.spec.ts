/*
 * Checks which requests raise the busy overlay, when it is lowered and what giving up does to
 * those still open. The interceptor for lost answers runs outside the one for the overlay, so it
 * also sees the failure that giving up produces.
 */
import { HttpClient, provideHttpClient, withInterceptors } from '@angular/common/http';
import { HttpTestingController, provideHttpClientTesting } from '@angular/common/http/testing';
import { TestBed } from '@angular/core/testing';
import { environment } from '../../../environments/environment';
import { awaited, toShow } from '../http/awaited';
import { BusyOverlay } from '../state/busy-overlay';
import { SharedService } from '../state/shared-service';
import { lostAnswerInterceptor } from './lost-answer-interceptor';
import { overlayInterceptor, unseen } from './overlay-interceptor';

const url = `${environment.apiBasePath}/v4/a.php`;
let http: HttpClient;
let overlay: BusyOverlay;
let server: HttpTestingController;

beforeEach(() => {
  TestBed.configureTestingModule({
    providers: [
      provideHttpClient(withInterceptors([lostAnswerInterceptor, overlayInterceptor])),
      provideHttpClientTesting(),
    ],
  });
  http = TestBed.inject(HttpClient);
  overlay = TestBed.inject(BusyOverlay);
  server = TestBed.inject(HttpTestingController);
});

// The kind of request decides first, but a context or a loader header overrules it in both
// directions.
it.each([
  ['a change', 'POST', {}, true],
  ['a change by a GraphQL mutation', 'POST', { body: { query: 'mutation a' } }, true],
  ['a GraphQL query', 'POST', { body: { query: 'query a' } }, false],
  ['one that the user waits for', 'POST', { body: { query: 'query a' }, context: awaited }, true],
  ['what is only read', 'GET', {}, false],
  ['what is only read, with the mark', 'GET', { headers: { loader: '1' } }, true],
  ['a change that is marked as silent', 'PUT', { headers: { loader: '0' } }, false],
  ['a change that is nothing to the user', 'POST', { context: unseen }, false],
])('goes by what the request does: %s', (_, method, options, isRaised) => {
  http.request(method, url, options).subscribe();
  expect(overlay.isShown()).toBe(isRaised);
  const { request } = server.expectOne(url);
  // The mark is meant for the interceptor and must not reach the server.
  expect(request.headers.has('loader')).toBe(false);
});

it('is up until the last request ends, in whatever way', () => {
  const seen: boolean[] = [];
  // Notes whether the overlay is still up at the moment the caller gets the answer.
  http.post(url, {}).subscribe(() => seen.push(overlay.isShown()));
  const abandoned = http.post(`${url}?2`, {}).subscribe();
  // Unsubscribing ends this request's share of the overlay, while the first request keeps it up.
  abandoned.unsubscribe();
  expect(overlay.isShown()).toBe(true);
  server.expectOne(url).flush({});
  // The caller may have a question to ask.
  expect(seen).toEqual([false]);
});

it('loses the answers that the user gives up, but none that only fill the page', () => {
  const lost = vi.fn();
  const heard = vi.fn();
  http.post(url, {}).subscribe({ error: lost });
  http.get(`${url}?2`).subscribe(heard);
  // This one carries a context that lets its answer come late, so giving up passes it by. The
  // plain GET before it is not awaited at all.
  http.get(`${url}?3`, { context: toShow }).subscribe(heard);
  overlay.giveUp();
  expect(overlay.isShown()).toBe(false);
  // Status 0 makes it look like a cut line. As the request was a POST, the change may have been
  // made, so the answer counts as lost.
  expect(lost).toHaveBeenCalledWith(expect.objectContaining({ status: 0 }));
  expect(server.expectOne(url).cancelled).toBe(true);
  expect(TestBed.inject(SharedService).isAnswerLost()).toBe(true);
  for (const shown of ['?2', '?3']) server.expectOne(url + shown).flush({});
  expect(heard).toHaveBeenCalledTimes(2);
});

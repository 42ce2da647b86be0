/*
 * Checks what `GraphqlClient` sends, what it keeps and whom it tells, against a fake HTTP server.
 * Each test gets a new client with an empty memory, tied to the `SharedService` whose session end
 * clears it. Requests wait until a test flushes them, which lets a test put a sign-out or a second
 * watcher between question and answer.
 */
import { HttpClient, provideHttpClient } from '@angular/common/http';
import { HttpTestingController, provideHttpClientTesting } from '@angular/common/http/testing';
import { TestBed } from '@angular/core/testing';
import { storageKeys } from '../constants/storage-keys';
import { SharedService } from '../state/shared-service';
import { FetchPolicy, GraphqlClient, GraphqlError } from './graphql-client';

const url = 'https://api.test/graphql';
const site = (id: number) => ({
  query: 'query site($id: Int) { site(id: $id) }',
  variables: { id },
});

describe('GraphqlClient', () => {
  let client: GraphqlClient;
  let server: HttpTestingController;

  beforeEach(() => {
    // The client reads its token from storage, which outlives the TestBed and would carry over
    // from test to test.
    localStorage.clear();
    sessionStorage.clear();
    TestBed.configureTestingModule({
      providers: [provideHttpClient(), provideHttpClientTesting()],
    });
    server = TestBed.inject(HttpTestingController);
    client = new GraphqlClient(TestBed.inject(HttpClient), url, TestBed.inject(SharedService));
  });

  it('sends the named operation with the token of the moment', () => {
    // Nothing is sent before a subscription, and each one reads the token anew. So this one query
    // goes out first with "T1", then without a token.
    const answer = client.query(site(7), 'network-only');
    sessionStorage.setItem(storageKeys.authToken, 'T1');
    answer.subscribe();
    const signedIn = server.expectOne(url).request;
    expect(signedIn.body).toEqual({ operationName: 'site', ...site(7) });
    expect(signedIn.headers.get('authorizationtoken')).toBe('T1');
    sessionStorage.clear();
    answer.subscribe();
    expect(server.expectOne(url).request.headers.has('authorizationtoken')).toBe(false);
  });

  it.each<[FetchPolicy, number]>([
    ['cache-first', 0],
    ['network-only', 1],
    ['no-cache', 1],
  ])('with "%s" asks for the same again %i times', (policy, requests) => {
    const next = vi.fn();
    client.query(site(7), policy).subscribe(next);
    server.expectOne(url).flush({ data: { site: 'A' } });
    client.query(site(7), policy).subscribe(next);
    // `match` takes the requests out of the queue and accepts none at all, where `expectOne` would
    // fail.
    const again = server.match(url);
    expect(again).toHaveLength(requests);
    again.forEach((request) => request.flush({ data: { site: 'A' } }));
    expect(next.mock.calls).toEqual([[{ data: { site: 'A' } }], [{ data: { site: 'A' } }]]);
    // Another id makes another key, so even "cache-first" has to ask.
    client.query(site(8), policy).subscribe();
    server.expectOne(url);
  });

  it('fails when the answer carries errors, and keeps nothing of it', () => {
    const error = vi.fn();
    const errors = [{ message: 'No such site' }];
    client.query(site(7), 'cache-first').subscribe({ error });
    server.expectOne(url).flush({ data: { site: null }, errors });
    expect(error).toHaveBeenCalledWith(new GraphqlError(errors));
    // The errors are thrown before the answer could be stored, so the same query goes to the
    // server again.
    client.query(site(7), 'cache-first').subscribe();
    server.expectOne(url);
  });

  // All of these come with HTTP status 200; the missing data alone makes them failures.
  it.each([[{ status: 401 }], [{ data: null }], [null]])('fails on the answer %j', (answer) => {
    const error = vi.fn();
    client.query(site(7), 'network-only').subscribe({ error });
    server.expectOne(url).flush(answer);
    expect(error).toHaveBeenCalledWith(expect.any(GraphqlError));
  });

  it('gives the next user nothing of the last session, not even an answer that came late', () => {
    client.query(site(7), 'cache-first').subscribe();
    server.expectOne(url).flush({ data: { site: 'A' } });
    // Still under way when the session ends. Its answer belongs to an older count of ended
    // sessions and is not stored.
    client.query(site(8), 'cache-first').subscribe();
    TestBed.inject(SharedService).forgetSession();
    server.expectOne(url).flush({ data: { site: 'B' } });
    client.query(site(7), 'cache-first').subscribe();
    client.query(site(8), 'cache-first').subscribe();
    // Both are asked again: site 7 was cleared with the session, site 8 never kept.
    expect(server.match(url)).toHaveLength(2);
  });

  it('lets all watchers of a query know what is fetched anew', () => {
    const seen: string[] = [];
    const watch = (name: string, id: number) =>
      client
        .watchQuery<{ site: string }>(site(id), 'network-only')
        .valueChanges.subscribe(({ data }) => seen.push(`${name}: ${data.site}`));
    const first = watch('first', 7);
    server.expectOne(url).flush({ data: { site: 'A' } });
    watch('second', 7);
    watch('other', 8);
    // Answers two requests, that of "second" for site 7 and that of "other" for site 8.
    server.match(url).forEach((request) => request.flush({ data: { site: 'B' } }));
    // "second" hears B once, although it fetched it: its own request only passes on failures, and
    // the answer comes by way of the shared stream.
    expect(seen).toEqual(['first: A', 'first: B', 'second: B', 'other: B']);
    first.unsubscribe();
    client.query(site(7), 'no-cache').subscribe();
    server.expectOne(url).flush({ data: { site: 'C' } });
    // "second" still watches site 7, but "no-cache" tells no watcher, so C is not added.
    expect(seen).toHaveLength(4);
  });

  it('answers a watched query from what is kept', () => {
    client.query(site(7), 'cache-first').subscribe();
    server.expectOne(url).flush({ data: { site: 'A' } });
    const next = vi.fn();
    client.watchQuery(site(7), 'cache-first').valueChanges.subscribe(next);
    // Arrives during the subscription itself. Nothing is fetched, so the kept answer is passed on
    // directly.
    expect(next).toHaveBeenCalledWith({ data: { site: 'A' } });
    server.expectNone(url);
  });
});

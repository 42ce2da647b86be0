/*
 * Sends requests through the interceptor alone, against a testing backend, and checks what the
 * caller, the user and the reports get to know. Messages, activity reports and the end of a
 * session are mocks that count calls, while the shared state and the failure service are real. A
 * test first sets the user or the offline state, then sends, then answers by hand, because the
 * interceptor looks at the connection while sending and at the session when the answer arrives.
 */
import { HttpClient, provideHttpClient, withInterceptors } from '@angular/common/http';
import { HttpTestingController, provideHttpClientTesting } from '@angular/common/http/testing';
import { TestBed } from '@angular/core/testing';
import { environment } from '../../../environments/environment';
import { ActivityService } from '../activity/activity-service';
import { LogoutService } from '../session/logout-service';
import { SharedService } from '../state/shared-service';
import { UserData } from '../state/user-data';
import { CommonService } from '../ui/common-service';
import { Failures } from '../ui/failures';
import { appHttpInterceptor, untold } from './app-http-interceptor';

const url = `${environment.apiBasePath}/v4/a.php`;
/**
 * Matches loosely, because the interceptor passes an id and the attempt along with this flag.
 */
const asFailure = expect.objectContaining({ isFailure: true });
const user = { userId: 34, authenticationToken: 'T1' } as UserData;

describe('appHttpInterceptor', () => {
  const common = {
    isMessageOpen: vi.fn<CommonService['isMessageOpen']>(),
    showMessage: vi.fn(),
    // Gives back the key itself. For the offline text that is "CUSTOM_ERROR.OFFLINE", which the
    // interceptor takes for a missing translation, so the tests below expect its built-in English
    // sentence.
    getTranslateData: (key: string) => key,
  };
  const activities = { trackActivity: vi.fn() };
  const session = { endGoneSession: vi.fn() };
  let http: HttpClient;
  let server: HttpTestingController;
  let shared: SharedService;

  beforeEach(() => {
    // The mocks are created once for the whole block, so calls counted in one test would otherwise
    // show up in the next.
    vi.clearAllMocks();
    TestBed.configureTestingModule({
      providers: [
        provideHttpClient(withInterceptors([appHttpInterceptor])),
        provideHttpClientTesting(),
        { provide: CommonService, useValue: common },
        { provide: ActivityService, useValue: activities },
        { provide: LogoutService, useValue: session },
      ],
    });
    http = TestBed.inject(HttpClient);
    server = TestBed.inject(HttpTestingController);
    shared = TestBed.inject(SharedService);
  });

  // Puts the real navigator.onLine back. Without it, the requests of later tests would be refused
  // before they reach the backend.
  afterEach(() => vi.restoreAllMocks());

  const goOffline = () => vi.spyOn(navigator, 'onLine', 'get').mockReturnValue(false);

  it('removes the instructions and gives a link its token', () => {
    const instructions = { skipErrorHandling: '1', 'Token-type': 'Authorization' };
    // Gives back the headers as the backend receives them, after the interceptor. The request
    // stays unanswered, which is enough here.
    const send = (headers: Record<string, string>) => {
      http.get(url, { headers }).subscribe();
      return server.expectOne(url).request.headers;
    };
    shared.userData.set(user);
    // This user has no appLessSession, so the empty token header stays and only the two
    // instructions go.
    expect(send({ ...instructions, Authorization: '' }).keys()).toEqual(['Authorization']);

    shared.userData.set({ ...user, appLessSession: true });
    // An empty header and a missing one both count as no token and get T1 from the user record. A
    // token that the caller has set, T2, is kept.
    expect(send({ ...instructions, Authorization: '' }).get('Authorization')).toBe('T1');
    expect(send(instructions).get('Authorization')).toBe('T1');
    expect(send({ ...instructions, Authorization: 'T2' }).get('Authorization')).toBe('T2');
  });

  // The 401 stands in the body of an answer that succeeded by HTTP. Either a user record or an
  // offline login makes a session that can end; with neither, the answer is ordinary data.
  it.each([
    ['a record with a token', { user, offline: false }, 401, 1],
    ['a session without a server', { user: undefined, offline: true }, 401, 1],
    ['nobody', { user: undefined, offline: false }, 401, 0],
    ['a record, in a text', { user, offline: false }, '401', 1],
  ])('answers "the session is gone" for %s', (_, held, status, logouts) => {
    shared.userData.set(held.user);
    shared.offlineLogin.set(held.offline);
    const next = vi.fn();
    http.get(url).subscribe(next);
    server.expectOne(url).flush({ status });
    expect(session.endGoneSession).toHaveBeenCalledTimes(logouts);
    // The mocked endGoneSession leaves endedSessions as it was, so the answer still gets through
    // to the caller.
    expect(next).toHaveBeenCalledWith({ status });
  });

  it('keeps the answer that ended the session from its caller, who would store it', () => {
    shared.userData.set(user);
    // Forgetting the session changes endedSessions. The interceptor compares it before and after
    // the call and drops the answer when it differs.
    session.endGoneSession.mockImplementationOnce(() => shared.forgetSession());
    const next = vi.fn();
    http.get(url).subscribe(next);
    server.expectOne(url).flush({ status: 401 });
    expect(next).not.toHaveBeenCalled();
  });

  it('sees the end of the session also where a file was asked for', () => {
    shared.userData.set(user);
    http.get(url, { responseType: 'arraybuffer' }).subscribe();
    // The same JSON as above, but as raw bytes, one for each character, since a caller who asks
    // for an arraybuffer gets no parsed object.
    const answer = Uint8Array.from('{"status":401}', (character) => character.charCodeAt(0));
    server.expectOne(url).flush(answer.buffer);
    expect(session.endGoneSession).toHaveBeenCalledTimes(1);
  });

  it('shows and reports a failure', () => {
    const error = vi.fn();
    http.post(url, { a: 1 }).subscribe({ error });
    const body = { data: { errors: [{ message: 'No room' }] } };
    server.expectOne(url).flush(body, { status: 500, statusText: 'Failed' });
    expect(common.showMessage).toHaveBeenCalledWith('No room', asFailure);
    expect(activities.trackActivity).toHaveBeenCalledTimes(1);
    // The caller receives a text, not the HttpErrorResponse. That text is also the key under which
    // untold failures are kept.
    expect(error).toHaveBeenCalledWith(expect.stringMatching(/^Error Code: 500/));
    expect(shared.isLoading()).toBe(false);
  });

  // All four are POST requests, so the method alone does not decide: the path does for the PHP
  // files, and the query text for GraphQL.
  it.each([
    [
      'a change may have been made',
      'archive-inbox-items.php',
      {},
      'ERROR_MESSAGES.MAY_HAVE_WORKED',
    ],
    [
      'a question can be repeated',
      'check-user-exists.php',
      {},
      'ERROR_MESSAGES.SOMETHING_WENT_WRONG',
    ],
    ['a mutation, too', 'graphql', { query: 'mutation a' }, 'ERROR_MESSAGES.MAY_HAVE_WORKED'],
    ['a query, too', 'graphql', { query: 'query a' }, 'ERROR_MESSAGES.SOMETHING_WENT_WRONG'],
  ])('tells of a lost answer that %s', (_, path, body, message) => {
    const address = `${environment.apiBasePath}/v4/${path}`;
    http.post(address, body).subscribe({ error: () => undefined });
    // An error event instead of a flush gives the failure status 0, which means that no answer
    // came.
    server.expectOne(address).error(new ProgressEvent('error'));
    expect(common.showMessage.mock.calls).toEqual([[message, asFailure]]);
  });

  // Here 401 is the HTTP status itself. No user is set, so no session ends, and only the loader
  // mark decides whether the user is told.
  it.each([
    ['a call in the background', '0', []],
    ['what the user waits for', '1', [['ERROR_MESSAGES.SOMETHING_WENT_WRONG', asFailure]]],
  ])('where a server refuses the token of %s, tells %j', (_, loader, told) => {
    http.get(url, { headers: { loader } }).subscribe({ error: () => undefined });
    server.expectOne(url).flush(null, { status: 401, statusText: 'Failed' });
    expect(common.showMessage.mock.calls).toEqual(told);
  });

  // In the last row the status is 404, and the plain message wins over the one for customers.
  it.each([
    ['for customers', { status: 400, customerMessages: ['Too late'], message: 'x' }, 'Too late'],
    ['for nobody in particular', { status: 409, message: 'Deleted already' }, 'Deleted already'],
    ['of nothing found', { status: 404, customerMessages: ['x'], message: 'No chat' }, 'No chat'],
  ])('has the core service told once in its words %s', async (_, body, message) => {
    const core = `${environment.javaApiBase}/coreservice/api/a`;
    // Failures would tell what the interceptor has left untold. The interceptor has shown this one
    // already, so the promise resolves to undefined without a second message.
    const answer = TestBed.inject(Failures).answerOf(http.put(core, {}));
    server.expectOne(core).flush(body, { status: body.status, statusText: 'Failed' });
    expect(await answer).toBeUndefined();
    expect(common.showMessage.mock.calls).toEqual([[message, asFailure]]);
  });

  it('leaves it to the caller to tell, also when other requests have failed since', () => {
    const errors: unknown[] = [];
    const error = (failure: unknown) => errors.push(failure);
    const statusText = 'Failed';
    // The context leaves the telling to the caller, so the interceptor keeps the text under this
    // error until Failures asks for it.
    http.post(url, {}, { context: untold }).subscribe({ error });
    server.expectOne(url).flush({}, { status: 500, statusText });
    http.get(`${url}?2`).subscribe({ error });
    server.expectOne(`${url}?2`).flush({}, { status: 404, statusText });
    // Removes the message that the interceptor showed for the second request. What is counted from
    // here on comes from Failures alone, which must add the first failure and not repeat the
    // second.
    common.showMessage.mockClear();
    errors.forEach((failure) => TestBed.inject(Failures).tell(failure));
    expect(common.showMessage.mock.calls).toEqual([
      ['ERROR_MESSAGES.SOMETHING_WENT_WRONG', asFailure],
    ]);
  });

  // Only an open message with the id "offline" keeps the notice back, or a login without a server.
  // Any other open message does not count.
  it.each([
    ['says so once', [], false, 1],
    ['says so though another failure still shows', ['common-message'], false, 1],
    ['is quiet while it is being said', ['offline'], false, 0],
    ['is quiet in a session without a server', [], true, 0],
  ])('sends nothing while offline and %s', (_, open: string[], offlineLogin, messages) => {
    goOffline();
    common.isMessageOpen.mockImplementation((id) => open.includes(id));
    shared.offlineLogin.set(offlineLogin);
    const error = vi.fn();
    http.get(url).subscribe({ error });
    // The request is refused before it is passed on, yet the caller still gets an error and can
    // stop waiting.
    server.expectNone(url);
    expect(error).toHaveBeenCalledTimes(1);
    expect(common.showMessage.mock.calls).toEqual(
      Array(messages).fill(['Internet connection lost!', { id: 'offline' }]),
    );
    expect(shared.isLoading()).toBe(false);
  });

  it('lets the app read its own files while offline', () => {
    goOffline();
    http.get('./assets/build-info.json').subscribe({ error: () => undefined });
    // The app's own file is requested despite the missing connection. When that fails too, it is
    // treated as being offline, which returns before anything is reported.
    server.expectOne('./assets/build-info.json').error(new ProgressEvent('error'));
    expect(activities.trackActivity).not.toHaveBeenCalled();
  });
});

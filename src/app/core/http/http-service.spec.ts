/*
 * Checks what `HttpService` hands to Angular's testing backend: address, headers, parameters, body
 * and credentials. No interceptor is registered, so the marks meant for it, such as "loader" and
 * "Token-type", are still on the requests and can be compared. A table covers one plain call after
 * another. The tests below it cover what needs several calls or other options: which parameters
 * win, the context, the Okta token and uploads.
 */
import { HttpContext, provideHttpClient } from '@angular/common/http';
import { HttpTestingController, provideHttpClientTesting } from '@angular/common/http/testing';
import { TestBed } from '@angular/core/testing';
import { Observable } from 'rxjs';
import { environment } from '../../../environments/environment';
import { ApiBaseType } from '../constants/enumerations';
import { storageKeys } from '../constants/storage-keys';
import { HttpService } from './http-service';

const main = `${environment.apiBasePath}/v4`;
const form = 'application/x-www-form-urlencoded';
const json = 'application/json';
/**
 * "Token-type" holds the name of the header in which the token travels, so the two have to change
 * together.
 */
const withToken = { 'Authentication-Token': 'T1', 'Token-type': 'Authentication-Token' };
/**
 * The same stored token as in `withToken`, under the header name that the visits servers get.
 */
const forVisits = { Authorization: 'T1', 'Token-type': 'Authorization' };
const loader = { loader: '1' };

interface Expected {
  url: string;
  /**
   * The full set: a header too many fails the test just as a missing one does.
   */
  headers: Record<string, string>;
  /** Sent with the parameters by which the servers know the build. */
  common?: boolean;
  /**
   * Left out where the request has no body; the test then expects null.
   */
  body?: unknown;
}

/**
 * Each row holds a title, the call and the request it must lead to. GETs to the visits server
 * carry the token and the overlay mark even where the options say false, while a POST there
 * carries no mark. In the form row, `none: undefined` becomes `none=`, the list `[1, 2]` becomes
 * the JSON text `%5B1%2C2%5D`, and the plus of `a+b` becomes `%2B`, since a bare plus in form text
 * reads as a space.
 */
const calls: [string, (http: HttpService) => Observable<unknown>, Expected][] = [
  [
    'GET from the main API',
    (http) => http.doGet({ endpoint: 'a.php' }),
    {
      url: `${main}/a.php`,
      headers: { ...withToken, 'Content-Type': json, ...loader },
      common: true,
    },
  ],
  [
    'GET without the token',
    (http) => http.doGet({ endpoint: 'a.php', hasAuthToken: false, loader: false }),
    { url: `${main}/a.php`, headers: { loader: '0' }, common: true },
  ],
  [
    'GET from the core service',
    (http) => http.doGet({ endpoint: 'coreservice/api/a' }),
    {
      url: `${environment.javaApiBase}/coreservice/api/a`,
      headers: { ...withToken, 'Content-Type': json, ...loader },
      common: true,
    },
  ],
  [
    'GET from the visits server, whatever the endpoint looks like',
    (http) =>
      http.doGet({
        endpoint: 'coreservice/a',
        useBaseAs: ApiBaseType.VISIT_SCHEDULE,
        hasAuthToken: false,
        loader: false,
      }),
    {
      url: `${environment.visitScheduleApi}/coreservice/a`,
      headers: { ...forVisits, 'Content-Type': json, Accept: json, ...loader },
    },
  ],
  [
    'GET from the root of the visits server',
    (http) => http.doGet({ endpoint: 'a', useBaseAs: ApiBaseType.VISIT_SCHEDULE_ROOT }),
    {
      url: `${environment.visitScheduleRootApi}/a`,
      headers: { ...forVisits, 'Content-Type': json, Accept: json, ...loader },
    },
  ],
  [
    'GET a page of the forms server',
    (http) => http.doGet({ endpoint: 'a.php', useBaseAs: ApiBaseType.FORMS }),
    {
      url: `${environment.machFormUrl}vorabel/includes/offline_form/a.php`,
      headers: { ...withToken, 'Content-Type': 'text/html', Accept: json, ...loader },
    },
  ],
  [
    'POST a form of the newer API',
    (http) =>
      http.doPost({
        endpoint: 'a.php',
        version: 'v5',
        contentType: 'form',
        parseToString: true,
        skipErrorHandling: true,
        headers: { idmToken: 'I' },
        payload: { name: 'Ann & Bo', password: 'a+b', on: true, none: undefined, ids: [1, 2] },
      }),
    {
      url: `${environment.apiBasePath}/v5/a.php`,
      headers: {
        ...withToken,
        ...loader,
        idmToken: 'I',
        'Content-Type': `${form}; charset=UTF-8`,
        skipErrorHandling: '1',
      },
      common: true,
      body: 'name=Ann%20%26%20Bo&password=a%2Bb&on=true&none=&ids=%5B1%2C2%5D',
    },
  ],
  [
    'POST to the visits server',
    (http) =>
      http.doPost({ endpoint: 'a', useBaseAs: ApiBaseType.VISIT_SCHEDULE, payload: { id: 1 } }),
    {
      url: `${environment.visitScheduleApi}/a`,
      headers: { ...forVisits, 'Content-Type': json, Accept: json },
      common: true,
      body: { id: 1 },
    },
  ],
  [
    'PUT to the main API',
    (http) => http.doPut({ endpoint: 'a.php' }),
    { url: `${main}/a.php`, headers: { ...withToken, 'Content-Type': json }, body: {} },
  ],
  [
    'PUT to the core service',
    (http) => http.doPut({ endpoint: 'coreservice/a', loader: true }),
    {
      url: `${environment.javaApiBase}/coreservice/a`,
      headers: { ...withToken, 'Content-Type': json, Accept: json, ...loader },
      body: {},
    },
  ],
  [
    'PUT to the visits server',
    (http) => http.doPut({ endpoint: 'a', useBaseAs: ApiBaseType.VISIT_SCHEDULE }),
    {
      url: `${environment.visitScheduleApi}/a`,
      headers: { ...forVisits, 'Content-Type': json, Accept: json },
      body: {},
    },
  ],
  [
    'DELETE',
    (http) => http.doDelete({ endpoint: 'a.php', contentType: 'form', payload: { id: 1 } }),
    {
      url: `${main}/a.php`,
      headers: { ...withToken, 'Content-Type': form, ...loader },
      common: true,
      body: { id: 1 },
    },
  ],
  [
    'POST to a full address',
    (http) =>
      http.doPostByUrl(
        { apiUrl: 'https://push.test/a', hasAuthToken: true, type: 'string', payload: { a: 1 } },
        true,
      ),
    {
      url: 'https://push.test/a',
      headers: {
        Authorization: 'Session T1',
        'Token-type': 'Authorization',
        'Authentication-Token': 'T1',
        'Content-Type': json,
      },
      body: 'a=1',
    },
  ],
  [
    'fetch a file for a link',
    (http) =>
      http.doFetchFileBuffer({
        endpoint: 'https://files.test/a?b=1',
        isExternalLink: true,
        authToken: 'L1',
      }),
    {
      url: 'https://files.test/a?b=1',
      headers: { 'Content-Type': 'application/pdf', 'Authentication-Token': 'L1' },
    },
  ],
];

describe('HttpService', () => {
  let http: HttpService;
  let server: HttpTestingController;

  beforeEach(() => {
    localStorage.clear();
    sessionStorage.clear();
    // Set after the clearing and before any call, since the service takes the token from storage
    // when a method is called. Tests that need no session clear it again.
    sessionStorage.setItem(storageKeys.authToken, 'T1');
    TestBed.configureTestingModule({
      providers: [provideHttpClient(), provideHttpClientTesting()],
    });
    http = TestBed.inject(HttpService);
    server = TestBed.inject(HttpTestingController);
  });

  // Nothing is sent before someone subscribes. `expectOne` fails unless exactly one request is
  // open, and takes that one off the list, so a test may call this several times in a row.
  function sent(call: Observable<unknown>) {
    call.subscribe();
    return server.expectOne(() => true).request;
  }

  it.each(calls)('%s', (_, call, expected) => {
    const request = sent(call(http));
    // Header names ignore case, and the service writes both "Content-Type" and "Content-type".
    // Both sides are lowered so that only a real difference counts.
    const headers = request.headers
      .keys()
      .map((name) => [name.toLowerCase(), request.headers.get(name)]);
    const wanted = Object.entries(expected.headers).map(([name, value]) => [
      name.toLowerCase(),
      value,
    ]);
    expect(Object.fromEntries(headers)).toEqual(Object.fromEntries(wanted));
    // `url` leaves out the parameters given apart from it, but keeps a query that is part of the
    // address, such as `?b=1` in the last row.
    expect(request.url).toBe(expected.url);
    // No row passes `extraParams`, so the names are those of `paramsObj`, in the same order, or
    // none.
    expect(request.params.keys()).toEqual(expected.common ? Object.keys(http.paramsObj) : []);
    expect(request.body).toEqual(expected.body ?? null);
    // Holds for every row: a method that forgets `credentials` fails here.
    expect(request.credentials).toBe('omit');
  });

  it('lets a GET, and only a GET, replace a common parameter', () => {
    // `version` clashes with a common parameter, `ids` is a list, and `none` has no value.
    const options = {
      endpoint: 'a',
      extraParams: { version: 'mine', ids: [1, 2], none: undefined },
    };
    const { params } = sent(http.doGet(options));
    expect(params.get('version')).toBe('mine');
    // One parameter for each element, and numbers arrive as texts.
    expect(params.getAll('ids')).toEqual(['1', '2']);
    expect(params.has('none')).toBe(false);
    // `doPost` merges the common parameters last, so here the same options lose against the app's
    // own version.
    expect(sent(http.doPost(options)).params.get('version')).toBe(http.paramsObj.version);
  });

  it.each(['doGet', 'doPost', 'doPut', 'doDelete'] as const)(
    '%s hands on what the interceptors should know',
    (method) => {
      const context = new HttpContext();
      // `toBe` asks for the same object, not a copy with equal content.
      expect(sent(http[method]({ endpoint: 'a', context })).context).toBe(context);
    },
  );

  it('signs in with the Okta token only while there is no session', () => {
    // The access token lies two levels deep, under the same name twice, as `oktaToken` reads it.
    const okta = { accessToken: { accessToken: 'O1' } };
    localStorage.setItem(storageKeys.oktaTokenStorage, JSON.stringify(okta));
    const options = { endpoint: 'a', hasAuthToken: false, hasOktaAuthToken: true };
    // A function, so that each use posts anew and meets the storage as it is at that moment.
    const token = () => sent(http.doPost(options)).headers.get('Authentication-Token');
    // T1 is still stored: it rules out the Okta token, and `hasAuthToken: false` keeps T1 itself
    // out, so no token is sent.
    expect(token()).toBeNull();
    // Ends the session only; the Okta record is in `localStorage` and stays.
    sessionStorage.clear();
    expect(token()).toBe('O1');
  });

  it('keeps the token out of a support upload', () => {
    const file = new File(['x'], 'x.png');
    const upload = (page: 'support' | 'profile') =>
      sent(http.fileUpload({ endpoint: 'u.php', field: 'file', payload: [file], page }));
    // The overlay mark is all that is left: neither a token nor a "Token-type", and no content
    // type either.
    expect(upload('support').headers.keys()).toEqual(['loader']);
    const request = upload('profile');
    expect(request.headers.get('Authentication-Token')).toBe('T1');
    // Uploads go to the root without a version segment, unlike the other calls to the main API.
    expect(request.url).toBe(`${environment.apiBase}/u.php`);
  });
});

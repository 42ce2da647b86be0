/*
 * Tests the sign-in requests against a fake HTTP backend and the guard against real services and
 * web storage. The guard's cases differ in what lies ready before it runs: a stored token, a
 * record set through `hold`, the mark of a virtual session or an offline sign-in. `trackOpening`
 * is mocked to count the visitors turned away for want of a session.
 */
import { provideHttpClient } from '@angular/common/http';
import { HttpTestingController, provideHttpClientTesting } from '@angular/common/http/testing';
import { TestBed } from '@angular/core/testing';
import { ActivatedRouteSnapshot, Router, RouterStateSnapshot } from '@angular/router';
import { ActivityService } from '../activity/activity-service';
import { SharedService } from '../state/shared-service';
import { TenantSettings } from '../state/tenant-settings';
import { UserData } from '../state/user-data';
import { authGuard } from './auth-guard';
import { AuthService } from './auth-service';

const trackOpening = vi.fn();

beforeEach(() => {
  trackOpening.mockClear();
  TestBed.configureTestingModule({
    providers: [
      provideHttpClient(),
      provideHttpClientTesting(),
      { provide: ActivityService, useValue: { trackOpening } },
    ],
  });
});
// Web storage outlives a test, and a token left there would sign the next one in.
afterEach(() => {
  vi.restoreAllMocks();
  localStorage.clear();
  sessionStorage.clear();
});

const hold = (user: Partial<UserData>) =>
  TestBed.inject(SharedService).userData.set(user as UserData);

describe('AuthService', () => {
  it('signs in with form text and the time of the page, without an old token', () => {
    localStorage.setItem('authToken', 'old');
    const http = TestBed.inject(HttpTestingController);
    const service = TestBed.inject(AuthService);
    service.doLogin({ username: 'ann', password: 'a&b', platform: 'x' }).subscribe();
    const { request } = http.expectOne(({ url }) => url.includes('forgerock'));
    const body = new URLSearchParams(request.body as string);
    // `platform` is "web" although the caller passed "x", because `doLogin` spreads its own data
    // last. The body is parsed as form text, so the & in the password must have been encoded.
    expect(Object.fromEntries(body)).toMatchObject({
      username: 'ann',
      password: 'a&b',
      platform: 'web',
      date: expect.stringMatching(/^\d{8}$/),
    });
    // An old token does lie in storage, so its absence here shows that `hasAuthToken: false` is
    // heeded.
    expect(request.headers.has('Authentication-Token')).toBe(false);
  });

  it('no address ends the text of the account filter', () => {
    TestBed.inject(AuthService).forgotPassword({ emailId: `a' or 'b\\` }).subscribe();
    const { request } = TestBed.inject(HttpTestingController).expectOne(() => true);
    // Each quote and backslash gains a backslash: a' or 'b\ becomes a\' or \'b\\ between the outer
    // quotes. The literal doubles them once more.
    expect(request.body).toEqual({ input: { queryFilter: `uid eq 'a\\' or \\'b\\\\'` } });
  });
});

describe('authGuard', () => {
  const open = (permissions?: object) => {
    const route = { data: { permissions } } as unknown as ActivatedRouteSnapshot;
    // The guard calls `inject`, which works only inside an injection context.
    const answer = TestBed.runInInjectionContext(() => authGuard(route, {} as RouterStateSnapshot));
    // A refusal is a UrlTree, whose text is the path it leads to.
    return answer === true ? 'in' : String(answer);
  };

  it('sends those without a session to the login page and reports it once', () => {
    expect(open()).toBe('/login');
    expect(trackOpening).toHaveBeenCalledOnce();
  });

  // The restriction is compared only when the user has a group, which is why the last row gets in.
  it.each([
    ['a patient', { group: '3' }, '/access-denied'],
    ['a nurse', { group: '2' }, 'in'],
    ['a user without a group', {}, 'in'],
  ])('asks of a page closed to patients whether %s may enter', (_name, user, expected) => {
    localStorage.setItem('authToken', 'T1');
    hold(user);
    expect(open({ userGroupRestricted: '3' })).toBe(expected);
  });

  it('opens no page for a stored token of which nobody knows whose it is', () => {
    localStorage.setItem('authToken', 'T1');
    // `hold` wasn't called, so the token alone has to be too little.
    expect(open()).toBe('/login');
  });

  // Storage holds no token here, so the record's own one decides. Without it the visitor goes to
  // the link page, not to the login.
  it.each([
    ['T1', 'in'],
    ['', '/appLessPage'],
  ])('admits a session that a link opened by its own token %j', (authenticationToken, expected) => {
    hold({ appLessSession: true, authenticationToken });
    expect(open()).toBe(expected);
  });

  // Token and record are present in every row, so the address the visitor comes from decides
  // alone.
  it.each([
    ['/', 'in'],
    ['/home', '/login'],
    ['/login', '/login'],
    ['/appless/sign', 'in'],
  ])('a virtual session that comes from %s', (from, expected) => {
    sessionStorage.setItem('isVirtual', 'true');
    sessionStorage.setItem('authToken', 'T1');
    hold({});
    // `url` is a getter and no navigation takes place here, so the spy supplies the address.
    vi.spyOn(TestBed.inject(Router), 'url', 'get').mockReturnValue(from);
    expect(open()).toBe(expected);
  });

  // With neither token nor record, only the offline shortcut can admit anybody, and it covers the
  // form center alone.
  it.each([
    ['enable_form_center', 'in'],
    ['enable_doc_center', '/login'],
  ])('of the areas, an offline sign-in opens %s: %s', (only, expected) => {
    TestBed.inject(SharedService).offlineLogin.set(true);
    vi.spyOn(TestBed.inject(TenantSettings), 'isOfflineFormsEnabled').mockReturnValue(true);
    expect(open({ only })).toBe(expected);
  });
});

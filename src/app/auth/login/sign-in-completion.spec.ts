/*
 * Drives SignInCompletion with a server reply and checks what the user ends up with: stored
 * session values, the page that opens, the password kept on the phone and the reports of a first
 * login. The device, the socket, push and navigation are replaced by mocks, while the form, the
 * shared state and the HTTP layer are real enough to be inspected. A test adjusts the form or a
 * mock first, then awaits completion, then looks at storage and mock calls. Storage is emptied
 * after a test because the code under test writes to it directly.
 */
import { provideHttpClient } from '@angular/common/http';
import { HttpTestingController, provideHttpClientTesting } from '@angular/common/http/testing';
import { TestBed } from '@angular/core/testing';
import { ActivityService } from '../../core/activity/activity-service';
import { ConfigKeys } from '../../core/constants/config-keys';
import { Keychain } from '../../core/device/keychain';
import { PlatformInfo } from '../../core/device/platform-info';
import { LoginResponse } from '../../core/session/auth-service';
import { PushService } from '../../core/push/push-service';
import { PhoneSession } from '../../core/session/phone-session';
import { SessionTimeout } from '../../core/session/session-timeout';
import { AppSocketEvents } from '../../core/session/app-socket-events';
import { SessionIdleTime } from '../../core/state/session-idle-time';
import { SharedService } from '../../core/state/shared-service';
import { CommonService } from '../../core/ui/common-service';
import { NavController } from '../../core/ui/nav-controller';
import { Questions } from '../../core/ui/questions';
import { TemporaryPassword } from '../temporary-password';
import { LoginForm } from './login-form';
import { SignInCompletion } from './sign-in-completion';

const navigateRoot = vi.fn();
const trackActivity = vi.fn();
const keepPassword = vi.fn();
const isBiometryAvailable = vi.fn();
const joinAppSocket = vi.fn();
const nativePushNotificationEnable = vi.fn();
const prepare = vi.fn();
const setSessionTimeoutTime = vi.fn();
const common = { dismissPopover: vi.fn() };
const ask = vi.fn();

/**
 * A reply that signs in without a detour: it has a userId, and status 0 is not a refused state.
 * Two sites together with the multi-site setting make the choice of sites run.
 */
const nurse: LoginResponse = {
  userId: 34,
  status: 0,
  group: '2',
  authenticationToken: 'T1',
  privileges: ['showArchive'],
  displayName: 'Ann Lee',
  tenantName: 'Larkfield',
  config: { [ConfigKeys.enableMultiSite]: '1', [ConfigKeys.token]: 'reg-5' },
  mySites: [{ id: 7 }, { id: 9 }],
};

beforeEach(() => {
  vi.clearAllMocks();
  // Without a reader the password is not kept, so tests that are not about the keychain leave no
  // trace there.
  isBiometryAvailable.mockResolvedValue(false);
  TestBed.configureTestingModule({
    providers: [
      provideHttpClient(),
      provideHttpClientTesting(),
      { provide: AppSocketEvents, useValue: { joinAppSocket } },
      { provide: PhoneSession, useValue: { prepare } },
      { provide: PushService, useValue: { nativePushNotificationEnable } },
      { provide: SessionTimeout, useValue: { setSessionTimeoutTime } },
      { provide: ActivityService, useValue: { trackActivity, trackOpening: vi.fn() } },
      { provide: CommonService, useValue: common },
      { provide: Questions, useValue: { ask } },
      { provide: NavController, useValue: { navigateRoot } },
      {
        provide: PlatformInfo,
        useValue: { isNative: true, platformValue: 'ios', is: () => false },
      },
      { provide: SessionIdleTime, useValue: { use: vi.fn() } },
      { provide: Keychain, useValue: { isBiometryAvailable, keepPassword } },
    ],
  });
  const form = TestBed.inject(LoginForm);
  // The server's reply carries no user name; completion takes it, like the password to be kept,
  // from this form.
  form.username.set('ann');
  form.password.set('secret');
});
afterEach(() => {
  localStorage.clear();
  sessionStorage.clear();
});

/**
 * The merge is shallow: a case that passes its own config replaces the whole of it, and has to
 * spread nurse.config to keep the token and the multi-site setting.
 */
const complete = (reply: LoginResponse) =>
  TestBed.inject(SignInCompletion).manageDataAfterLoginSuccess({ ...nurse, ...reply });
/**
 * Paths alone, in order of opening; the options given to navigateRoot are left out.
 */
const opened = () => navigateRoot.mock.calls.map(([path]) => path as string);

it('opens the session and the home page', async () => {
  await complete({});
  const shared = TestBed.inject(SharedService);
  expect(shared.userData()).toMatchObject({ userId: 34, userName: 'ann' });
  expect(shared.userPermissions()).toEqual(['showArchive']);
  expect([sessionStorage.getItem('isVirtual'), localStorage.getItem('authToken')]).toEqual([
    'false',
    'T1',
  ]);
  expect(joinAppSocket).toHaveBeenCalledOnce();
  expect(setSessionTimeoutTime).toHaveBeenCalledOnce();
  expect(nativePushNotificationEnable).toHaveBeenCalledOnce();
  expect(opened()).toEqual(['/home']);
});

it('opens what a notification asked for, once', async () => {
  const { setRouterLink } = TestBed.inject(SharedService);
  setRouterLink.set('/message-center/messages/active');
  await complete({});
  expect(opened()).toEqual(['/message-center/messages/active']);
  // Were the link to stay, the next sign-in would open the same message again instead of the home
  // page.
  expect(setRouterLink()).toBe('');
});

// The last column is the raw text in localStorage; null means that no selection was written. A
// usual selection wins over the full list, so sites 7 and 9 with a default of 9 give [9].
it.each([
  ['all sites of staff', {}, '[7,9]'],
  ['their usual ones', { defaultSitesFilter: [{ id: 9 }] }, '[9]'],
  ['not a single one', { mySites: [{ id: 7 }] }, null],
  ['none of a patient', { group: '3' }, null],
])('lists start with %s', async (_case, reply, stored) => {
  await complete(reply);
  expect(localStorage.getItem('selectedSites')).toBe(stored);
});

it('a password given out by staff goes to the page that changes it, and nowhere else', async () => {
  // With a reader present, the missing keychain call below can only come from the early return for
  // temporary passwords, not from a phone that lacks biometry.
  TestBed.inject(LoginForm).isTouchIdAvailable.set(true);
  await complete({ first_login: true, status: 6, group: '3' });
  expect(opened()).toEqual(['/reset-password']);
  const temporary = TestBed.inject(TemporaryPassword);
  // The reset page can take the password once; the second take finds nothing.
  expect([temporary.take(), temporary.take()]).toEqual(['secret', undefined]);
  expect(keepPassword).not.toHaveBeenCalled();
});

// Columns are the name, what differs on the form, whether the password is kept, and what the
// keychain says about a reader. In the second case the form still says there is none, and the
// keychain's own answer decides.
it.each([
  ['a typed password', {}, true],
  ['one typed before the phone told of its reader', { isTouchIdAvailable: false }, true, true],
  ['none after a fingerprint', { isTouchIdLogin: true }, false],
  ['none without a fingerprint reader', { isTouchIdAvailable: false }, false],
  ['none that was not typed', { password: '' }, false],
])('the phone keeps %s', async (_case, given, isKept, hasReader = false) => {
  isBiometryAvailable.mockResolvedValue(hasReader);
  const state = { password: 'secret', isTouchIdAvailable: true, isTouchIdLogin: false, ...given };
  const form = TestBed.inject(LoginForm);
  form.password.set(state.password);
  form.isTouchIdAvailable.set(state.isTouchIdAvailable);
  form.isTouchIdLogin.set(state.isTouchIdLogin);
  // The keychain fails in these cases on purpose: the home page has to open regardless, and the
  // rejection must not surface.
  keepPassword.mockRejectedValue(new Error('The keychain is locked'));
  await complete({});
  expect(opened()).toEqual(['/home']);
  // Completion does not wait for the keychain. A timer runs after the pending promise callbacks,
  // so by then the password has been offered or not.
  await new Promise((kept) => setTimeout(kept));
  expect(keepPassword.mock.calls).toEqual(isKept ? [['ann', 'secret']] : []);
  // The name is stored before the keychain is called, which is why it is there although the call
  // was rejected.
  expect(localStorage.getItem('touchIdKey')).toBe(isKept ? 'ann' : null);
});

it('waits for no phone that does not answer', async () => {
  // This promise does not settle. If sign-in awaited it, the next line would hang until the test
  // timed out.
  isBiometryAvailable.mockReturnValue(new Promise(() => undefined));
  await complete({});
  expect(opened()).toEqual(['/home']);
});

describe('the first sign-in', () => {
  const reports = () => trackActivity.mock.calls.filter(([one]) => /First Login/.test(one.name));
  // match also takes the requests it finds out of the controller's list, so a second call would
  // not return the same ones.
  const usage = () =>
    TestBed.inject(HttpTestingController).match(({ url }) => /app-usage/.test(url));

  it('of an invited patient is welcomed and reported, with the token in its header only', async () => {
    const config = { ...nurse.config, [ConfigKeys.newPatientWelcomeMessage]: 'Welcome!' };
    await complete({ first_login: true, group: '3', registration_type: 4, config });
    expect(ask).toHaveBeenCalledWith(expect.objectContaining({ message: 'Welcome!' }));
    const [report] = usage();
    // A character other than a slash before the path rules out a doubled slash where the base
    // address and the path are joined.
    expect(report.request.url).toMatch(/[^/]\/app-usage-wrapper\.php$/);
    expect(report.request.headers.get('Authentication-Token')).toBe('T1');
    expect(report.request.body).toMatchObject({
      tenantId: 'reg-5',
      appUsage: { userInfo: { userId: 34 } },
    });
    // The request succeeds as HTTP but its body tells of a failure, and that message has to reach
    // the activity log.
    report.flush({ status: 0, message: 'unknown clinic' });
    expect(JSON.stringify(reports())).toContain('unknown clinic');
    // The log is read as one text, so the token would be found at whatever depth it had slipped
    // in.
    expect(JSON.stringify(reports())).not.toContain('T1');
  });

  it('of anybody else is only noted', async () => {
    // Staff with another registration type: one entry in the activity log, and no request to the
    // usage service.
    await complete({ first_login: true, registration_type: 3 });
    expect(usage()).toEqual([]);
    expect(reports()).toHaveLength(1);
  });
});

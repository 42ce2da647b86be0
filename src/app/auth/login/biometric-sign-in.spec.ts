/*
 * Drives the sign-in by fingerprint through its one entry, fingerprintLogin, with the device, the
 * servers and the navigation replaced by mocks. The tests watch which way an attempt ends: the
 * online checks of a typed sign-in, the offline forms kept on the phone, or nothing at all.
 * Several of them let something happen during a wait, such as somebody typing or the network
 * waking, since the sign-in has to notice it afterwards. Form and shared state are real and fresh
 * for each test, and time is faked wherever a wait is measured.
 */
import { TestBed } from '@angular/core/testing';
import { NEVER, Observable, of, throwError, timer } from 'rxjs';
import { ActivityService } from '../../core/activity/activity-service';
import { ConfigKeys } from '../../core/constants/config-keys';
import { storageKeys } from '../../core/constants/storage-keys';
import { Keychain } from '../../core/device/keychain';
import { PlatformInfo } from '../../core/device/platform-info';
import { HttpService } from '../../core/http/http-service';
import { IdleWatch } from '../../core/session/idle-watch';
import { LogoutService } from '../../core/session/logout-service';
import { SESSION_COUNTDOWN } from '../../core/session/session-countdown';
import { SessionTimeout } from '../../core/session/session-timeout';
import { UpdatePrompt } from '../../core/session/update-prompt';
import { BusyOverlay } from '../../core/state/busy-overlay';
import { SharedService } from '../../core/state/shared-service';
import { UserData } from '../../core/state/user-data';
import { PersistentService } from '../../core/storage/persistent-service';
import { CommonService } from '../../core/ui/common-service';
import { NavController } from '../../core/ui/nav-controller';
import { UnsentOnPhone } from '../../core/unsent/unsent-on-phone';
import { BiometricSignIn } from './biometric-sign-in';
import { LoginForm } from './login-form';
import { SignInCheck } from './sign-in-check';

/**
 * A phone with biometry that keeps a password for "ann" alone; "bob" stands for anybody without
 * one.
 */
const keychain = {
  isBiometryAvailable: vi.fn(async () => true),
  hasPassword: vi.fn(async (name: string) => name === 'ann'),
  readPassword: vi.fn(async () => 'secret'),
};
/**
 * The two ways on after the finger: the first for the identity service, the second for a password.
 */
const check = { handleAuthCheck: vi.fn(), isOtpAnd2faEnabledForTenant: vi.fn() };
const navigation = { navigateRoot: vi.fn(async () => true) };
const getOfflineUserData = vi.fn();
const changeTo = vi.fn(async () => undefined);
/** Of any server. */
let answer: Observable<unknown>;

let form: LoginForm;
let shared: SharedService;

beforeEach(() => {
  vi.clearAllMocks();
  // The HTTP mock reads this variable at each call, so a test can change the answer even in the
  // middle of an attempt.
  answer = of({});
  // Both storages outlive a test, and the sign-in reads its flags and the last session from them.
  localStorage.clear();
  sessionStorage.clear();
  TestBed.configureTestingModule({
    providers: [
      { provide: Keychain, useValue: keychain },
      { provide: NavController, useValue: navigation },
      { provide: HttpService, useValue: { doGet: () => answer } },
      { provide: PersistentService, useValue: { getOfflineUserData } },
      { provide: UnsentOnPhone, useValue: { changeTo } },
      { provide: PlatformInfo, useValue: { isNative: true } },
      { provide: SESSION_COUNTDOWN, useValue: vi.fn() },
      { provide: SignInCheck, useValue: check },
      { provide: UpdatePrompt, useValue: { checkBuildHashAndNotify: vi.fn() } },
    ],
  });
  form = TestBed.inject(LoginForm);
  shared = TestBed.inject(SharedService);
});
afterEach(() => {
  // The idle watch is stopped while the test's clock is still in place, before the real timers
  // return.
  TestBed.inject(IdleWatch).stop();
  vi.useRealTimers();
  vi.restoreAllMocks();
});

const enter = (userName: string) => TestBed.inject(BiometricSignIn).fingerprintLogin(userName);

// In all three cases the finger is never asked for, yet isTouchIdAvailable becomes true, because
// that depends on the phone and not on the user.
it.each([
  ['nobody signed in here before', '', undefined],
  ['the phone keeps no password of theirs', 'bob', undefined],
  ['somebody is signed in', 'ann', { userId: 34 }],
])('offers no check when %s, but knows that it could', async (_, userName, user) => {
  shared.userData.set(user as UserData | undefined);
  await enter(userName);
  expect(form.isTouchIdAvailable()).toBe(true);
  expect(keychain.readPassword).not.toHaveBeenCalled();
});

it.each([
  ['true', check.handleAuthCheck],
  ['false', check.isOtpAnd2faEnabledForTenant],
])('goes on as a typed sign-in would (identity service: %s)', async (isOkta, next) => {
  // The flag in local storage alone decides between the two ways; name and password are filled
  // into the form in either case.
  localStorage.setItem(storageKeys.touchIdOktaAuth, isOkta);
  await enter('ann');
  expect([form.username(), form.password(), form.isTouchIdLogin()]).toEqual([
    'ann',
    'secret',
    true,
  ]);
  expect(next).toHaveBeenCalledOnce();
});

// Only a readable record of staff opens the forms. Group "3" is a patient's, null is a record that
// holds no user, and undefined means that there is no record.
it.each([
  ['opens the forms of staff', '{"group":"2","privileges":["a"]}', '2', true],
  ['opens nothing for patients', '{"group":"3","privileges":["a"]}', undefined, false],
  ['opens nothing when the record is unreadable', null, undefined, false],
  ['opens nothing without a record', undefined, undefined, false],
])('without a network %s', async (_, userData, group, opens) => {
  vi.spyOn(navigator, 'onLine', 'get').mockReturnValue(false);
  getOfflineUserData.mockResolvedValue(userData === undefined ? undefined : { id: 1, userData });
  await enter('ann');
  expect(shared.userData()?.group).toBe(group);
  expect(shared.offlineLogin()).toBe(opens);
  expect(shared.userPermissions()).toEqual(opens ? ['a'] : []);
  expect(navigation.navigateRoot.mock.calls).toEqual(opens ? [['/form-center/offline-forms']] : []);
});

// What counts is whether a server has answered. Codes 0 and 200 come from a dead line or from a
// page put in between, so the forms on the phone open. Code 500 comes from a server that was
// reached, so the sign-in goes on online.
it.each([
  ['no answer', NEVER, true],
  ['an error of the line', throwError(() => 'Error Code: 0,  Message: Unknown Error'), true],
  ['a page of its own', throwError(() => 'Error Code: 200,  Message: Not parsed'), true],
  ['an error of a server', throwError(() => 'Error Code: 500,  Message: Oops'), false],
])(
  'with a network that brings %s it opens the forms on the phone: %s',
  async (_, outcome, opens) => {
    vi.useFakeTimers();
    answer = outcome;
    const user = { userId: 34, group: '2', privileges: [] };
    getOfflineUserData.mockResolvedValue({ id: 1, userData: JSON.stringify(user) });
    // Not awaited, since the attempt cannot get on until the faked clock is moved below.
    void enter('ann');
    await vi.advanceTimersByTimeAsync(4000);
    expect(navigation.navigateRoot).toHaveBeenCalledTimes(opens ? 1 : 0);
    expect(check.isOtpAnd2faEnabledForTenant).toHaveBeenCalledTimes(opens ? 0 : 1);
  },
);

it('asks once more after the finger, as the phone may just have woken', async () => {
  answer = NEVER;
  // The line is dead until the finger is read and alive from then on. A result from before the
  // finger must therefore not be the last word.
  keychain.readPassword.mockImplementationOnce(async () => {
    answer = of({});
    return 'secret';
  });
  await enter('ann');
  expect(check.isOtpAnd2faEnabledForTenant).toHaveBeenCalledOnce();
});

// Somebody else, user 35, signs in during the slow call. In the first row the finger is then not
// asked for at all; in the second it has been read already, but its password goes unused.
it.each([
  ['before it asks for the finger', keychain.hasPassword, true],
  ['after that', keychain.readPassword, 'secret'],
])('leaves alone who has typed while the phone was slow %s', async (_, ask, slowAnswer) => {
  ask.mockImplementationOnce((async () => {
    shared.userData.set({ userId: 35 } as unknown as UserData);
    return slowAnswer;
  }) as never);
  await enter('ann');
  expect(keychain.readPassword).toHaveBeenCalledTimes(ask === keychain.readPassword ? 1 : 0);
  expect(check.isOtpAnd2faEnabledForTenant).not.toHaveBeenCalled();
});

it('waits for the forms of a slow phone where no server answers', async () => {
  vi.useFakeTimers();
  answer = NEVER;
  const kept = { id: 1, userData: '{"group":"2","privileges":[]}' };
  // The record takes 12 seconds. After 14 the forms must have opened, and the slow read must not
  // have been taken for a missing record.
  getOfflineUserData.mockReturnValue(new Promise((resolve) => setTimeout(resolve, 12_000, kept)));
  void enter('ann');
  await vi.advanceTimersByTimeAsync(14_000);
  expect(check.isOtpAnd2faEnabledForTenant).not.toHaveBeenCalled();
  expect(navigation.navigateRoot).toHaveBeenCalledWith('/form-center/offline-forms');
});

it('opens no forms over the session of who has typed since', async () => {
  vi.spyOn(navigator, 'onLine', 'get').mockReturnValue(false);
  getOfflineUserData.mockImplementation(async () => {
    await Promise.resolve();
    // Calls the attempt off while the record is still being read, so the record arrives too late
    // to make anybody the user.
    form.calledOff.next();
    return { id: 1, userData: '{"group":"2","privileges":[]}' };
  });
  await enter('ann');
  expect(shared.userData()).toBeUndefined();
});

it('leaves alone who types after a finger whose servers were slow', async () => {
  vi.useFakeTimers();
  // The answer would come after 3 seconds. The attempt is called off after 2, and the clock then
  // runs on to 4, so a late answer has had its chance to overwrite "bob" or fill in a password.
  answer = timer(3000);
  void enter('ann');
  await vi.advanceTimersByTimeAsync(2000);
  expect(TestBed.inject(BusyOverlay).isShown()).toBe(true);
  form.calledOff.next();
  form.username.set('bob');
  await vi.advanceTimersByTimeAsync(2000);
  expect([form.username(), form.password()]).toEqual(['bob', '']);
  expect(check.isOtpAnd2faEnabledForTenant).not.toHaveBeenCalled();
});

it('waits for a slow network once it has answered too late', async () => {
  vi.useFakeTimers();
  // Too slow for the first attempt, which opens the offline forms by 4.5 seconds. The second one
  // waits for the same delay and goes on online, so the forms are opened only once in all.
  answer = timer(4500);
  const user = { userId: 34, group: '2', privileges: [] };
  getOfflineUserData.mockResolvedValue({ id: 1, userData: JSON.stringify(user) });
  void enter('ann');
  await vi.advanceTimersByTimeAsync(4500);
  expect(shared.offlineLogin()).toBe(true);
  void enter('ann');
  await vi.advanceTimersByTimeAsync(4500);
  expect(check.isOtpAnd2faEnabledForTenant).toHaveBeenCalledOnce();
  expect(navigation.navigateRoot).toHaveBeenCalledOnce();
});

it.each([
  ['34', 'renewed'],
  ['35', 'of the copy'],
])(
  'without a network, with the session of %s on the phone, its token is the one %s',
  async (lastUser, token) => {
    vi.spyOn(navigator, 'onLine', 'get').mockReturnValue(false);
    const user = { userId: 34, group: '2', privileges: [], authenticationToken: 'of the copy' };
    getOfflineUserData.mockResolvedValue({ id: 1, userData: JSON.stringify(user) });
    localStorage.setItem(storageKeys.authToken, 'renewed');
    // The second part is the id of the user who had the last session. If it is 34, as in the kept
    // record, the stored token belongs to this user and replaces the older one of the copy; with
    // 35 it is somebody else's and must not be used.
    localStorage.setItem('lastSessionUse', `1 ${lastUser}`);
    await enter('ann');
    expect(shared.userData()?.authenticationToken).toBe(token);
  },
);

it('asks again when an offline user is back at the login page', async () => {
  // An offline session does not block the finger as an online one does, so the user can get from
  // it to a full sign-in.
  shared.userData.set({ userId: 34 } as unknown as UserData);
  shared.offlineLogin.set(true);
  await enter('ann');
  expect(check.isOtpAnd2faEnabledForTenant).toHaveBeenCalledOnce();
});

it('an offline session lasts as long as the clinic lets any other', async () => {
  vi.useFakeTimers();
  vi.spyOn(navigator, 'onLine', 'get').mockReturnValue(false);
  vi.spyOn(TestBed.inject(ActivityService), 'trackActivity').mockReturnValue();
  vi.spyOn(TestBed.inject(CommonService), 'showMessage').mockReturnValue();
  const logout = vi.spyOn(TestBed.inject(LogoutService), 'logout').mockReturnValue();
  // The clinic's limit of 20 minutes comes from the record kept on the phone, as no server can be
  // asked.
  const config = { [ConfigKeys.sessionTimeout]: '20' };
  const user = { group: '2', privileges: [], authenticationToken: 'T1', config };
  getOfflineUserData.mockResolvedValue({ id: 1, userData: JSON.stringify(user) });
  const timeout = TestBed.inject(SessionTimeout);
  timeout.setSessionTimeout();
  await enter('ann');

  // After 15 of the 20 minutes a return to the app must not end the session.
  await vi.advanceTimersByTimeAsync(15 * 60_000);
  // The user has looked at another app.
  timeout.resume();
  expect(logout).not.toHaveBeenCalled();
  // These 5 minutes complete the 20. The logout shows that the return did not start the time
  // afresh.
  await vi.advanceTimersByTimeAsync(5 * 60_000);
  expect(logout).toHaveBeenCalledOnce();
});

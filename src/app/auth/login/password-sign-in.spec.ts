/*
 * Runs a sign-in from PasswordSignIn down to a faked HTTP backend and looks at what each kind of
 * answer leads to. Form, one-time code and interceptor are the real ones, while the offline copy,
 * logout and completion are mocks whose calls are compared. The form is filled in before each
 * test; the test then sends the request, flushes an answer and looks at form and mocks. The last
 * test enters through SignInCheck instead.
 */
import { provideHttpClient, withInterceptors } from '@angular/common/http';
import { HttpTestingController, provideHttpClientTesting } from '@angular/common/http/testing';
import { TestBed } from '@angular/core/testing';
import { ActivityService } from '../../core/activity/activity-service';
import { ApiEndpoints } from '../../core/constants/api-endpoints';
import { PlatformInfo } from '../../core/device/platform-info';
import { appHttpInterceptor } from '../../core/interceptors/app-http-interceptor';
import { LogoutService } from '../../core/session/logout-service';
import { SharedService } from '../../core/state/shared-service';
import { OfflineUserCopy } from '../../core/storage/offline-user-copy';
import { CommonService } from '../../core/ui/common-service';
import { LoginForm } from './login-form';
import { PasswordSignIn } from './password-sign-in';
import { SignInCheck } from './sign-in-check';
import { SignInCompletion } from './sign-in-completion';

const keep = vi.fn();
const logout = vi.fn();
const manageDataAfterLoginSuccess = vi.fn();
const showMessage = vi.fn();
const trackErrorLogin = vi.fn();

beforeEach(() => {
  // The mocks are shared by all tests here, so calls from the test before would be counted too.
  vi.clearAllMocks();
  TestBed.configureTestingModule({
    providers: [
      provideHttpClient(withInterceptors([appHttpInterceptor])),
      provideHttpClientTesting(),
      { provide: ActivityService, useValue: { trackActivity: vi.fn() } },
      { provide: CommonService, useValue: { showToast: vi.fn(), showMessage } },
      { provide: LogoutService, useValue: { logout } },
      { provide: OfflineUserCopy, useValue: { keep } },
      { provide: PlatformInfo, useValue: { isNative: true, platformValue: 'android' } },
      {
        provide: SignInCompletion,
        useValue: { manageDataAfterLoginSuccess, trackErrorLogin },
      },
    ],
  });
  // login() sends nothing while isComplete() finds a gap, and expectOne would then fail.
  const form = TestBed.inject(LoginForm);
  form.step.set('password');
  form.username.set('ann');
  form.password.set('secret');
});

/**
 * Hands back the open request, which stays unanswered until the test flushes it.
 */
const signIn = () => {
  TestBed.inject(PasswordSignIn).login();
  return TestBed.inject(HttpTestingController).expectOne(({ url }) =>
    url.endsWith(ApiEndpoints.loginApi),
  );
};

// A refused reply comes with a successful HTTP status, so it goes to the completion like a good
// one and only the offline copy is withheld. The reply of a moved account is kept, but its user
// starts over, except at the first sign-in.
it.each([
  ['a user', { userId: 5 }, true, 'completed'],
  ['a refused one', { code: 401 }, false, 'completed'],
  ['one whose account is switched off', { userId: 5, status: 3 }, false, 'completed'],
  ['one whose account has just moved', { userId: 5, idmMigrated: true, ssoId: 'x' }, true, 'again'],
  [
    'the same at the first sign-in',
    { userId: 5, idmMigrated: true, ssoId: 'x', first_login: true },
    true,
    'completed',
  ],
])('%s', (_case, reply, isKept, next) => {
  signIn().flush(reply);
  expect(keep.mock.calls).toEqual(isKept ? [['ann', reply]] : []);
  expect(manageDataAfterLoginSuccess).toHaveBeenCalledTimes(next === 'completed' ? 1 : 0);
  expect(logout).toHaveBeenCalledTimes(next === 'again' ? 1 : 0);
  expect(TestBed.inject(LoginForm).step()).toBe(next === 'again' ? 'username' : 'password');
});

it.each([
  ['refused', 401, 'VALIDATION_MESSAGES.INVALID_EMAIL_PASSWORD'],
  ['failed', 500, 'ERROR_MESSAGES.SOMETHING_WENT_WRONG'],
])('a %s request leaves the step with one word, and the waiting text goes', (_, status, text) => {
  const form = TestBed.inject(LoginForm);
  const { loaderMessage } = TestBed.inject(SharedService);
  // login() reads this flag when it raises the overlay, so it has to be set before.
  form.showIdmMigrationLoader.set(true);
  const request = signIn();
  expect(loaderMessage()).toBe('LOADER_MESSAGES.IDM_MIGRATION_LOADER');
  request.flush(null, { status, statusText: 'Broken' });
  expect(loaderMessage()).toBe('');
  // A failure empties only the boxes of the one-time code; the password stays for another try.
  expect([form.step(), form.password()]).toEqual(['password', 'secret']);
  // This needs navigator.onLine to be true: offline, reportFailure() returns before it refuses.
  expect(form.problemOf()).toBe(text);
  expect(showMessage).not.toHaveBeenCalled();
  expect(trackErrorLogin).toHaveBeenCalledWith(text);
});

it('says so when a server answers with nothing', () => {
  const form = TestBed.inject(LoginForm);
  const check = TestBed.inject(SignInCheck);
  const asking: [ask: () => void, endpoint: string][] = [
    [() => check.handleAuthCheck(), ApiEndpoints.getAppAuthURL],
    [() => check.isOtpAnd2faEnabledForTenant(), 'otp-2fa-enabled'],
    [() => check.signIn(), ApiEndpoints.loginApi],
  ];
  for (const [ask, endpoint] of asking) {
    // Cleared in each round, or the text of the round before would pass for this one's.
    form.problem.set(undefined);
    ask();
    const http = TestBed.inject(HttpTestingController);
    // Only a part of the address is compared, since the username is filled into that of the code
    // check.
    http.expectOne(({ url }) => url.includes(endpoint)).flush(null);
    expect(form.problemOf()).toBe('ERROR_MESSAGES.SOMETHING_WENT_WRONG');
  }
  expect(manageDataAfterLoginSuccess).not.toHaveBeenCalled();
});

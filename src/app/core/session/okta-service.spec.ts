/*
 * Runs the token renewal against a fake client whose token manager uses the real local storage, so
 * that the service's own look at the stored tokens agrees with what the client holds. The cases
 * cover when tokens are renewed, which failures end the session, and when a new token is reported
 * to the server. A second group checks the remedy chosen for errors of the token client.
 */
import { provideHttpClient } from '@angular/common/http';
import { HttpTestingController, provideHttpClientTesting } from '@angular/common/http/testing';
import { TestBed } from '@angular/core/testing';
import { NEVER } from 'rxjs';
import { LogoutService } from './logout-service';
import { OktaService } from './okta-service';
import { SessionTimeout } from './session-timeout';
import { actionForTokenError } from './token-error';

const now = Math.floor(Date.now() / 1000);
/**
 * The access token's text carries its seconds, so a replaced token can be told from the old one.
 */
const set = (secondsLeft: number) => ({
  accessToken: { accessToken: `until ${secondsLeft}`, expiresAt: now + secondsLeft },
  refreshToken: { refreshToken: 'R' },
});

describe('OktaService', () => {
  let service: OktaService;
  const forceLogout = vi.fn();
  const renewTokens = vi.fn();
  const stored = () => JSON.parse(localStorage.getItem('okta-token-storage') ?? '{}') as object;
  const store = (tokens: object) =>
    localStorage.setItem('okta-token-storage', JSON.stringify(tokens));

  beforeEach(() => {
    vi.clearAllMocks();
    // Only Date is frozen, at a whole second: 121 and 120 seconds left stay exact, while promises
    // and real timers go on.
    vi.useFakeTimers({ now: now * 1000, toFake: ['Date'] });
    localStorage.clear();
    TestBed.configureTestingModule({
      providers: [
        provideHttpClient(),
        provideHttpClientTesting(),
        { provide: LogoutService, useValue: { ending: NEVER, forceLogout } },
        { provide: SessionTimeout, useValue: { resumed: NEVER } },
      ],
    });
    service = TestBed.inject(OktaService);
    const client = {
      start: vi.fn(),
      stop: vi.fn(),
      token: { renewTokens },
      tokenManager: { getTokensSync: stored, setTokens: store, clear: vi.fn() },
    };
    // With authClient replaced, neither the real client nor its token event handlers are set up,
    // so a forceLogout counted here comes from the renewal itself.
    vi.spyOn(service, 'authClient').mockResolvedValue(client as never);
  });
  afterEach(() => vi.useRealTimers());

  it.each([
    ['a token that lasts', set(121), false, 'kept', true],
    ['a token in its last two minutes', set(120), false, 'renewed', true],
    ['a fresh token by force', set(3000), true, 'renewed', true],
    ['no tokens', {}, true, 'kept', false],
    ['no refresh token', { accessToken: set(9).accessToken }, true, 'kept', false],
    ['a refresh token alone', { refreshToken: set(9).refreshToken }, false, 'renewed', true],
    ['neither token', { idToken: {} }, false, 'ended', false],
  ])('%s', async (_case, tokens, force, outcome, isUsable) => {
    // An empty set stays out of the storage. With nothing stored the answer is a plain false,
    // whereas a stored set with neither token ends the session.
    if (Object.keys(tokens).length > 0) store(tokens);
    renewTokens.mockResolvedValue(set(3600));
    expect(await service.validateAndRenewOktaTokens(force)).toBe(isUsable);
    expect(stored()).toEqual(outcome === 'renewed' ? set(3600) : tokens);
    expect(forceLogout).toHaveBeenCalledTimes(outcome === 'ended' ? 1 : 0);
  });

  it.each([
    ['ends with a refusal', 'OAuthError', 1],
    ['outlasts a lost network', 'AuthApiError', 0],
  ])('a session without an access token %s', async (_case, name, logouts) => {
    // Without an access token the renewal goes through recover, where a rejection ends the session
    // only if its name is OAuthError.
    store({ refreshToken: set(9).refreshToken });
    renewTokens.mockRejectedValue(Object.assign(new Error(), { name }));
    expect(await service.validateAndRenewOktaTokens()).toBe(false);
    expect(forceLogout).toHaveBeenCalledTimes(logouts);
  });

  it('leaves the session of the device alone where a partner system has signed somebody in', async () => {
    store(set(60));
    localStorage.setItem('oktaLogin', '1');
    sessionStorage.setItem('isVirtual', 'true');
    await service.restoreOktaSession();
    // The setup clears only localStorage. The flag goes before the expectations, so that a failing
    // one can't leave it to later tests.
    sessionStorage.clear();
    expect(renewTokens).not.toHaveBeenCalled();
    expect(stored()).toEqual(set(60));
  });

  it('uses a refresh token once, and tells the clinic only of a new access token', async () => {
    store(set(60));
    // This equals the expiry of the tokens to come, so the first renewal posts nothing. Later 3700
    // differs from the stored 3600 and is posted.
    localStorage.setItem('oktaTokenExpiry', String(now + 3600));
    renewTokens.mockResolvedValue(set(3600));
    await Promise.all([
      service.validateAndRenewOktaTokens(true),
      service.validateAndRenewOktaTokens(true),
    ]);
    expect(renewTokens).toHaveBeenCalledOnce();
    const http = TestBed.inject(HttpTestingController);
    http.expectNone(() => true);

    renewTokens.mockResolvedValue(set(3700));
    await service.validateAndRenewOktaTokens(true);
    const { request } = http.expectOne(({ url }) => url.endsWith('manage-idm-token.php'));
    expect(request.headers.get('idmToken')).toBe('until 3700');
  });
});

describe('errors of the token client', () => {
  const dead = 'The refresh token is invalid or expired.';
  it.each([
    ['end', { errorCode: 'login_required', message: 'Not signed in' }],
    ['renew', { errorCode: 'invalid_grant', message: dead }],
    ['renew', { error: 'invalid_grant', error_description: dead }],
    ['none', { errorCode: 'temporarily_unavailable', message: 'Busy' }],
    ['none', { name: 'AuthApiError', message: dead }],
  ])('%s: %o', (remedy, error) => {
    // The spread comes last so that a row can replace the name: the final row has the renewable
    // message under another name, and gets no remedy.
    expect(actionForTokenError({ name: 'OAuthError', ...error })).toBe(remedy);
  });
});

import { Service, inject } from '@angular/core';
import type { AccessToken, OktaAuth, Tokens } from '@okta/okta-auth-js/authn';
import { environment } from '../../../environments/environment';
import { ApiEndpoints } from '../constants/api-endpoints';
import { storageKeys } from '../constants/storage-keys';
import { PlatformInfo } from '../device/platform-info';
import { parseJson } from '../helpers/json';
import { HttpService } from '../http/http-service';
import { BusyOverlay } from '../state/busy-overlay';
import { isVirtualSession } from '../storage/web-storage';
import { LogoutService } from './logout-service';
import { forgetOktaSession, hasOktaFlow } from './okta-flow';
import { SessionTimeout } from './session-timeout';
import { actionForTokenError } from './token-error';

/** Seconds before its end at which an access token is renewed. */
const renewsBefore = 120;

/**
 * The user's session at the identity service, beside the one at the clinic's servers: it begins
 * with a sign-in through the widget, is kept alive here, and ends with the logout.
 */
@Service()
export class OktaService {
  private readonly http = inject(HttpService);
  private readonly logoutService = inject(LogoutService);
  private readonly overlay = inject(BusyOverlay);
  private readonly platform = inject(PlatformInfo);

  private client?: Promise<OktaAuth>;
  private renewal?: Promise<boolean>;

  constructor() {
    inject(SessionTimeout).resumed.subscribe(() => {
      if (storedTokens()) void this.validateAndRenewOktaTokens(true);
    });
    let tokens: Tokens | undefined;
    this.logoutService.ending.subscribe(() => {
      tokens = storedTokens();
      void this.client?.then((client) => client.stop());
    });
    this.logoutService.leave = () => {
      if (tokens && hasOktaFlow) void this.signOut(tokens);
      else this.logoutService.openLoginPage();
    };
  }

  getOktaConfig() {
    return {
      clientId: environment.oktaClientId,
      issuer: environment.oktaIssuer,
      redirectUri: this.getOktaRedirectUri(),
      useClassicEngine: true,
      scopes: ['openid', 'profile', 'email', 'offline_access'],
      postLogoutRedirectUri: this.getOktaRedirectUri(true),
      testing: { disableHttpsCheck: false },
      authParams: {
        responseType: ['code'],
        pkce: true,
        display: 'page',
        prompt: 'none',
        loggingLevel: 'debug',
      },
      tokenManager: {
        autoRenew: true,
        autoRemove: false,
        secure: true,
        storage: 'localStorage',
        expireEarlySeconds: renewsBefore,
        syncStorage: true,
      },
    };
  }

  /** Where the identity service sends people back to, after a sign-in or after a sign-out. */
  getOktaRedirectUri(logout = false): string {
    const base = {
      ios: ApiEndpoints.redirectURLIos,
      android: ApiEndpoints.redirectURLAndroid,
      web: environment.appUrl,
    }[this.platform.platformValue];
    return base + (logout ? '/login' : environment.oktaRedirectUri);
  }

  /** The one client of the app. It loads when it is first asked for. */
  authClient(): Promise<OktaAuth> {
    this.client ??= this.createClient().catch((error: unknown) => {
      this.client = undefined; // Without a network; the next time may go better.
      throw error;
    });
    return this.client;
  }

  /** Takes over what the widget was given for a user who has just signed in. */
  async takeTokens(tokens: Tokens): Promise<void> {
    const client = await this.authClient();
    client.tokenManager.setTokens(tokens);
    localStorage.setItem(storageKeys.oktaTokenExpiry, String(tokens.accessToken?.expiresAt));
    await client.start();
  }

  /** Takes the session up again after a start of the app. */
  async restoreOktaSession(): Promise<void> {
    if (!localStorage.getItem(storageKeys.oktaLogin) || !storedTokens()) return;
    try {
      await this.validateAndRenewOktaTokens(true);
      if (storedTokens()) await (await this.authClient()).start();
    } catch {
      forgetOktaSession();
    }
  }

  /**
   * Whether usable tokens are in place, renewed if they have to be or with `force` anyway. Who asks
   * while a renewal runs waits for that one: a refresh token works only once.
   */
  validateAndRenewOktaTokens(force = false): Promise<boolean> {
    this.renewal ??= this.renew(force)
      .catch(() => false)
      .finally(() => (this.renewal = undefined));
    return this.renewal;
  }

  /**
   * Has the identity service mail a link for choosing a new password, and tells whether it did. Nothing
   * if the user doesn't wait for that.
   */
  async sendPasswordLink(username: string): Promise<boolean | undefined> {
    const mailed = this.authClient()
      .then((client) => client.forgotPassword({ username, factorType: 'EMAIL' }))
      .then(
        () => true,
        () => false,
      );
    return this.overlay.during(mailed);
  }

  /** The session there is over and cannot be renewed, so the one here ends too. */
  handleSessionOktaExpiry(): void {
    void this.logoutService.forceLogout('MESSAGES.SESSION_ENDED');
  }

  private async createClient(): Promise<OktaAuth> {
    const { OktaAuth } = await import('@okta/okta-auth-js/authn');
    const client = new OktaAuth(this.getOktaConfig());
    // Away from "localhost" the client takes its own 30 seconds in place of the configured time.
    client.tokenManager.getExpireTime = ({ expiresAt }) => expiresAt - renewsBefore;
    this.setupOktaTokenEventHandlers(client);
    return client;
  }

  private setupOktaTokenEventHandlers({ tokenManager, token }: OktaAuth): void {
    tokenManager.on('renewed', (key, renewed) => {
      if (key === 'accessToken') this.updateNewTokenDetails(renewed as AccessToken);
    });
    tokenManager.on('error', async (error) => {
      const remedy = actionForTokenError(error);
      if (remedy === 'none') return;
      try {
        if (remedy === 'renew') {
          tokenManager.setTokens(await token.renewTokens());
          return;
        }
      } catch {
        // So it was the end.
      }
      this.handleSessionOktaExpiry();
    });
  }

  private async renew(force: boolean): Promise<boolean> {
    const client = await this.authClient();
    const { accessToken, refreshToken } = client.tokenManager.getTokensSync();
    if (!accessToken) return !!storedTokens() && this.recover(client);
    if (!refreshToken) return false;
    if (!force && secondsLeft(accessToken) > renewsBefore) return true;
    return this.setTokensFollowingOktaRequirements(client, await client.token.renewTokens());
  }

  /** The client drops an access token that it could not renew; the refresh token may bring another. */
  private async recover(client: OktaAuth): Promise<boolean> {
    try {
      const { refreshToken } = client.tokenManager.getTokensSync();
      const tokens = refreshToken && (await client.token.renewTokens({ tokens: { refreshToken } }));
      if (tokens && isWhole(tokens)) {
        return await this.setTokensFollowingOktaRequirements(client, tokens);
      }
    } catch (error) {
      // Without an answer nothing is known, and nobody should lose their work for a lost network.
      if ((error as Error).name !== 'OAuthError') return false;
    }
    this.handleSessionOktaExpiry();
    return false;
  }

  private async setTokensFollowingOktaRequirements(
    client: OktaAuth,
    tokens: Tokens,
  ): Promise<boolean> {
    // Without the old ones the user has signed out meanwhile.
    if (!isWhole(tokens) || !storedTokens()) return false;
    await client.stop();
    client.tokenManager.clear();
    client.tokenManager.setTokens(tokens);
    await client.start();
    this.updateNewTokenDetails(tokens.accessToken);
    return true;
  }

  /** The clinic's servers want to know each new access token. Nobody waits for their answer. */
  private updateNewTokenDetails({ accessToken, expiresAt }: AccessToken): void {
    const expiry = String(expiresAt);
    if (localStorage.getItem(storageKeys.oktaTokenExpiry) === expiry) return;
    localStorage.setItem(storageKeys.oktaTokenExpiry, expiry);
    this.http
      .doPost({
        endpoint: ApiEndpoints.manageIdmToken,
        payload: { action: 'update' },
        headers: { idmToken: accessToken },
        hasOktaAuthToken: true,
        loader: false,
        skipErrorHandling: true,
      })
      .subscribe({ error: () => undefined });
  }

  private async signOut(tokens: Tokens): Promise<void> {
    // What is still to be seen belongs to nobody any more.
    const endWait = this.overlay.begin();
    try {
      const client = await this.authClient();
      if (this.platform.isNative) {
        // A phone would open the way through another page outside the app.
        await client.revokeRefreshToken(tokens.refreshToken);
        await client.revokeAccessToken(tokens.accessToken);
        await client.closeSession();
      } else {
        await client.signOut({ ...tokens, clearTokensBeforeRedirect: true });
        return;
      }
    } catch {
      // The tokens here are gone, and those there run out by themselves.
    }
    endWait();
    this.logoutService.openLoginPage();
  }
}

function isWhole(tokens: Tokens): tokens is Tokens & { accessToken: AccessToken } {
  return !!tokens.accessToken && !!tokens.refreshToken;
}

function secondsLeft({ expiresAt }: AccessToken): number {
  return expiresAt - Math.floor(Date.now() / 1000);
}

/** The session that the client keeps in the local store, when it is that of the present user. */
function storedTokens(): Tokens | undefined {
  if (isVirtualSession()) return undefined;
  const tokens = parseJson<Tokens | null>(localStorage.getItem(storageKeys.oktaTokenStorage) ?? '');
  return tokens && Object.keys(tokens).length > 0 ? tokens : undefined;
}

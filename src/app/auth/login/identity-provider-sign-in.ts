/*
 * Runs a redirect sign-in at an organisation's own identity provider, in two halves. The first
 * asks the server for the provider's settings, stores link, mail domain and name, builds the
 * authorization address and opens it. The second begins in takeReturn, which matches the return
 * against the visit that was begun, then either fetches the settings for a further leg or posts
 * the returned values and hands the reply to SignInCompletion. Storage links the halves, since a
 * browser loads a new page in between, and calledOff ends pending requests of the first half.
 */
import { DOCUMENT, Service, inject } from '@angular/core';
import { Observable, map, take, takeUntil } from 'rxjs';
import { ActivityService } from '../../core/activity/activity-service';
import { defaultRedirectURI } from '../../core/config/local-config';
import { ServerConfigService } from '../../core/server-config/server-config-service';
import { ApiEndpoints } from '../../core/constants/api-endpoints';
import { AppConstants } from '../../core/constants/app-constants';
import { CoreActivities } from '../../core/constants/core-activities';
import { signInFlags } from '../../core/constants/sign-in-flags';
import { storageKeys } from '../../core/constants/storage-keys';
import { InAppBrowser } from '../../core/device/in-app-browser';
import { PlatformInfo } from '../../core/device/platform-info';
import { isPresent } from '../../core/helpers/blank';
import { webAddress } from '../../core/helpers/web-address';
import { HttpService } from '../../core/http/http-service';
import { logError } from '../../core/http/log-error';
import { untold } from '../../core/interceptors/app-http-interceptor';
import { AuthService, LoginResponse } from '../../core/session/auth-service';
import { SocketService } from '../../core/socket/socket-service';
import { SsoReturn } from '../../core/state/shared-events';
import { LoginForm } from './login-form';
import { beginVisit, endVisit } from './provider-visit';
import { refusalOf } from './refusal';
import { SignInBrowser } from './sign-in-browser';
import { SignInCompletion } from './sign-in-completion';

/** How the provider knows the app, as the server answers. */
interface ProviderSettings {
  harbrook_baseurl: string;
  harbrook_clientId: string;
  harbrook_scope: string;
  response_type: string;
}

const { falseAsString, trueAsString } = AppConstants;
const loginplatform = 'idpclient';
const refused = 'ERROR_MESSAGES.SIGN_IN_REFUSED';

/** Signs in at the identity provider of the user's own organisation. */
@Service()
export class IdentityProviderSignIn {
  private readonly activity = inject(ActivityService);
  private readonly auth = inject(AuthService);
  private readonly browser = inject(InAppBrowser);
  private readonly completion = inject(SignInCompletion);
  private readonly config = inject(ServerConfigService);
  private readonly form = inject(LoginForm);
  private readonly http = inject(HttpService);
  private readonly platform = inject(PlatformInfo);
  private readonly signInBrowser = inject(SignInBrowser);
  private readonly socket = inject(SocketService);
  private readonly window = inject(DOCUMENT).defaultView!;

  /** Where providers send the user back to. */
  get redirectUri(): string {
    const { bundleIdentifier } = this.config.localConfig();
    const theme = this.config.appConfig()?.themes?.[bundleIdentifier];
    // An empty redirect_uri counts as none, like a config that hasn't come yet or has no theme for
    // this bundle.
    return theme?.redirect_uri || defaultRedirectURI;
  }

  /** @param appAuthLink the organisation's sign-in link, from the check of the mail domain */
  idpConfigFetch(appAuthLink: string): void {
    // Read before the request goes out, so that what is stored and passed on later belongs to the
    // name the settings were asked for, even if the field changes meanwhile.
    const username = this.form.username();
    const email_domain_name = this.form.getEmailDomain();
    this.http
      .doPost<{ status?: number; data?: ProviderSettings } | null>({
        endpoint: ApiEndpoints.chatWindowWrapperAuthenticateForgerok,
        payload: { loginplatform, email_domain_name, appAuthUrl: appAuthLink },
        extraParams: { action: 'config', client: this.socket.socket?.id ?? '' },
        contentType: 'form',
        parseToString: true,
        hasAuthToken: false,
        context: untold,
      })
      .pipe(takeUntil(this.form.calledOff))
      .subscribe({
        next: (reply) => {
          const { status, data } = reply ?? {};
          // A status of '1' is as good as 1. A null reply leaves status undefined, which becomes
          // NaN and fails.
          if (Number(status) !== 1 || !data) {
            this.fail();
            return;
          }
          // Stored only after a good reply. ssoLogin sends link and domain along with the code,
          // and takeReturn puts the name back into the form.
          localStorage.setItem(storageKeys.idpAppAuthLink, appAuthLink);
          localStorage.setItem(storageKeys.idpEmailDomainName, email_domain_name);
          localStorage.setItem(storageKeys.idpEmail, username);
          this.visit(data, username);
          // From here on a return leads to ssoLogin. Were the flag still true beside
          // talentlmsEnabled, takeReturn would fetch the settings again instead of having the code
          // redeemed.
          sessionStorage.setItem(signInFlags.ssoFirstLogin, falseAsString);
        },
        error: () => this.fail(),
      });
  }

  /** Takes up what a provider sent the user back with; what nobody here has asked for is dropped. */
  takeReturn(returned: Partial<SsoReturn>): void {
    if (!endVisit(returned)) {
      // Only a form that waits on a return goes back to the name; a user busy with another step
      // keeps it.
      if (this.form.step() === 'returned') this.form.step.set('username');
      return;
    }
    // On a phone, the user may have cancelled this visit and begun another sign-in before coming back.
    this.form.calledOff.next();
    this.form.problem.set(undefined);
    // In a browser the page is a new one, and has forgotten who is signing in.
    this.form.username.set(localStorage.getItem(storageKeys.idpEmail) ?? this.form.username());
    // Without a code there is nothing to redeem, as when the provider answers with an error.
    if (!returned.code) {
      this.form.fail(refused);
      return;
    }
    // The learning platform's sign-in sets ssoFirstLogin to true and idpConfigFetch sets it to
    // false. While both flags are true, this return ends the first leg and the provider's own is
    // still to come, so its code is left unused.
    const isHalfWay = [signInFlags.talentlmsEnabled, signInFlags.ssoFirstLogin].every(
      (flag) => sessionStorage.getItem(flag) === trueAsString,
    );
    if (isHalfWay) {
      this.form.step.set('redirect');
      // Name and mail domain are taken from the form in there, which is why the name had to be put
      // back first.
      this.idpConfigFetch(localStorage.getItem(storageKeys.idpAppAuthLink) ?? '');
    } else {
      this.form.step.set('returned');
      this.ssoLogin(returned);
    }
  }

  /** Leaves the app for a page that leads back to it. */
  leave(address: string): void {
    if (this.platform.isNative) this.browser.openOutside(address);
    else this.window.location.assign(address);
  }

  fail(): void {
    this.form.fail('ERROR_MESSAGES.SIGN_IN_NOT_STARTED');
  }

  private visit(settings: ProviderSettings, username: string): void {
    const { redirectUri } = this;
    this.activity.trackActivity({
      type: CoreActivities.userAccess,
      name: CoreActivities.ssoLogin,
      des: {
        data: {
          clientId: settings.harbrook_clientId,
          redirectUri,
          username,
          baseUrl: settings.harbrook_baseurl,
        },
        desConstant: CoreActivities.ssologinDes,
      },
    });
    // Who has been at the learning platform goes on in the same browser, often without a question.
    const staysInApp =
      this.platform.isNative &&
      sessionStorage.getItem(signInFlags.talentlmsEnabled) === trueAsString;
    this.signInUrl(settings, redirectUri, username)
      .pipe(takeUntil(this.form.calledOff))
      .subscribe({
        next: (address) => {
          if (staysInApp) this.openIdpSigninInAppBrowser(address, redirectUri);
          else this.leave(address);
        },
        error: () => this.fail(),
      });
  }

  /**
   * The address of an OpenID Connect sign-in. It carries no code challenge: the server redeems the
   * code, and never gets to know a verifier.
   */
  private signInUrl(
    settings: ProviderSettings,
    redirect_uri: string,
    login_hint: string,
  ): Observable<string> {
    // One slash at the end goes, as the path added below begins with its own.
    const authority = settings.harbrook_baseurl.replace(/\/$/, '');
    return this.http
      .loadDataFromFile<{
        authorization_endpoint: string;
      }>(`${authority}/.well-known/openid-configuration`, untold)
      .pipe(
        map(({ authorization_endpoint }) => {
          // The address comes out of a fetched document and the user is about to be sent there.
          // The throw ends in the error handler of visit, which shows the failure, and comes
          // before beginVisit, so no visit is begun for such an address.
          if (!webAddress(authorization_endpoint)) throw new Error('Not a web address.');
          const address = new URL(authorization_endpoint);
          const request = {
            client_id: settings.harbrook_clientId,
            redirect_uri,
            response_type: settings.response_type,
            scope: settings.harbrook_scope,
            state: beginVisit(),
            login_hint,
          };
          // Replaces a parameter of the same name that the endpoint already has, keeps its others,
          // and encodes the values.
          Object.entries(request).forEach(([name, value]) => address.searchParams.set(name, value));
          return address.href;
        }),
      );
  }

  /**
   * Opens the provider's page inside the app and watches the addresses it loads, since the sign-in
   * ends with a load of redirectUri and not with a new page of the app.
   */
  private openIdpSigninInAppBrowser(address: string, redirectUri: string): void {
    const isAndroid = this.platform.platformValue === 'android';
    try {
      const page = this.signInBrowser.open(address, { clearcache: false, hidden: isAndroid });
      page.loadStart.subscribe(({ url }) => {
        // Compares only the beginning, because the provider appends its answer:
        // 'back?code=1&state=2' matches 'back'. Pages on the way there are passed over.
        if (!url.startsWith(redirectUri)) return;
        this.signInBrowser.closeAuthBrowser();
        const isSignedIn = this.signInBrowser.processIdpAuthenticationSuccess(url, redirectUri);
        if (!isSignedIn) this.form.fail(refused);
      });
      // A page that stays has a question for the user.
      if (isAndroid) page.loadStop.pipe(take(1)).subscribe(() => page.show());
      page.exit.pipe(take(1)).subscribe(() =>
        this.activity.trackActivity({
          type: CoreActivities.userAccess,
          name: CoreActivities.ssoLogin,
          des: {
            data: { action: 'IDP_BROWSER_CLOSED', username: this.form.username() },
            desConstant: 'User closed IDP authentication browser',
          },
        }),
      );
    } catch {
      // The same address is used again, so the state in it still belongs to the visit that was
      // begun.
      this.leave(address);
    }
  }

  /** The server redeems the code that the provider has sent along. */
  private ssoLogin(returned: Partial<SsoReturn>): void {
    // 'back?code=1&state=ab' splits into 'back?code=1' and 'ab', so state is 'ab'. Without a url
    // there is no second part, and the separate state field steps in, or else an empty string.
    const [, state = returned.state ?? ''] = (returned.url ?? '').split('&state=');
    // In the payload, state stands after the spreads and so wins over the one in returned.
    this.http
      .doPost<LoginResponse | null>({
        endpoint: ApiEndpoints.chatWindowWrapperAuthenticateForgerok,
        payload: {
          ...returned,
          ...this.auth.apiExtraData,
          state,
          appAuthUrl: localStorage.getItem(storageKeys.idpAppAuthLink),
          email_domain_name: localStorage.getItem(storageKeys.idpEmailDomainName),
          loginplatform,
        },
        contentType: 'form',
        parseToString: true,
        hasAuthToken: false,
      })
      .subscribe({
        next: (reply) => void this.takeReply(reply ?? {}),
        error: (error: unknown) => {
          this.signInBrowser.closeAuthBrowser();
          logError(error);
          this.form.step.set('username');
        },
      });
  }

  private async takeReply(reply: LoginResponse): Promise<void> {
    this.signInBrowser.closeAuthBrowser();
    const { status, message } = reply;
    // With a status of 0 and a message, only the message goes on: { status: '0', message: 'x',
    // userId: 5 } becomes { message: 'x' }. Without a message the reply stays whole.
    const answer = Number(status) === 0 && isPresent(message) ? { message } : reply;
    await this.completion.manageDataAfterLoginSuccess(answer);
    if (!refusalOf(answer)) return;
    // The completion has run by now and may have put a problem into the form. Its text is kept,
    // and the general one is used only when there is none.
    this.form.fail(this.form.problem()?.text ?? refused);
  }
}

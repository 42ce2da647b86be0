/*
 * Sends the user through the identity service to the learning platform before the sign-in at the
 * organisation's own provider. Flags and name are stored first, then a phone opens the
 * authorization address inside the app, and a browser leaves the page for it. On the way back,
 * IdentityProviderSignIn reads what was stored and starts the provider's own leg.
 */
import { Service, inject } from '@angular/core';
import { take } from 'rxjs';
import { environment } from '../../../environments/environment';
import { ActivityService } from '../../core/activity/activity-service';
import { AppConstants } from '../../core/constants/app-constants';
import { CoreActivities } from '../../core/constants/core-activities';
import { signInFlags } from '../../core/constants/sign-in-flags';
import { storageKeys } from '../../core/constants/storage-keys';
import { LearningPage } from '../../core/learning/learning-page';
import { PlatformInfo } from '../../core/device/platform-info';
import { learningViewOptions } from '../../core/learning/learning-view-options';
import { OktaService } from '../../core/session/okta-service';
import { IdentityProviderSignIn } from './identity-provider-sign-in';
import { LoginForm } from './login-form';
import { generateCodeChallenge, generateRandomString } from './pkce';
import { beginVisit } from './provider-visit';
import { SignInBrowser } from './sign-in-browser';

const { trueAsString } = AppConstants;

/** Signs in at the learning platform first, for organisations that tie it to their own provider. */
@Service()
export class LearningPlatformSignIn {
  private readonly activity = inject(ActivityService);
  private readonly form = inject(LoginForm);
  private readonly learningPage = inject(LearningPage);
  private readonly okta = inject(OktaService);
  private readonly platform = inject(PlatformInfo);
  private readonly provider = inject(IdentityProviderSignIn);
  private readonly signInBrowser = inject(SignInBrowser);

  async handleTalentLMSRedirect(idpId: string): Promise<void> {
    const { isSSOLogin, oktaEnabled, ssoFirstLogin } = signInFlags;
    // Set before any page opens: takeReturn tells the first leg by ssoFirstLogin, and in a browser
    // this page is gone by then.
    for (const flag of [isSSOLogin, oktaEnabled, ssoFirstLogin]) {
      sessionStorage.setItem(flag, trueAsString);
    }
    // The provider is asked for by this name afterwards, in a browser by a new page.
    localStorage.setItem(storageKeys.idpEmail, this.form.username());
    try {
      if (this.platform.isNative) {
        // The await keeps a rejection inside this try; without it the way through the phone's own
        // browser would not be taken.
        await this.openTalentLMSInAppBrowser(idpId);
        return;
      }
    } catch {
      // The phone's own browser can show it as well.
    }
    try {
      // Builds a fresh address even after a failed try inside the app, with a state of its own and
      // the provider's redirect address in place of the one from OktaService.
      this.provider.leave(await buildOktaAuthorizationUrl(idpId, this.provider.redirectUri));
    } catch {
      this.provider.fail();
    }
  }

  private async openTalentLMSInAppBrowser(idpId: string): Promise<void> {
    const returnUrl = this.okta.getOktaRedirectUri();
    const page = this.signInBrowser.open(await buildOktaAuthorizationUrl(idpId, returnUrl), {
      clearcache: true,
      ...learningViewOptions,
    });
    // Each address is handed over unfiltered, together with the return address to compare it with.
    page.loadStart.subscribe(({ url }) =>
      this.signInBrowser.processIdpAuthenticationSuccess(url, returnUrl),
    );
    this.learningPage.follow(page).subscribe(() => {
      this.signInBrowser.closeAuthBrowser();
      this.form.step.set('username');
    });
    page.exit.pipe(take(1)).subscribe(() =>
      this.activity.trackActivity({
        type: CoreActivities.userAccess,
        name: CoreActivities.ssoLogin,
        des: {
          data: { action: 'TALENT_LMS_BROWSER_CLOSED', idpId },
          desConstant: 'User closed TalentLMS authentication browser',
        },
      }),
    );
  }
}

/** The identity service leads on to the learning platform, and back with a code that nobody redeems. */
async function buildOktaAuthorizationUrl(idp: string, returnUrl: string): Promise<string> {
  // The verifier is dropped as soon as its challenge is made, which works only because the code
  // stays unredeemed. 128 is the longest verifier that PKCE allows.
  const request = new URLSearchParams({
    client_id: environment.oktaClientId,
    code_challenge: await generateCodeChallenge(generateRandomString(128)),
    code_challenge_method: 'S256',
    idp,
    nonce: generateRandomString(64),
    redirect_uri: returnUrl,
    response_type: 'code',
    state: beginVisit(),
    scope: 'openid profile email',
  });
  return `${environment.oktaIssuer}/v1/authorize?${request}`;
}

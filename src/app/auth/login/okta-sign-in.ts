import { DOCUMENT, Injector, Service, afterNextRender, inject } from '@angular/core';
import type { Tokens } from '@okta/okta-auth-js/authn';
import type { EventContext, EventErrorContext } from '@okta/okta-signin-widget/classic';
import { environment } from '../../../environments/environment';
import { ActivityService } from '../../core/activity/activity-service';
import { storageKeys } from '../../core/constants/storage-keys';
import { OktaService } from '../../core/session/okta-service';
import { SharedService } from '../../core/state/shared-service';
import { TextService } from '../../core/ui/text-service';
import { LoginForm } from './login-form';
import { oktaErrorText, signInView } from './okta-errors';
import { Widget, createWidget, submitWidget, widgetPlace } from './okta-widget';
import { PasswordSignIn } from './password-sign-in';

/**
 * Signs in through the identity service's widget. The login page asks for user name and password
 * itself, and hands them over; the widget shows itself when the service wants to know more, such as
 * a second factor.
 */
@Service()
export class OktaSignIn {
  private readonly activity = inject(ActivityService);
  private readonly document = inject(DOCUMENT);
  private readonly form = inject(LoginForm);
  private readonly injector = inject(Injector);
  private readonly okta = inject(OktaService);
  private readonly passwordSignIn = inject(PasswordSignIn);
  private readonly shared = inject(SharedService);
  private readonly texts = inject(TextService);

  private widget?: Promise<Widget>;

  constructor() {
    this.form.left.subscribe(() => this.removeWidget());
  }

  /** Draws the widget, unseen at first. It takes a moment: the user is typing the password. */
  initOktaWidget(): void {
    this.widget ??= this.draw();
    // Whoever needs it then hears of a failure, and may have a network again.
    this.widget.catch(() => (this.widget = undefined));
  }

  async clickOktaSignin(): Promise<void> {
    this.shared.isLoading.set(true);
    try {
      this.initOktaWidget();
      await this.widget;
      submitWidget(this.document, this.form.username(), this.form.password());
    } catch (error) {
      this.giveUp(error);
    }
  }

  /** Leaves the widget's questions for the login page's first one. */
  goBackLogin(): void {
    // The widget's own way out, which tells the service that this sign-in is over.
    const wayOut = this.place()?.querySelector<HTMLElement>('[data-se="signout-link"]');
    if (wayOut) wayOut.click();
    else this.removeWidget();
    this.passwordSignIn.resetPassword();
  }

  private async draw(): Promise<Widget> {
    const { clientId, issuer, redirectUri, scopes } = this.okta.getOktaConfig();
    const widget = await createWidget(this.document, {
      baseUrl: environment.oktaBaseUrl.replace(/\/$/, ''),
      issuer,
      clientId,
      redirectUri,
      scopes,
      useClassicEngine: true,
      authParams: { issuer, responseType: ['code'], pkce: true, display: 'page' },
      // The page remembers user names itself, and without cookies.
      features: {
        showPasswordToggleOnSignInPage: true,
        disableAutocomplete: true,
        rememberMe: false,
      },
      language: 'en',
    });
    const isDrawn = new Promise((resolve) => widget.on('afterRender', resolve));
    widget.on('afterRender', (view: EventContext) => this.follow(view));
    widget.on('afterError', (view: EventContext, error: EventErrorContext) =>
      this.report(view, error),
    );
    widget.showSignInToGetTokens({ el: `#${widgetPlace}`, scopes }).then(
      (tokens) => this.signIn(tokens),
      (error: unknown) => this.giveUp(error),
    );
    await isDrawn;
    return widget;
  }

  /** Shows the widget for whatever the page does not ask itself. */
  private follow({ controller }: EventContext): void {
    const isShown = this.form.step() === 'widget';
    if (controller === signInView) {
      if (isShown) this.passwordSignIn.resetPassword();
    } else if (!isShown) {
      this.shared.isLoading.set(false);
      this.form.problem.set(undefined);
      this.form.step.set('widget');
      afterNextRender(() => this.place()?.querySelector<HTMLElement>('input, select')?.focus(), {
        injector: this.injector,
      });
    }
  }

  private report({ controller }: EventContext, error: EventErrorContext): void {
    this.shared.isLoading.set(false);
    const text = oktaErrorText(error, !!localStorage.getItem(storageKeys.oktaTokenStorage));
    this.activity.trackActivity({
      type: 'Authentication',
      name: 'Okta Authentication Error',
      des: {
        data: { message: this.texts.translate(text) },
        desConstant: 'Error in Okta authentication: {message}',
      },
    });
    // Its other views tell the user themselves, and let them try again.
    if (controller !== signInView) return;
    this.form.refuse(text);
    if (error.statusCode !== 401) this.removeWidget();
  }

  private async signIn(tokens: Tokens): Promise<void> {
    this.removeWidget();
    this.form.oktaLoginFlow.set(false);
    this.form.step.set('password');
    try {
      await this.okta.takeTokens(tokens);
      this.passwordSignIn.login(true);
    } catch (error) {
      this.giveUp(error);
    }
  }

  /** The user may still sign in with the password alone, for the rest of this visit. */
  private giveUp(error: unknown): void {
    console.error(error);
    this.removeWidget();
    this.form.oktaLoginFlow.set(false);
    this.form.step.set('password');
    this.shared.isLoading.set(false);
    this.form.refuse('ERROR_MESSAGES.SIGN_IN_NOT_STARTED');
  }

  private place(): HTMLElement | null {
    return this.document.getElementById(widgetPlace);
  }

  private removeWidget(): void {
    void this.widget?.then((widget) => widget.remove());
    this.widget = undefined;
  }
}

import { DOCUMENT, Injector, Service, afterNextRender, inject } from '@angular/core';
import type { Tokens } from '@okta/okta-auth-js/authn';
import type { EventContext, EventErrorContext } from '@okta/okta-signin-widget/classic';
import { environment } from '../../../environments/environment';
import { ActivityService } from '../../core/activity/activity-service';
import { storageKeys } from '../../core/constants/storage-keys';
import { OktaService } from '../../core/session/okta-service';
import { injectBusyWork } from '../../core/state/busy-overlay';
import { TextService } from '../../core/ui/text-service';
import { LoginForm } from './login-form';
import { oktaErrorText, signInView } from './okta-errors';
import { Widget, createWidget, submitWidget, widgetPlace } from './okta-widget';
import { PasswordSignIn } from './password-sign-in';

/** The widget drops what is submitted within 200 ms of the last time, without a word. */
const submitPauseMs = 250;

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
  private readonly texts = inject(TextService);
  private readonly wait = injectBusyWork();

  private widget?: Promise<Widget>;
  private submitPause?: Promise<void>;
  /**
   * Counts the widgets. A removed one may still wait for a phone or a file, and must neither sign anybody
   * in then nor tell the next person of its failure.
   */
  private turn = 0;

  constructor() {
    this.form.calledOff.subscribe(() => this.removeWidget());
  }

  /** Draws the widget, unseen at first. It takes a moment: the user is typing the password. */
  initOktaWidget(): void {
    if (this.widget) return;
    const { turn } = this;
    this.widget = this.draw();
    // Whoever needs it then hears of a failure, and may have a network again.
    this.widget.catch(() => {
      if (turn === this.turn) this.widget = undefined;
    });
  }

  async clickOktaSignin(): Promise<void> {
    this.wait.begin();
    const { turn } = this;
    try {
      this.initOktaWidget();
      await this.widget;
      await this.submitPause;
      if (turn !== this.turn) return; // The user has gone on without waiting.
      submitWidget(this.document, this.form.username(), this.form.password());
      this.submitPause = new Promise((passed) => setTimeout(passed, submitPauseMs));
    } catch (error) {
      if (turn === this.turn) this.fail(error);
    }
  }

  private async draw(): Promise<Widget> {
    const turn = this.turn;
    const whileShown =
      <T extends unknown[]>(act: (...given: T) => void) =>
      (...given: T) => {
        if (turn === this.turn) act(...given);
      };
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
    if (turn !== this.turn) return widget; // It would be drawn over the next one.
    const isDrawn = new Promise((resolve) => widget.on('afterRender', resolve));
    widget.on(
      'afterRender',
      whileShown((view: EventContext) => this.follow(view)),
    );
    widget.on(
      'afterError',
      whileShown((view: EventContext, error: EventErrorContext) => this.report(view, error)),
    );
    widget.showSignInToGetTokens({ el: `#${widgetPlace}`, scopes }).then(
      whileShown((tokens: Tokens) => void this.signIn(tokens)),
      whileShown((error: unknown) => this.fail(error)),
    );
    await isDrawn;
    return widget;
  }

  /** Shows the widget for whatever the page does not ask itself. */
  private follow({ controller }: EventContext): void {
    const isShown = this.form.step() === 'widget';
    if (controller === signInView) {
      if (isShown) this.passwordSignIn.resetPassword();
      return;
    }
    if (!isShown) {
      this.wait.end();
      this.form.problem.set(undefined);
      this.form.step.set('widget');
    }
    const firstField = `#${widgetPlace} .auth-content :is(input, select, a.button)`;
    afterNextRender(() => this.document.querySelector<HTMLElement>(firstField)?.focus(), {
      injector: this.injector,
    });
  }

  private report({ controller }: EventContext, error: EventErrorContext): void {
    this.wait.end();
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
    this.leaveWidget();
    this.wait.begin();
    const { turn } = this;
    try {
      // Its code may take long, and nothing of this sign-in may be kept for the next person.
      await this.okta.authClient();
      if (turn !== this.turn) return;
      await this.okta.takeTokens(tokens);
      if (turn !== this.turn) return;
      this.wait.end();
      this.passwordSignIn.login(true);
    } catch (error) {
      if (turn === this.turn) this.fail(error);
    }
  }

  /** The user may still sign in with the password alone, for the rest of this visit. */
  private fail(error: unknown): void {
    console.error(error);
    this.leaveWidget();
    this.form.refuse('ERROR_MESSAGES.SIGN_IN_NOT_STARTED');
  }

  /** For the rest of this visit the page signs in without it. */
  private leaveWidget(): void {
    this.removeWidget();
    this.form.oktaLoginFlow.set(false);
    if (this.form.step() === 'widget') this.form.step.set('password');
  }

  private removeWidget(): void {
    this.wait.end();
    this.widget?.then(
      (widget) => widget.remove(),
      () => undefined, // It never came.
    );
    this.widget = undefined;
    this.turn++;
  }
}

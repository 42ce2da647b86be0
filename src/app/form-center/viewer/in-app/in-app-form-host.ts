/*
 * Opens a form page in the in-app browser, dresses it at each load and reads its flags once a
 * second. The current visit ties these together: listeners and awaited answers carry the visit
 * they belong to, and do nothing once it is no longer the open one. From the flags a tick may log
 * out, leave, count down an expired session, keep a live one going or clear the form. Ending a
 * visit drops its listeners first and only then closes the session or navigates, so that late
 * events find nobody listening.
 */
import { Injectable, inject } from '@angular/core';
import { Subscription, interval } from 'rxjs';
import { BrandService } from '../../../core/config/brand-service';
import { AppConstants } from '../../../core/constants/app-constants';
import { InAppBrowser, type InAppBrowserPage } from '../../../core/device/in-app-browser';
import { PlatformInfo } from '../../../core/device/platform-info';
import { escapeHtml } from '../../../core/helpers/escape-html';
import { InAppForm } from '../../../core/session/in-app-form';
import { LogoutService } from '../../../core/session/logout-service';
import { SessionTimeout } from '../../../core/session/session-timeout';
import { SharedService } from '../../../core/state/shared-service';
import { NavController } from '../../../core/ui/nav-controller';
import { TextService } from '../../../core/ui/text-service';
import { type EmbedPage, formEmbedUrl } from '../embed-address';
import { linesAbout } from '../viewer-rules';
import { ViewerSession } from '../viewer-session';
import type { OpenForm } from '../viewer-state';
import { InAppBrowserData } from './in-app-browser-data';
import { literal } from './script-pieces';

const { saveAsDraftMaxRetry, saveAsDraftMaxRetryOffset: ticksPerAttempt } = AppConstants;
const pollIntervalMs = 1000;
/** A page that is just changing never answers a script. */
const answerTimeoutMs = 900;

/** One form page in the in-app browser. */
interface Visit {
  browser: InAppBrowserPage;
  scripts: InAppBrowserData;
  page: EmbedPage;
  /** The ticks that are left for saving a draft once the session has expired. */
  budget: number;
}

/** Shows a form in the phone's in-app browser, and polls what the user does there. */
@Injectable()
export class InAppFormHost {
  private readonly brand = inject(BrandService);
  private readonly inAppBrowser = inject(InAppBrowser);
  private readonly inAppForm = inject(InAppForm);
  private readonly logout = inject(LogoutService);
  private readonly navigation = inject(NavController);
  private readonly platform = inject(PlatformInfo);
  private readonly shared = inject(SharedService);
  private readonly texts = inject(TextService);
  private readonly timeout = inject(SessionTimeout);

  /**
   * Undefined while no page is open. It is compared by identity, so opening the same form again
   * still makes a different visit.
   */
  private visit?: Visit;
  private listeners = new Subscription();
  /** Waits for the user's answer in the page. */
  private answerLeaving?: (leaves: boolean) => void;

  constructor() {
    inject(ViewerSession).ended.subscribe(() => {
      // The idle watch has stopped, so nothing else would end a session that has expired.
      if (this.visit && this.isExpired()) this.endSession(false);
      this.stop();
    });
  }

  open(
    open: OpenForm,
    page: EmbedPage,
    isFormViewFrame: boolean,
    on: { loaded(): void; failed(): void },
  ): void {
    // Ends the former visit before a new browser exists, so that neither its listeners nor its
    // open question can act on the new page.
    this.stop();
    const browser = this.openBrowser(formEmbedUrl(page));
    if (!browser) return on.failed();
    const scripts = new InAppBrowserData(isFormViewFrame);
    // The page lies over the app's own notice.
    const awaitsOthers = isFormViewFrame && open.formStatus === AppConstants.formPendingStatus;
    const notice = awaitsOthers && this.texts.translate('MESSAGES.FORM_AWAITS_OTHERS');
    const about = linesAbout(open, true).map(
      ({ label, text }) => `${this.texts.translate(label)}: ${escapeHtml(text)}`,
    );
    // The budget counts polls, not attempts: 3 attempts of 10 ticks each would give 30.
    const visit = { browser, scripts, page, budget: saveAsDraftMaxRetry * ticksPerAttempt };
    const { cssData, executeScript } = scripts.inAppBrowserExec({
      pageHeading: open.formName,
      message: [notice, ...about].filter(Boolean).join('<br>'),
      isFormViewFrame,
      exitConfirm: !isFormViewFrame,
      clearButtonHide: isFormViewFrame,
      isAndroid: this.platform.is('android'),
      hasHeaderImage: !this.brand.brandConfig()?.hidesFormHeaderImage,
      labels: {
        logoutLabel: this.texts.translate('MENU.LOGOUT'),
        continueSessionLabel: this.texts.translate('LABELS.CONTINUE_SESSION'),
      },
    });
    // The visit and the shared browser are set together and before any listener, because a visit
    // counts as open only while both agree.
    this.visit = visit;
    this.shared.browser.set(browser);
    this.inAppForm.inAppBrowserData.set(scripts);

    let isFirstLoad = true;
    // Runs at every load, since clearing the form loads the page anew and loses all that was
    // added. Only the first load is checked for a form.
    const dress = async () => {
      on.loaded();
      void browser.insertCss({ code: cssData });
      void browser.executeScript(executeScript);
      // After the session has expired the flag is left alone, so that a draft saved just before
      // this load can still be found by the next poll.
      if (!this.isExpired()) void browser.executeScript(scripts.resetSaveAsDraftOnSessionTimeOut);
      if (!isFirstLoad) return;
      isFirstLoad = false;
      // The page of a server's error loads like any other.
      if ((await browser.executeScript(scripts.hasForm)) === false) this.close(visit, on.failed);
    };
    // A subscription that has been unsubscribed cancels at once whatever is added to it, so each
    // visit needs a new one.
    this.listeners = new Subscription();
    this.listeners.add(browser.loadStop.subscribe(() => void dress()));
    this.listeners.add(browser.loadError.subscribe(() => this.close(visit, on.failed)));
    this.listeners.add(browser.exit.subscribe(() => this.leave(visit)));
    this.listeners.add(interval(pollIntervalMs).subscribe(() => void this.poll(visit)));
  }

  restoreDraftButton(): void {
    const { visit } = this;
    if (visit && this.isOpen(visit)) {
      void visit.browser.executeScript(visit.scripts.setSavAsDraftButtonValue);
      void visit.browser.executeScript(visit.scripts.forgetSavedAnswers);
    }
  }

  /** Only the page knows whether it holds unsaved answers, and it covers the app's own dialogs. */
  mayHoldAnswers(): boolean {
    return !!this.visit && !this.visit.scripts.isReadOnly && this.isOpen(this.visit);
  }

  /** Presses the page's Back, which asks if need be. */
  async askToLeave(): Promise<boolean> {
    const { visit } = this;
    if (!visit) return true;
    // The page asks one question at a time.
    this.endQuestion(false);
    // The resolver is stored before Back is pressed, because a poll may bring the answer while the
    // script is still being waited for.
    const answer = new Promise<boolean>((resolve) => (this.answerLeaving = resolve));
    // A page without the button, or one that doesn't answer in time, can't ask the user, so this
    // counts as leaving.
    if (!(await this.read(visit, visit.scripts.goBack))) this.endQuestion(true);
    return answer;
  }

  private openBrowser(url: string): InAppBrowserPage | undefined {
    try {
      return this.inAppBrowser.open(url, { location: false, toolbar: false, zoom: false });
    } catch {
      return undefined;
    }
  }

  /**
   * Gives undefined when the time is up, which equals none of the flag values that the callers
   * compare with. The script itself isn't cancelled.
   */
  private read({ browser }: Visit, script: string): Promise<unknown> {
    return Promise.race([
      browser.executeScript(script),
      new Promise((resolve) => setTimeout(resolve, answerTimeoutMs)),
    ]);
  }

  private async poll(visit: Visit): Promise<void> {
    // The browser was closed or replaced elsewhere in the app. An expired session still has to be
    // ended.
    if (!this.isOpen(visit)) return this.isExpired() ? this.endSession(false) : this.stop();
    const { browser, scripts } = visit;
    const isExpired = this.isExpired();
    // Kept from before the reads, to tell later whether the answer that was read belongs to this
    // question or to a newer one.
    const question = this.answerLeaving;
    // The reads run side by side, so a tick waits for about one time limit at most, not for five
    // in a row. The draft's flag is read only after expiry.
    const [sessionClear, forceLogout, closeButton, clearForm, draft] = await Promise.all([
      this.read(visit, scripts.getSessionClear),
      this.read(visit, scripts.getForceLogout),
      this.read(visit, scripts.getCloseButton),
      this.read(visit, scripts.getClearForm),
      isExpired && this.read(visit, scripts.getSaveAsDraftOnSessionTimeOut),
    ]);
    // The visit may have ended during the wait, and its flags must not act on what has followed.
    if (!this.isOpen(visit)) return;

    if (closeButton === 'stay') {
      void browser.executeScript(scripts.forgetStaying);
      // Not one that was put while the page was read.
      if (question === this.answerLeaving) this.endQuestion(false);
    }
    // A saved draft comes before everything else. Logging out and closing come before the
    // countdown, so the user can still choose them after expiry.
    if (draft === '1') return this.endSession(true);
    if (forceLogout === 'true') {
      this.stop();
      void this.logout.forceLogout('');
    } else if (closeButton === 'close') {
      void browser.executeScript(scripts.setCloseButton);
      this.leave(visit);
    } else if (isExpired) {
      this.countDown(visit);
    } else {
      // Expiry is asked again because the session may have run out during the reads, and a tap
      // from before must not restart it. The flag is then put back, so that one tap counts once.
      if (sessionClear === 'true' && !this.isExpired()) {
        void browser.executeScript(scripts.setSessionClear);
        this.timeout.resetSessionTimeout();
      }
      if (clearForm === 'true') this.clearFormInBrowser(visit);
    }
  }

  private leave(visit: Visit): void {
    // While a question is open, whoever asked it decides what happens next, so the answer is
    // passed on and nothing is closed here.
    if (this.answerLeaving) this.endQuestion(true);
    else this.close(visit);
  }

  private endQuestion(leaves: boolean): void {
    // Without an open question this does nothing, and a second call finds the resolver gone.
    this.answerLeaving?.(leaves);
    this.answerLeaving = undefined;
  }

  /**
   * With 10 ticks per attempt and a budget of 30, the tenth tick leaves 20 and starts a save with
   * 2 attempts left, the next ones follow at 10 and 0, and the tick after that ends the session
   * without a draft.
   */
  private countDown(visit: Visit): void {
    if (visit.budget === 0) return this.endSession(false);
    visit.budget--;
    if (visit.budget % ticksPerAttempt === 0) {
      this.timeout.executeSaveAsDraft(visit.budget / ticksPerAttempt);
    }
  }

  private clearFormInBrowser({ browser, scripts, page }: Visit): void {
    const address = literal(formEmbedUrl(page, true));
    // The request is reset in the same script, before the page goes, or the next poll could clear
    // the form again. Replacing the address adds no step to the history.
    void browser.executeScript(`${scripts.resetClearForm} location.replace(${address});`);
  }

  /** The page has gone without a completion. What the app closed itself is no longer open. */
  private close(visit: Visit, then = () => this.navigation.back()): void {
    if (!this.isOpen(visit)) return;
    // An expired session takes its own way out, and the given continuation isn't called.
    if (this.isExpired()) return this.endSession(false);
    this.stop();
    this.inAppForm.closeInAppSession();
    then();
  }

  private endSession(isDraftSaved: boolean): void {
    this.stop();
    this.timeout.closeInAppOnSessionTimeout(isDraftSaved);
  }

  /**
   * Other code can change the shared browser, so holding the visit alone doesn't prove that its
   * page is still there.
   */
  private isOpen(visit: Visit): boolean {
    return this.visit === visit && this.shared.browser() === visit.browser;
  }

  private isExpired(): boolean {
    return this.timeout.sessionTimedOutInInappBrowser();
  }

  /**
   * Calling this again changes nothing. The question is answered last, when the visit is already
   * gone, so an asker that goes on finds no page open.
   */
  private stop(): void {
    this.listeners.unsubscribe();
    this.visit = undefined;
    this.endQuestion(true);
  }
}

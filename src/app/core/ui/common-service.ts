import { DOCUMENT, Service, inject } from '@angular/core';
import { Observable, of } from 'rxjs';
import { StartConstants } from '../constants/start-constants';
import { Page, Pages } from '../helpers/pages';
import { type Attempt, Attempts } from './attempts';
import type { Overlay, OverlayKit, ToastOptions } from './overlay-kit';
import { OverlayLoader } from './overlay-loader';
import { isSuccess, readingTimeMs } from './message-rules';
import { NavController } from './nav-controller';
import { Notices } from './notices';
import { TextParams, TextService } from './text-service';

/** Header and message are translation keys or finished texts; the message may carry markup. */
export interface Warning {
  header?: string;
  message?: string;
}

export interface MessageOptions {
  /** For a text without a key, or one whose key is in another group than its meaning. */
  isFailure?: boolean;
  /** Closes a failure too, and never before it could be read. */
  autoDismissTimeOut?: number;
  /** By this id `dismissPopover` finds it. */
  id?: string;
  params?: TextParams;
  /** For what has failed elsewhere: a button that leads there. */
  way?: { text: string; follow: () => void };
  /** What the message is about, if an answer was awaited meanwhile. */
  attempt?: Attempt;
}

export interface ActionButton {
  label: string;
  icon: string;
  permission: boolean;
}

/**
 * Talks to the user: messages, alerts and toasts, and small moves on the page. That of a page which
 * has been left closes nothing, and only tells what has failed.
 */
@Service()
export class CommonService {
  private readonly attempts = inject(Attempts);
  private readonly document = inject(DOCUMENT);
  private readonly loader = inject(OverlayLoader);
  private readonly navCtrl = inject(NavController);
  private readonly notices = inject(Notices);
  private readonly page = inject(Page, { optional: true });
  private readonly pages = inject(Pages);
  private readonly texts = inject(TextService);

  get showToastMessageCount(): number {
    return this.notices.messageCount;
  }

  /** A key gives its text, a list of keys a record of their texts. */
  getTranslateData(key: string): string;
  getTranslateData(keys: readonly string[]): Record<string, string>;
  getTranslateData(key: string | readonly string[]): string | Record<string, string> {
    if (typeof key === 'string') return this.texts.translate(key);
    return Object.fromEntries(key.map((each) => [each, this.texts.translate(each)]));
  }

  getTranslateDataWithParam(key: string, params: TextParams): string {
    return this.texts.translate(key, params);
  }

  getTranslateDataPipe(key: string, params?: TextParams): Observable<string> {
    return of(this.texts.translate(key, params));
  }

  /** Fetches what overlays need. Called while there is a network: its loss is told by an overlay. */
  preloadOverlays(): Promise<OverlayKit> {
    return this.loader.load();
  }

  /**
   * Tells something without taking focus or taps from the page: a translation key or a finished text,
   * markup allowed. Good news closes by itself once it could be read; a failure stays as long as it
   * is true, see `MessageBoard`. Once the page has been left on which something was tried, a failure
   * is told with the page's name, and good news isn't told.
   */
  showMessage(text: string, options: MessageOptions = {}): void {
    const { id = 'common-message', isFailure = !isSuccess(text), params } = options;
    const way = options.way && { ...options.way, text: this.texts.translate(options.way.text) };
    const current = this.attempts.current();
    const attempt = options.attempt ?? { ...current, page: this.page ?? current.page };
    const { page, control } = attempt;
    // Services for the whole app may speak while they lead to another page.
    const isLate = !!(options.attempt ?? this.page) && page.isLeft();
    if ((isLate && !isFailure) || this.attempts.isOver(attempt)) return;
    const told = this.texts.translate(text, params);
    const message = isLate && page.name ? `<b>${page.name}</b><br>${told}` : told;
    const shownMs = Math.max(readingTimeMs(message), options.autoDismissTimeOut ?? 0);
    const closesAfterMs = isFailure && !options.autoDismissTimeOut ? undefined : shownMs;
    this.notices.showMessage({
      id,
      message,
      closesAfterMs,
      isSuccess: !isFailure,
      way,
      // No button of this page tries again what has failed elsewhere.
      control: way ? undefined : control,
      isElsewhere: isLate || !!way,
    });
  }

  /** Whoever repeats a message by itself looks here first. */
  isMessageOpen(id: string): boolean {
    return this.notices.isMessageOpen(id);
  }

  /** Tells what has to be read before anything else. False if it was closed unread, as by a sign-out. */
  async showWarningAlert({ header, message = '' }: Warning): Promise<boolean> {
    if (this.page?.isGone()) {
      this.showMessage(message, { isFailure: true });
      return true;
    }
    const kit = await this.loader.load();
    let isRead = false;
    await kit.showAlert({
      message: withIcon(this.texts.translate(header), this.texts.translate(message)),
      cssClass: 'common-alert',
      mode: 'md',
      backdropDismiss: false,
      buttons: [
        {
          text: this.texts.translate('BUTTONS.CLOSE'),
          cssClass: 'alert-ok full-width',
          handler: () => void (isRead = true),
        },
      ],
    });
    return isRead;
  }

  /**
   * Says a word by the way. What has failed is a message: a toast goes before everybody has read it.
   * Toasts wait for each other.
   */
  showToast(options: ToastOptions & { color?: 'success' | 'warning' | 'primary' | 'dark' }): void {
    if (!this.page?.isLeft()) this.notices.showToast(this.asToast(options));
  }

  notifySearchFilterApplied(show = false): void {
    const toast = this.asToast({
      color: 'primary',
      // At the top it would lie over the menu and the filter itself until it is closed.
      position: 'bottom',
      icon: 'information-circle',
      message: `<b>${this.texts.translate('MESSAGES.SEARCH_FILTER_APPLIED_INFO')}</b>`,
      buttons: [
        {
          icon: 'close',
          role: 'cancel',
          htmlAttributes: { 'aria-label': this.texts.translate('BUTTONS.CLOSE') },
        },
      ],
    });
    this.notices.showLastingToast(
      'notify-search-filter-applied',
      show && !this.page?.isLeft() ? toast : undefined,
    );
  }

  /** Every open alert, busy sign and modal, or only those with the id. */
  closeAllAlert(id?: string): void {
    this.dismissAll('ion-alert, ion-loading, ion-modal', id);
  }

  /** All that lies over the pages, and the toasts that wait for their turn. */
  closeEverything(): void {
    this.notices.dropToasts();
    void this.loader.loading?.then((kit) => kit.dropQuestions());
    this.closeAllAlert();
    this.dismissPopover();
    this.onBoard((messages) => messages.closeAll());
    this.dismissAll('ion-action-sheet, ion-toast');
  }

  closeAllAlertExcept(id: string): void {
    this.dismissAll(`ion-alert:not(#${id}), ion-loading, ion-modal`);
  }

  /** Messages too, but for the failures that nobody has tapped away yet; those only by their id. */
  dismissPopover(id?: string): void {
    this.dismissAll('ion-popover', id);
    this.onBoard((messages) => messages.close(id));
  }

  dismissToast(id?: string): void {
    this.notices.dismissToast(id);
  }

  dismissModal(): void {
    this.dismissAll('ion-modal');
  }

  redirectToPage(path: string, state?: object): void {
    this.leadFromPage();
    void this.navCtrl.navigateBack(path, { state });
  }

  /** For a page that lacks what it needs: the way back must not lead to it again. */
  redirectPage(path: string): void {
    this.leadFromPage();
    void this.navCtrl.navigateRoot(path, { replaceUrl: true });
  }

  /** Waits until what was just added has its place on the page. */
  scrollToView(id = 'content-bottom'): void {
    setTimeout(() => {
      this.document
        .getElementById(id)
        ?.scrollIntoView({ behavior: 'smooth', block: 'center', inline: 'center' });
    }, 300);
  }

  /** Runs a form page of the forms server unseen. Frames are dear, so none waits for that. */
  renderIframe(markup: string): void {
    const frame = this.document.createElement('iframe');
    frame.setAttribute('sandbox', 'allow-scripts allow-forms allow-modals');
    Object.assign(frame, { id: 'open-form-headless', hidden: true, srcdoc: markup });
    frame.addEventListener('load', () => frame.remove());
    this.document.body.append(frame);
  }

  setActionButton(label: string, icon: string, permission = true): ActionButton {
    return { label, icon, permission };
  }

  /** The kind of icon that stands for a file. */
  getFileType(mime: string): 'pngimage' | 'jpgimage' | 'excel' | 'pdf' | 'word' {
    const { extToMimes, jpegMimes, excelMimes, mimePdf } = StartConstants;
    const isOneOf = (mimes: readonly string[]) => mimes.includes(mime);
    if (mime === extToMimes.png) return 'pngimage';
    if (isOneOf(jpegMimes)) return 'jpgimage';
    if (isOneOf(excelMimes)) return 'excel';
    return isOneOf(mimePdf) ? 'pdf' : 'word';
  }

  /** Services for the whole app lead on behalf of the page that has asked them. */
  private leadFromPage(): void {
    if (!this.page) this.pages.lead();
  }

  private asToast(options: ToastOptions): ToastOptions {
    return {
      position: 'top',
      duration: 2000,
      id: 'common-toast',
      color: 'success',
      ...options,
      header: this.texts.translate(options.header),
      message: this.texts.translate(options.message),
    };
  }

  /** Without the kit there are no messages yet. */
  private onBoard(change: (messages: OverlayKit['messages']) => void): void {
    if (this.page?.isLeft()) return;
    void this.loader.loading?.then((kit) => change(kit.messages)).catch(() => undefined);
  }

  private dismissAll(selector: string, id?: string): void {
    if (this.page?.isLeft()) return;
    for (const element of this.document.querySelectorAll(selector)) {
      if (!id || element.id === id) void (element as unknown as Partial<Overlay>).dismiss?.();
    }
  }
}

function withIcon(header: string, message: string): string {
  return (
    '<div class="alert-icon"><ion-icon aria-hidden="true" name="alert-circle-outline" ' +
    `style="color: #ffcc00; font-size: 64px"></ion-icon></div>${header && `<h2>${header}</h2>`}${message}`
  );
}

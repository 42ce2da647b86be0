import { Service, inject } from '@angular/core';
import { AlertController } from '@ionic/angular/alert-controller';
import { ModalController } from '@ionic/angular/modal-controller';
import { PopoverController } from '@ionic/angular/popover-controller';
import { ToastController } from '@ionic/angular/toast-controller';
import { IonicSafeString } from '@ionic/core/components';
import { addIcons } from 'ionicons';
import { alertCircleOutline, close, informationCircle } from 'ionicons/icons';
import { Pages } from '../helpers/pages';
import { keepAboveFoot } from './above-foot';
import { AlertQueue } from './alert-queue';
import { focusableIfLong } from './dialog-attributes';
import { MessageBoard } from './message-board';
import { sanitiseMarkup } from './sanitise-markup';
import { Typing } from './typing';

type WithMarkup<Options> = Omit<NonNullable<Options>, 'message'> & { message?: string };

export type AlertOptions = WithMarkup<Parameters<AlertController['create']>[0]>;
export type ModalOptions = Parameters<ModalController['create']>[0];
export type PopoverOptions = Parameters<PopoverController['create']>[0];
export type ToastOptions = WithMarkup<Parameters<ToastController['create']>[0]>;

/** The part of an overlay that its owner needs. */
export interface Overlay {
  present(): Promise<void>;
  dismiss(): Promise<boolean>;
  onWillDismiss(): Promise<unknown>;
  onDidDismiss(): Promise<unknown>;
}

/**
 * Makes what lies over the pages. Texts may carry markup from servers and other users, so each passes
 * the sanitiser here. Load it through `OverlayLoader`: nothing of it is needed to draw the first
 * screen.
 */
@Service()
export class OverlayKit {
  readonly messages = inject(MessageBoard);

  private readonly alerts = inject(AlertController);
  // A provider of them would bring the kit's modals and popovers into the first load.
  private readonly modals = new ModalController();
  private readonly popovers = new PopoverController();
  private readonly pages = inject(Pages);
  private readonly queue = inject(AlertQueue);
  private readonly toasts = inject(ToastController);
  private readonly typing = inject(Typing);

  constructor() {
    addIcons({ alertCircleOutline, close, informationCircle });
  }

  /** In its turn, and over once it begins to close. An urgent one opens at once. */
  showAlert(options: AlertOptions, isUrgent = false): Promise<void> {
    return this.queue.show({
      id: options.id,
      text: `${options.header} ${options.message}`,
      create: () => this.alert(options),
      isNotice: options.buttons?.length === 1,
      isUrgent,
    });
  }

  /** Also one that still waits for its turn. */
  withdrawAlert(id: string): void {
    this.queue.withdraw(id);
  }

  /** Those that still wait are not asked any more. */
  dropQuestions(): void {
    this.queue.dropQuestions();
  }

  async alert(options: AlertOptions): Promise<Overlay> {
    const alert = await this.alerts.create({ ...options, message: safe(options.message) });
    alert.addEventListener('ionAlertWillPresent', () => nameByMessage(alert));
    alert.addEventListener('ionAlertDidPresent', () => focusableIfLong(alert, '.alert-message'));
    return this.typing.spare(alert);
  }

  async toast(options: ToastOptions): Promise<Overlay> {
    const toast = await this.toasts.create({
      ...options,
      message: safe(options.message),
      // The kit takes toasts, and so their buttons, out of the way of the Tab key.
      htmlAttributes: { ...options.htmlAttributes, tabindex: undefined },
    });
    if (options.duration === 0) keepAboveFoot(toast);
    return toast;
  }

  async modal(options: ModalOptions): Promise<HTMLIonModalElement> {
    const { injector } = this.pages.current;
    return this.typing.spare(await this.modals.create({ injector, ...options }));
  }

  async popover(options: PopoverOptions): Promise<HTMLIonPopoverElement> {
    const { injector } = this.pages.current;
    return this.typing.spare(await this.popovers.create({ injector, ...options }));
  }

  async closeModal(result?: unknown, id?: string): Promise<void> {
    await this.modals.dismiss(result, undefined, id).catch(() => undefined);
  }

  async closePopover(result?: unknown, id?: string): Promise<void> {
    await this.popovers.dismiss(result, undefined, id).catch(() => undefined);
  }
}

/** The kit names an alert by its header alone. */
function nameByMessage(alert: HTMLIonAlertElement): void {
  if (alert.header || alert.subHeader) return;
  const text = alert.querySelector('.alert-message h2') ?? alert.querySelector('.alert-message');
  alert.querySelector('.alert-wrapper')?.setAttribute('aria-label', text?.textContent ?? '');
}

/** The style is spelt out because a toast's shadow root keeps the theme's class from it. */
function safe(markup: string | undefined): IonicSafeString {
  return new IonicSafeString(
    markup
      ? `<div class="outside-markup" style="contain: paint">${sanitiseMarkup(markup)}</div>`
      : '',
  );
}

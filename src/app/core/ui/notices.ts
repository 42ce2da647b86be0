import { DOCUMENT, Service, inject } from '@angular/core';
import { takeUntilDestroyed } from '@angular/core/rxjs-interop';
import { NavigationStart, Router } from '@angular/router';
import { filter } from 'rxjs';
import type { BoardMessage } from './message-board';
import type { Overlay, ToastOptions } from './overlay-kit';
import { OverlayLoader } from './overlay-loader';

/** What the user is told while the page stays usable: messages, and one toast after the other. */
@Service()
export class Notices {
  private readonly document = inject(DOCUMENT);
  private readonly loader = inject(OverlayLoader);

  /** The ids of the messages on screen. */
  private readonly openMessages: string[] = [];
  private readonly toastQueue: ToastOptions[] = [];
  private isToastPresent = false;
  /** The one that stays; an earlier one may be waiting in the queue. */
  private lasting?: ToastOptions;

  get messageCount(): number {
    return this.openMessages.length;
  }

  constructor() {
    inject(Router)
      .events.pipe(
        filter((event) => event instanceof NavigationStart),
        takeUntilDestroyed(),
      )
      .subscribe(() => {
        this.dismissToast();
        // One that is yet to show would be about the page before.
        this.lasting = undefined;
      });
  }

  showMessage(message: BoardMessage): void {
    const { id } = message;
    this.openMessages.push(id);
    void this.loader
      .load()
      .then(({ messages }) => messages.show(message))
      .finally(() => this.openMessages.splice(this.openMessages.indexOf(id), 1));
  }

  isMessageOpen(id: string): boolean {
    return this.openMessages.includes(id);
  }

  showToast(toast: ToastOptions): void {
    this.toastQueue.push(toast);
    if (!this.isToastPresent) void this.presentNextToast();
  }

  /** It stays until there is another one, or none. */
  showLastingToast(id: string, toast?: ToastOptions): void {
    this.dismissToast(id);
    this.lasting = toast && { ...toast, id, duration: 0 };
    if (this.lasting) this.showToast(this.lasting);
  }

  dismissToast(id?: string): void {
    for (const toast of this.document.querySelectorAll('ion-toast'))
      if (!id || toast.id === id) void (toast as unknown as Partial<Overlay>).dismiss?.();
  }

  /** Those that wait for their turn. */
  dropToasts(): void {
    this.toastQueue.length = 0;
  }

  private async presentNextToast(): Promise<void> {
    const options = this.toastQueue.shift();
    this.isToastPresent = options !== undefined;
    if (!options) return;
    const isLasting = options.duration === 0;
    const isTakenBack = () => isLasting && options !== this.lasting;
    try {
      const kit = await this.loader.load();
      if (isTakenBack()) return;
      const toast = await kit.toast(options);
      await toast.present();
      if (isTakenBack()) void toast.dismiss();
      // It must not hold back what waits behind it, which shows above it.
      if (!isLasting) await toast.onDidDismiss();
    } finally {
      void this.presentNextToast();
    }
  }
}

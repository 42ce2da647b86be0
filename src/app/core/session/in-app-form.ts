import { Service, inject, signal } from '@angular/core';
import { SharedService } from '../state/shared-service';

/** By these scripts the app speaks with the form page; the form viewer knows what the page understands. */
export interface InAppFormScripts {
  /** Nobody fills it in, so there is no draft to save. */
  isReadOnly: boolean;
  /** Presses the page's own control. */
  triggerSaveAsDraft: string;
  /** Marks a draft as asked for; the page marks it as saved. */
  setSaveAsDraftOnSessionTimeOut: string;
  /** These four are missing where nobody can call: the address of a style sheet for the notice of a
   * call, the scripts that read and forget which of its buttons was pressed, and one that hides it. */
  videoCallPopCustomStyle?: string;
  getVideoCallButton?: string;
  setVideoCallButton?: string;
  hideVideoCallNotice?: string;
  /** Shows a message over the page. */
  addonScript(popup: { message: string; from: string }): string;
}

/** The form that is open over the app in a browser view of its own, on phones. */
@Service()
export class InAppForm {
  private readonly shared = inject(SharedService);

  /** Held by the form viewer while its page is open. */
  readonly inAppBrowserData = signal<InAppFormScripts | undefined>(undefined);

  inAppBrowserExecuteAddOnScript(popup: { message: string; from: string }): void {
    const scripts = this.inAppBrowserData();
    if (scripts) this.run(scripts.addonScript(popup));
  }

  askForDraft(): void {
    const scripts = this.inAppBrowserData();
    if (!scripts) return;
    // In this order, or a page that saves at once would have its answer overwritten.
    this.run(scripts.setSaveAsDraftOnSessionTimeOut);
    this.run(scripts.triggerSaveAsDraft);
  }

  closeInAppSession(): void {
    const browser = this.shared.browser();
    this.shared.browser.set(undefined);
    this.inAppBrowserData.set(undefined);
    try {
      browser?.close();
    } catch {
      // Closed already, by the user or the phone.
    }
  }

  private run(script: string): void {
    // A page that is just being left runs nothing, and then nothing is lost.
    this.shared
      .browser()
      ?.executeScript(script)
      .catch(() => undefined);
  }
}

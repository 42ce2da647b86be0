/*
 * Exercises two services of the app through small pages of buttons and outputs. Documents asks
 * FileActions to present a document, either to view or to keep, and writes out the viewer's type
 * and address when the callback delivers them. Captcha renders a widget into its own element,
 * shows the token it answers with, and can reset it. Each keeps its result in a signal, so an
 * answer that comes later still reaches the page.
 */
import { Component, inject, signal } from '@angular/core';
import { environment } from '../../../src/environments/environment';
import { CaptchaService } from '../../../src/app/core/captcha/captcha-service';
import { FileSource } from '../../../src/app/core/constants/app-constants';
import { FileActions, ViewerProps } from '../../../src/app/core/files/file-actions';
import { AppLoader } from '../../../src/app/shell/app-loader';
import type { GalleryStates } from '../state';

/** Documents as a message shows them; the number is the document's own. */
@Component({
  imports: [AppLoader],
  template: `
    <app-loader />
    @for (id of [3001, 3002, 9999]; track id) {
      <button type="button" (click)="present(id, false)">View {{ id }}</button>
      <button type="button" (click)="present(id, true)">Keep {{ id }}</button>
    }
    @if (viewer(); as viewer) {
      <output>{{ viewer.type }} {{ viewer.url }}</output>
    }
  `,
  // Toasts lie over the top of the page.
  styles: ':host { display: block; padding-top: 160px; }',
})
class Documents {
  private readonly files = inject(FileActions);
  protected readonly viewer = signal<ViewerProps | undefined>(undefined);

  protected present(id: number, isDownloadDoc: boolean): void {
    // The id becomes a file name after the base address: 3001 asks for 3001.json.
    const url = `${environment.cmisApiBaseUrl}${id}.json`;
    const source = FileSource.CMIS;
    // The viewer's properties arrive through the callback. Where it is not called, the page keeps
    // the output of the previous document, or none at all.
    void this.files.presentDocument({ url, source, isDownloadDoc }, (viewer) =>
      this.viewer.set(viewer),
    );
  }
}

@Component({
  template: `
    <div id="captcha"></div>
    <output>{{ answer() }}</output>
    <button type="button" (click)="reset()">Reset</button>
  `,
})
class Captcha {
  private readonly captcha = inject(CaptchaService);
  protected readonly answer = signal('');
  /**
   * Undefined until renderCaptcha has resolved. The number is needed to reset this widget and no
   * other.
   */
  private widget?: number;

  constructor() {
    // This runs before the template has put the captcha element on the page, so renderCaptcha can
    // find its container only after some wait.
    void this.show();
  }

  protected reset(): void {
    // Compared with undefined rather than tested for truth, since 0 is a number a widget may have.
    // A click before the widget is ready does nothing.
    if (this.widget !== undefined) this.captcha.resetCaptcha(this.widget);
  }

  private async show(): Promise<void> {
    this.widget = await this.captcha.renderCaptcha({
      containerId: 'captcha',
      callback: (token) => this.answer.set(token),
    });
  }
}

export const states: GalleryStates = {
  documents: { component: Documents },
  captcha: { component: Captcha },
};

import { Component, computed, inject, input } from '@angular/core';
import { DomSanitizer } from '@angular/platform-browser';
import { PopoverController } from '@ionic/angular/popover-controller';
import { sanitiseMarkup } from './sanitise-markup';

/** A message in the middle of the screen; a tap on it closes it. */
@Component({
  selector: 'app-common-message',
  template: `<div id="common-message-text" role="alert" tabindex="0" [innerHTML]="markup()"></div>`,
  styles: `
    :host {
      display: block;
      padding: 20px 24px;
      overflow-wrap: anywhere;
      text-align: center;
      cursor: pointer;
    }
    div {
      outline: none;
    }
  `,
  host: { '(click)': 'close()' },
})
export class CommonMessageComponent {
  readonly message = input('');

  private readonly popovers = inject(PopoverController);
  private readonly sanitizer = inject(DomSanitizer);

  protected readonly markup = computed(() =>
    this.sanitizer.bypassSecurityTrustHtml(sanitiseMarkup(this.message())),
  );

  protected close(): void {
    void this.popovers.dismiss();
  }
}

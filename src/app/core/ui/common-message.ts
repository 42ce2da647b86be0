import { Component, inject, input } from '@angular/core';
import { OutsideMarkup } from './outside-markup';
import { PopoverController } from './popover-controller';

/** A message in the middle of the screen; a tap on it closes it. */
@Component({
  selector: 'app-common-message',
  imports: [OutsideMarkup],
  template: `<app-outside-markup
    id="common-message-text"
    role="alert"
    tabindex="0"
    [markup]="message()"
  />`,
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

  protected close(): void {
    void this.popovers.dismiss();
  }
}

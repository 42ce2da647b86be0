import { Component, input, output } from '@angular/core';
import { OutsideMarkup } from './outside-markup';
import { TranslatePipe } from './translate-pipe';

/** A message over the page, which stays usable. A tap on the message closes it. */
@Component({
  selector: 'app-common-message',
  imports: [OutsideMarkup, TranslatePipe],
  template: `
    <app-outside-markup id="common-message-text" role="alert" [markup]="message()" />
    @if (way(); as way) {
      <button class="way" type="button" (click)="way.follow()">{{ way.text }}</button>
    }
    <button
      class="dismiss"
      type="button"
      [attr.aria-label]="'BUTTONS.DISMISS' | translate"
    ></button>
  `,
  styleUrl: './common-message.scss',
  host: {
    class: 'common-message',
    '[class.good]': 'isGood()',
    '(click)': 'closed.emit()',
    // A tap must not take the cursor out of its field.
    '(mousedown)': '$event.preventDefault()',
  },
})
export class CommonMessageComponent {
  readonly message = input('');
  readonly isGood = input(false);
  readonly way = input<{ text: string; follow: () => void }>();
  readonly closed = output();
}

/*
 * Shows the action button below thirty rows, enough to make the page scroll. The wrapper takes the
 * button's configuration as its own input and passes the click on as its own output, because the
 * gallery sets inputs and records outputs on the component it creates, not on the children of that
 * component. The states differ only in the configuration.
 */
import { Component, input, output } from '@angular/core';
import {
  ActionButtonComponent,
  ActionButtonConfig,
} from '../../../src/app/shared-ui/action-button/action-button-component';
import type { GalleryStates } from '../state';

/** The button at the end of a list that is longer than the window. */
@Component({
  imports: [ActionButtonComponent],
  template: `
    <div class="page">
      @for (row of rows; track row) {
        <p>Form {{ row }}</p>
      }
      <app-action-button [button]="button()" (buttonClick)="buttonClick.emit()" />
    </div>
  `,
  styles: `
    .page {
      max-width: 960px;
      margin: 0 auto;
      padding: 0 16px;
    }
    p {
      margin: 0;
      padding: 16px;
      border-bottom: 1px solid var(--vorabel-line);
      background: var(--vorabel-card);
    }
  `,
})
class PageWithButton {
  readonly button = input<ActionButtonConfig>({});
  readonly buttonClick = output<void>();
  /**
   * Gives 1 to 30. The numbers are unique, as tracking by the row itself needs.
   */
  protected readonly rows = Array.from({ length: 30 }, (_, index) => index + 1);
}

const component = PageWithButton;
/**
 * Shared by two states: bar uses it as it is, and floating spreads it into a new object with
 * buttonType added, so bar keeps its plain button.
 */
const button = { label: 'Send forms', icon: 'send-forms.png', permission: true };

export const states: GalleryStates = {
  bar: { component, inputs: { button } },
  'request-signature': {
    component,
    inputs: {
      button: { label: 'Request a signature', icon: 'request-signature.png', permission: true },
    },
  },
  'new-chat': { component, inputs: { button: { type: 'new-chat' } } },
  floating: { component, inputs: { button: { ...button, buttonType: 'fab-button' } } },
};

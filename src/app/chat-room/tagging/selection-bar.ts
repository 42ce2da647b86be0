/*
 * Offers two ways out of ticking: cancel drops the selection at once, without a question, and the
 * other button opens the tag modal without a message, which makes it work on the ticked ones.
 */
import { Component, inject } from '@angular/core';
import { TranslatePipe } from '../../core/ui/translate-pipe';
import { MessageTagging } from './message-tagging';
import { TagSelection } from './tag-selection';

/** Stands in place of the composer while messages are ticked. */
@Component({
  selector: 'app-selection-bar',
  imports: [TranslatePipe],
  template: `
    <button type="button" (click)="selection.cancelMultiTag()">
      {{ 'BUTTONS.CANCEL' | translate }}
    </button>
    <button type="button" class="main" (click)="tagging.presentTagModal()">
      {{ 'BUTTONS.TAG_MESSAGES' | translate }}
    </button>
  `,
  styles: `
    @use 'chooser-styles' as chooser;

    :host {
      @include chooser.footer;
    }
    :host {
      padding: 8px max(16px, calc((100% - var(--chat-width)) / 2 + 16px));
    }
  `,
})
export class SelectionBar {
  /**
   * Not provided here, so it comes from an injector further up, as MessageTagging does.
   */
  protected readonly selection = inject(TagSelection);
  protected readonly tagging = inject(MessageTagging);
}

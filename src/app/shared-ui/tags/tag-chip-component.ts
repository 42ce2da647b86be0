/*
 * Draws one tag as a chip in the tag's own colours and reports a tap on its remove button, leaving
 * the removal itself to the parent.
 */
import { Component, input, output } from '@angular/core';
import { TranslatePipe } from '../../core/ui/translate-pipe';
import { ChatTag } from './chat-tag';

/**
 * Stopping the click keeps a tap on the button from also reaching a click handler around the chip.
 */
@Component({
  selector: 'app-tag-chip',
  imports: [TranslatePipe],
  template: `
    <span [title]="tag().name">{{ tag().name }}</span>
    @if (removable()) {
      <button
        type="button"
        [attr.aria-label]="'LABELS.REMOVE_NAMED_TAG' | translate: { name: tag().name }"
        (click)="$event.stopPropagation(); remove.emit()"
      ></button>
    }
  `,
  styleUrl: './tag-chip-component.scss',
  host: {
    '[class.short]': 'short()',
    '[style.--colour]': 'tag().bgColor',
    '[style.color]': 'tag().fontColor',
  },
})
export class TagChipComponent {
  readonly tag = input.required<ChatTag>();
  readonly removable = input(false);
  /** Cuts a long name. */
  readonly short = input(false);
  readonly remove = output<void>();
}

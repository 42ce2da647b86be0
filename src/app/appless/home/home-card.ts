/*
 * Frames one list in a section whose heading button folds it. The parent owns the data: it passes
 * status and emptiness in and reloads on `refresh`, while the card itself keeps only whether it is
 * open. An open card shows the spinner, the failure, the empty text or the projected rows, in that
 * order of precedence, and a projected `app-other-days` stays below whichever it is.
 */
import { Component, input, output, signal } from '@angular/core';
import { IonSpinner } from '@ionic/angular/ion-spinner';
import { TranslatePipe } from '../../core/ui/translate-pipe';
import type { ListStatus } from '../../shared-ui/paged-list/paged-list';

/** A card of the home page that folds. Its rows go between its tags. */
@Component({
  selector: 'app-home-card',
  imports: [IonSpinner, TranslatePipe],
  template: `
    @let name = heading() | translate;
    <section [attr.aria-label]="name">
      <div class="head">
        <h2>
          <button
            type="button"
            class="fold"
            [attr.aria-expanded]="expanded()"
            (click)="expanded.set(!expanded())"
          >
            {{ name }}
          </button>
        </h2>
        <button
          type="button"
          class="refresh"
          [attr.aria-label]="'BUTTONS.REFRESH_CARD' | translate: { name }"
          (click)="refresh.emit()"
        ></button>
      </div>
      @if (expanded()) {
        @if (status() === 'loading') {
          <div class="state"><ion-spinner [attr.aria-label]="name" /></div>
        } @else if (status() === 'failed') {
          <p class="state" role="alert">{{ 'MESSAGES.HOME_CARD_FAILED' | translate }}</p>
        } @else if (isEmpty()) {
          <p class="state">{{ emptyText() }}</p>
        } @else {
          <ng-content />
        }
        <ng-content select="app-other-days" />
      }
    </section>
  `,
  styleUrl: './home-card.scss',
})
export class HomeCard {
  readonly heading = input.required<string>();
  /**
   * Only 'loading' and 'failed' have a display of their own. During 'refreshing' the rows
   * therefore stay, or the empty text if there are none.
   */
  readonly status = input.required<ListStatus>();
  readonly isEmpty = input.required<boolean>();
  readonly emptyText = input.required<string>();
  readonly refresh = output<void>();

  protected readonly expanded = signal(true);
}

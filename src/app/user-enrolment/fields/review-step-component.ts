/*
 * Shows what was entered, in groups, and reports which of its three buttons was pressed. It
 * neither saves nor changes the step itself: the parent supplies the groups and acts on the
 * events.
 */
import { Component, input, output } from '@angular/core';
import { TranslatePipe } from '../../core/ui/translate-pipe';
import { Fact, FactListComponent } from '../../shared-ui/fact-list/fact-list-component';

export interface ReviewGroup {
  /**
   * A translation key. A group without one gets no heading, so its list directly follows the one
   * before, and the `app-fact-list + app-fact-list` style sets the two apart.
   */
  title?: string;
  facts: readonly Fact[];
}

/** The last step of an invitation that concerns two people. */
@Component({
  selector: 'app-review-step',
  imports: [FactListComponent, TranslatePipe],
  template: `
    <section class="step">
      <h2>{{ 'LABELS.YOUR_ENTRY' | translate }}</h2>
      <p class="lead">
        <strong>{{ 'LABELS.REVIEW_AND_SUBMIT' | translate }}</strong>
      </p>
      @for (group of groups(); track $index) {
        @if (group.title) {
          <h3>{{ group.title | translate }}</h3>
        }
        <app-fact-list [facts]="group.facts" />
      }
      <div class="buttons">
        <button type="button" (click)="cancelled.emit()">{{ 'BUTTONS.CANCEL' | translate }}</button>
        <button type="button" (click)="previous.emit()">
          {{ 'BUTTONS.PREVIOUS' | translate }}
        </button>
        <button type="button" class="main" (click)="submitted.emit()">
          {{ 'BUTTONS.SUBMIT' | translate }}
        </button>
      </div>
    </section>
  `,
  styleUrl: './form-styles.scss',
  styles: 'app-fact-list + app-fact-list { margin-top: 16px; }',
})
export class ReviewStepComponent {
  readonly groups = input.required<readonly ReviewGroup[]>();
  /**
   * The buttons have `type="button"`, so a press sends no surrounding form and reaches the parent
   * through these outputs alone.
   */
  readonly submitted = output();
  readonly previous = output();
  readonly cancelled = output();
}

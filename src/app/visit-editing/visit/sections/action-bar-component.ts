/*
 * Offers the actions on a visit that is already stored, and leads the user through deleting it.
 * The parent hands in the visit and the list of offered actions, while the injected services carry
 * the actions out and report whether one is running. Deleting takes one of two ways: a single
 * visit goes straight to its own confirmation, and a series first asks for the day from which it
 * is to go.
 */
import { Component, computed, inject, input } from '@angular/core';
import { oneAtATime } from '../../../core/helpers/one-at-a-time';
import { Modals } from '../../../core/ui/modals';
import { TranslatePipe } from '../../../core/ui/translate-pipe';
import { VisitHistory } from '../history/visit-history';
import { isActionButtonDisabled } from '../rules/form-errors';
import { isEditSeriesMode } from '../rules/series';
import { deleteFromBounds } from '../rules/series-end';
import type { StoredVisit } from '../rules/visit-form';
import type { offeredActions } from '../rules/visit-rights';
import { ActionRunner } from '../services/action-runner';
import { VisitActions } from '../services/visit-actions';
import { VisitClock } from '../services/visit-clock';
import { VisitStore } from '../services/visit-store';
import { DeleteSeriesComponent } from './delete-series-component';

/** What can be done with a stored visit besides saving it. */
@Component({
  selector: 'app-visit-action-bar',
  imports: [TranslatePipe],
  templateUrl: './action-bar-component.html',
  styleUrls: ['./section.scss', './action-bar-component.scss'],
})
export class ActionBarComponent {
  readonly stored = input.required<StoredVisit>();
  readonly offered = input.required<ReturnType<typeof offeredActions>>();

  private readonly modals = inject(Modals);
  private readonly runner = inject(ActionRunner);

  protected readonly actions = inject(VisitActions);
  protected readonly clock = inject(VisitClock);
  protected readonly history = inject(VisitHistory);
  /**
   * Fields are initialised from top to bottom, so `runner` has to stay above this line.
   */
  protected readonly isBusy = this.runner.isBusy;
  protected readonly store = inject(VisitStore);

  protected readonly isReviewDisabled = computed(() =>
    isActionButtonDisabled('review-complete', this.store.errors(), this.store.rights()),
  );

  protected readonly deleteVisitConfirmation = oneAtATime(async () => {
    if (this.isBusy()) return;
    const stored = this.stored();
    if (!isEditSeriesMode(stored)) return void this.actions.deleteVisitConfirmation();
    // The bounds are worked out once, on opening, and don't move while the dialog is up. They are
    // spread into its required inputs.
    const day = await this.modals.ask<string>({
      component: DeleteSeriesComponent,
      componentProps: {
        ...deleteFromBounds(stored, Date.now()),
        summary: (day: string) => this.actions.aboutDeleted(stored, day),
      },
      cssClass: 'delete-series-modal',
      label: 'TITLES.DELETE_SERIES',
    });
    // Cancelling closes the dialog without a day, and then nothing is deleted.
    if (day) await this.actions.deleteVisitSeries(day);
  });
}

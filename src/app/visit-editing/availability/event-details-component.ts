/*
 * Shows the facts about one occurrence in a popover and reports what the user wants done with it.
 * The component changes nothing itself: it closes with an update or delete result, and the caller
 * that opened the popover acts on it. Deleting asks for confirmation first, and for a series also
 * how much is meant. In read-only mode the buttons for both actions are left out, together with
 * the facts about the staff member.
 */
import { Component, computed, inject, input } from '@angular/core';
import { AppConstants } from '../../core/constants/app-constants';
import { formatWallTime } from '../../core/helpers/date-patterns';
import { oneAtATime } from '../../core/helpers/one-at-a-time';
import { Modals } from '../../core/ui/modals';
import { Questions } from '../../core/ui/questions';
import { TranslatePipe } from '../../core/ui/translate-pipe';
import { injectClose, wallOf } from '../../schedule-center';
import { type Fact, FactListComponent } from '../../shared-ui/fact-list/fact-list-component';
import type { AvailabilityEvent } from './availability.records';

/**
 * `isSingle` is true only when one occurrence of a series is to go. For a block that doesn't
 * repeat it is false.
 */
export type DetailsResult =
  | { action: typeof AppConstants.update }
  | { action: typeof AppConstants.delete; isSingle: boolean };

const title = 'TITLES.AVAILABILITY_EVENT_DETAILS';
const { mmDDYYY, h1ma } = AppConstants.dateFormat;

/** The popover about one occurrence on a calendar of availability. */
@Component({
  selector: 'app-event-details',
  imports: [FactListComponent, TranslatePipe],
  template: `
    <h2>{{ title | translate }}</h2>
    <app-fact-list [facts]="facts()" />
    <div class="buttons">
      <button type="button" id="cancel" (click)="closePopover()">
        {{ 'BUTTONS.CLOSE' | translate }}
      </button>
      @if (!readOnly()) {
        <button type="button" id="delete" (click)="confirmDelete()">
          {{ 'BUTTONS.DELETE' | translate }}
        </button>
        <button type="button" id="view" class="main" (click)="view()">
          {{ 'BUTTONS.VIEW' | translate }}
        </button>
      }
    </div>
  `,
  styles: `
    @use 'chooser-styles' as chooser;

    h2 {
      margin: 0;
      padding: 16px 16px 4px;
      font-size: 1.25rem;
    }
    .buttons {
      @include chooser.footer;

      // In large text the way out would lie below what shows.
      position: sticky;
      bottom: 0;
      padding-bottom: 8px;
    }
  `,
})
class EventDetailsComponent {
  readonly eventDetails = input.required<AvailabilityEvent>();
  /** For whoever looks for staff: nothing can be changed from there. */
  readonly readOnly = input(false);

  private readonly questions = inject(Questions);

  protected readonly title = title;
  /**
   * Called without a result by the close button, which the opener receives as no answer.
   */
  protected readonly closePopover = injectClose<DetailsResult>();

  protected readonly facts = computed<Fact[]>(() => {
    const { siteName, staffName, staffRole, availabilityType, ...times } = this.eventDetails();
    // The times are already in the zone of the calendar, so they are formatted as wall times
    // without another conversion.
    const [start, end] = [wallOf(times.start), wallOf(times.end)];
    // Gives a list of one fact or of none, so that spreading it below adds no row in read-only
    // mode.
    const ofStaff = (label: string, value?: string) => (this.readOnly() ? [] : [{ label, value }]);
    return [
      ...(siteName?.trim() ? [{ label: 'LABELS.SITE', value: siteName }] : []),
      ...ofStaff('LABELS.STAFF_NAME', staffName),
      { label: 'LABELS.START_DATE', value: formatWallTime(start, mmDDYYY) },
      { label: 'LABELS.START_TIME', value: formatWallTime(start, h1ma) },
      { label: 'LABELS.END_DATE', value: formatWallTime(end, mmDDYYY) },
      { label: 'LABELS.END_TIME', value: formatWallTime(end, h1ma) },
      ...ofStaff('LABELS.STAFF_ROLE', staffRole),
      { label: 'LABELS.AVAILABILITY_TYPE', value: availabilityType },
    ];
  });

  protected view(): void {
    this.closePopover({ action: AppConstants.update });
  }

  protected readonly confirmDelete = oneAtATime(async () => {
    const repeats = this.eventDetails().repeatType !== AppConstants.none;
    // There are three outcomes: true for a single occurrence, false for the whole series or a lone
    // block, and `undefined` when the user cancels.
    const isSingle = await this.questions.ask({
      message: repeats ? 'MESSAGES.DELETE_AVAILABILITY_SERIES' : 'MESSAGES.DELETE_AVAILABILITY',
      choices: repeats
        ? [
            { text: 'BUTTONS.SINGLE', answer: true },
            { text: 'BUTTONS.ALL', answer: false },
          ]
        : [{ text: 'BUTTONS.DELETE', answer: false }],
      refusal: 'BUTTONS.CANCEL',
    });
    // The comparison with `undefined` matters, because false is a real answer. A plain truth test
    // would ignore "all" and the deletion of a lone block.
    if (isSingle !== undefined) this.closePopover({ action: AppConstants.delete, isSingle });
  });
}

/** Opens the popover, which answers nothing when it is canceled. */
export function injectDetailsPopover({ readOnly = false } = {}) {
  // Injected here and not in the returned function, so this must be called in an injection
  // context, while the returned function can run later from a tap. Only the read-only popover
  // closes at a tap beside it.
  const modals = inject(Modals);
  return (eventDetails: AvailabilityEvent) =>
    modals.askInPopover<DetailsResult>({
      component: EventDetailsComponent,
      componentProps: { eventDetails, readOnly },
      cssClass: 'availability-popover',
      backdropDismiss: readOnly,
      label: title,
    });
}

/*
 * Supplies an inbox entry's template with the thread's row, its check state and its swipe options.
 * The computed values read the inputs and the signals of selection and menu, so an entry follows
 * changes there without being told. None of the four thread services is provided here, so they
 * come from an injector above, and entries under the same provider share one selection.
 */
import { Component, computed, inject, input } from '@angular/core';
import { TranslatePipe } from '../../core/ui/translate-pipe';
import { LongPressDirective } from '../../shared-ui/long-press/long-press-directive';
import { SlidingRowComponent } from '../../shared-ui/row-actions/sliding-row-component';
import { SkeletonLoaderComponent } from '../../shared-ui/skeleton-loader/skeleton-loader-component';
import { TagsComponent } from '../../shared-ui/tags/tags-component';
import { InboxThread } from '../store/inbox.records';
import { ThreadMenu } from './thread-menu';
import { ThreadOpener } from './thread-opener';
import { ThreadRowComponent } from './thread-row-component';
import { RowContext } from './thread-row-view';
import { hasReplies } from './thread-rules';
import { ThreadSelection } from './thread-selection';
import { ThreadTagging } from './thread-tagging';

/** One entry of the inbox: the thread's row, all that can be done to it, and its reply threads. */
@Component({
  selector: 'app-thread-item',
  imports: [
    LongPressDirective,
    SkeletonLoaderComponent,
    SlidingRowComponent,
    TagsComponent,
    ThreadRowComponent,
    TranslatePipe,
  ],
  templateUrl: './thread-item-component.html',
  styleUrl: './thread-item-component.scss',
  host: { role: 'listitem' },
})
export class ThreadItemComponent {
  readonly thread = input.required<InboxThread>();
  readonly context = input.required<RowContext>();
  /** The row is out of date, and the next fetch will tell how. */
  readonly loading = input(false);

  protected readonly menu = inject(ThreadMenu);
  protected readonly opener = inject(ThreadOpener);
  protected readonly selection = inject(ThreadSelection);
  protected readonly tagging = inject(ThreadTagging);

  /**
   * Goes by the number of replies the thread reports, not by fetched ones, so it can be true
   * before toggleReplies has loaded any.
   */
  protected readonly hasReplies = computed(() => hasReplies(this.thread()));
  protected readonly isChecked = computed(() => this.selection.has(this.thread()));
  /**
   * Selection mode empties the list, so a row that is being ticked offers no swipe options. Ending
   * the mode brings them back.
   */
  protected readonly actions = computed(() =>
    this.selection.isOn() ? [] : this.menu.swipeOptions(this.thread()),
  );
}

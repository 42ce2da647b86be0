import { Component, ElementRef, computed, inject, linkedSignal, viewChild } from '@angular/core';
import { takeUntilDestroyed } from '@angular/core/rxjs-interop';
import { SkeletonType } from '../../core/constants/enumerations';
import { TranslatePipe } from '../../core/ui/translate-pipe';
import { SkeletonLoaderComponent } from '../../shared-ui/skeleton-loader/skeleton-loader-component';
import type { Rows } from '../history/merge-rows';
import { RoomHistory } from '../history/room-history';
import { FirstRows } from '../page/first-rows';
import { TagSelection } from '../tagging/tag-selection';
import { RoomTranslation } from '../translation/room-translation';
import { MessageRow } from './message-row';
import { RowGroup, groupRows } from './row-groups';

/** Enough to fill a screen. */
const firstRows = 6;

/** The rows of the room, oldest first. */
@Component({
  selector: 'app-message-list',
  imports: [MessageRow, SkeletonLoaderComponent, TranslatePipe],
  templateUrl: './message-list.html',
  styleUrl: './message-list.scss',
})
export class MessageList {
  protected readonly history = inject(RoomHistory);
  protected readonly selection = inject(TagSelection);
  protected readonly translation = inject(RoomTranslation);
  protected readonly SkeletonType = SkeletonType;

  private readonly scroller = viewChild<ElementRef<HTMLElement>>('scroller');

  protected readonly hasBeenDrawn = inject(FirstRows).areDrawn;
  /** The end of the room shows first; the rows above the screen follow a moment later. */
  private readonly rows = computed(() => {
    const rows = this.history.chatMessages() ?? [];
    return this.hasBeenDrawn() ? rows : rows.slice(-firstRows);
  });
  protected readonly groups = linkedSignal<Rows, RowGroup[]>({
    source: this.rows,
    computation: (rows, before) => groupRows(rows, before?.value),
  });

  constructor() {
    this.history.endWanted$.pipe(takeUntilDestroyed()).subscribe(() => this.scrollToBottom());
  }

  protected loadMoreMessages(): void {
    // The button goes while the page loads, and would leave the keyboard nowhere.
    this.scroller()?.nativeElement.focus({ preventScroll: true });
    this.history.loadMoreMessages();
  }

  /** The list scrolls from its end, so it stays there whatever is drawn afterwards. */
  private scrollToBottom(): void {
    const scroller = this.scroller()?.nativeElement;
    if (scroller) scroller.scrollTop = 0;
  }
}

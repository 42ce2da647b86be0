import {
  ElementRef,
  type Signal,
  afterRenderEffect,
  computed,
  inject,
  signal,
  untracked,
} from '@angular/core';
import { CommonService } from '../../core/ui/common-service';
import type { ListFilter } from './list-filter';

/** The foot of the content where the notice stands; the theme's `has-lasting-toast` frees as much. */
const noticeRoomRem = 6.5;

/** Tells who comes to a list that it leaves something out. Make it where the page can `inject`. */
export class FilterNotice {
  private readonly page = inject<ElementRef<HTMLElement>>(ElementRef).nativeElement;
  private readonly visit = signal<object | undefined>(undefined);

  /** @param isOfOpenWork nobody misses what was finished long ago, unless they have chosen the days */
  constructor(filter: ListFilter, hasMoreOnOtherDays: Signal<boolean>, isOfOpenWork: boolean) {
    const common = inject(CommonService);
    const hidesRows = computed(
      () =>
        filter.query().searchText !== '' ||
        (hasMoreOnOtherDays() && (isOfOpenWork || !filter.hasUsualDays())),
    );
    // Once the rows are drawn, and with them the line below which says the same.
    afterRenderEffect(() => {
      const isTold = !!this.visit() && hidesRows() && !this.wouldCoverLine();
      // The service follows the router, and each step to another page would tell it once more.
      untracked(() => common.notifySearchFilterApplied(isTold));
    });
  }

  /** At each visit of the page. */
  enter(): void {
    this.visit.set({});
  }

  /** The user has just chosen what to see. */
  end(): void {
    this.visit.set(undefined);
  }

  /** Below the notice nobody would find the way to the other days: the list looks complete. */
  private wouldCoverLine(): boolean {
    const line = this.page.querySelector('app-other-days');
    const content = line?.closest('ion-content');
    if (!line || !content) return false;
    const foot = content.getBoundingClientRect().bottom;
    const { top, bottom } = line.getBoundingClientRect();
    const rem = parseFloat(getComputedStyle(document.documentElement).fontSize);
    return (top + bottom) / 2 < foot && bottom > foot - noticeRoomRem * rem;
  }
}

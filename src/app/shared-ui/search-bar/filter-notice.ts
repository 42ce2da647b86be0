import { type Signal, computed, effect, inject, signal, untracked } from '@angular/core';
import { CommonService } from '../../core/ui/common-service';
import type { ListFilter } from './list-filter';

/** Tells who comes to a list that it leaves something out. Make it where `inject` works. */
export class FilterNotice {
  private readonly visit = signal<object | undefined>(undefined);

  constructor(filter: ListFilter, hasMoreOnOtherDays: Signal<boolean>) {
    const common = inject(CommonService);
    const hidesRows = computed(() => filter.query().searchText !== '' || hasMoreOnOtherDays());
    effect(() => {
      const isTold = !!this.visit() && hidesRows();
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
}

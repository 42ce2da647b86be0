import { Service, inject } from '@angular/core';
import { StartConstants } from '../constants/start-constants';
import { emptyDateRange } from './date-filter';
import { SharedService } from './shared-service';

/** The date filter that lists share while the user stays within one area. */
@Service()
export class SharedDateFilter {
  private readonly shared = inject(SharedService);

  /** A new area starts with the last month, not with the dates chosen for something else. */
  resetSelectedDateFilterData(): void {
    this.shared.selectedDateOptions.set(StartConstants.filterSelectedOptions.lastMonth);
    this.shared.selectedDateRange.set(emptyDateRange());
  }
}

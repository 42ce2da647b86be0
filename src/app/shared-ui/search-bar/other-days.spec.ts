/*
 * Walks a list through its states and reads after each whether other days hold more rows, with a
 * server that always has one.
 */
import { signal } from '@angular/core';
import { TestBed } from '@angular/core/testing';
import { of } from 'rxjs';
import { SharedService } from '../../core/state/shared-service';
import type { ListStatus } from '../paged-list/paged-list';
import { hasMoreOnOtherDays } from './other-days';

it('a long list hides as much while it is refreshed, and nothing is known of a new one', () => {
  TestBed.configureTestingModule({
    providers: [{ provide: SharedService, useValue: { userData: () => ({ userId: 34 }) } }],
  });
  const status = signal<ListStatus>('idle');
  const list = { rows: signal([1, 2]), status };
  const hasMore = TestBed.runInInjectionContext(() => hasMoreOnOtherDays(list, () => of([3])));
  const told = (['more', 'ended', 'refreshing', 'more', 'loadingMore', 'loading'] as const).map(
    (next) => {
      status.set(next);
      // The status reaches the signal through an effect; without a tick the former answer would be
      // read.
      TestBed.tick();
      return hasMore();
    },
  );
  // Before the first end nothing was asked, hence false. 'ended' asks and gets a row, the next
  // three states keep that answer, and 'loading' drops it.
  expect(told).toEqual([false, true, true, true, true, false]);
});

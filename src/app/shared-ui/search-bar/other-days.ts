import { type Signal, inject } from '@angular/core';
import { toObservable, toSignal } from '@angular/core/rxjs-interop';
import { type Observable, catchError, filter, map, of, switchMap } from 'rxjs';
import { untold } from '../../core/interceptors/app-http-interceptor';
import { SharedService } from '../../core/state/shared-service';
import type { PageRequest, PagedList } from '../paged-list/paged-list';

/**
 * Whether a list that has ended leaves out rows for their days alone. Call it where `inject` works.
 * @param fetchRest what would follow on the list's rows if it had all days; nothing if it has them
 */
export function hasMoreOnOtherDays(
  list: Pick<PagedList<unknown>, 'rows' | 'status'>,
  fetchRest: (
    request: Required<Omit<PageRequest<void>, 'query'>>,
  ) => Observable<readonly unknown[]> | undefined,
): Signal<boolean> {
  const shared = inject(SharedService);
  const ask = () =>
    fetchRest({ page: 0, offset: list.rows().length, limit: 1, context: untold })?.pipe(
      map((rows) => rows.length > 0),
      // Nobody has asked for them.
      catchError(() => of(false)),
    );
  const answers = toObservable(list.status).pipe(
    // A long list goes on for a moment after each refresh, and hides as much as before.
    filter((status) => !['refreshing', 'more', 'loadingMore'].includes(status)),
    // The session may have ended right after the list's own answer.
    switchMap((status) => (status === 'ended' && shared.userData() && ask()) || of(false)),
  );
  return toSignal(answers, { initialValue: false });
}

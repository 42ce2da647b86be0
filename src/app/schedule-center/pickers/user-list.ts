/*
 * Builds a paged list whose pages come from the visit service, with an optional test that hides
 * rows.
 */
import { inject } from '@angular/core';
import { map } from 'rxjs';
import { AppConstants } from '../../core/constants/app-constants';
import { QueryParams } from '../../core/http/http-request-options';
import { PagedList } from '../../shared-ui/paged-list/paged-list';
import { VisitScheduleService } from '../visit-schedule-service';
import type { VisitUserRow } from '../visit.records';

/** The visit server's user list, page by page. Call it where `inject` works. */
export function pagedUserList(
  isListed: (row: VisitUserRow) => boolean = () => true,
): PagedList<VisitUserRow, QueryParams> {
  const visitScheduleService = inject(VisitScheduleService);
  const { offset: pageSize, pageCount: step } = AppConstants;
  return new PagedList({
    // A patient is listed once for each caregiver.
    idOf: (row) => `${row.userid} ${row.caregiver_userid ?? ''}`,
    // Both numbers grow with the page: page 2 sends twice the page size and twice the step.
    fetchPage: ({ query, page }) =>
      visitScheduleService
        .getUserList({ ...query, offset: page * pageSize, pageCount: page * step })
        .pipe(
          map((answer) => {
            // Throwing turns a refusal into a failed request; otherwise it would read as an empty
            // last page.
            if (answer.success === false) throw new Error('The user list was refused.');
            // The end is judged by the rows before filtering: if 20 make a page and one is hidden,
            // 19 are listed but more may follow.
            const rows = answer.data?.response ?? [];
            return { rows: rows.filter(isListed), isLast: rows.length < pageSize };
          }),
        ),
  });
}

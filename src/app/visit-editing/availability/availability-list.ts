/*
 * Loads availability for a calendar through a paged list that gets its whole answer as a single
 * page. Rows arrive in the wall time of their own location and are converted to the zone named in
 * the query before the list holds them. An answer that isn't an array of rows ends in an error.
 */
import { inject } from '@angular/core';
import { toShow } from '../../core/http/awaited';
import type { QueryParams } from '../../core/http/http-request-options';
import { readRows } from '../../core/http/read-rows';
import { Failures } from '../../core/ui/failures';
import { VisitScheduleService, wallOf, wallText, zoneConverter } from '../../schedule-center';
import { PagedList } from '../../shared-ui/paged-list/paged-list';
import type { AvailabilityEvent, AvailabilityRow } from './availability.records';

export type AvailabilityQuery = QueryParams & { tenantTimeZoneName: string };

function toCalendarEntries(rows: readonly AvailabilityRow[], zone: string): AvailabilityEvent[] {
  const convert = zoneConverter(zone);
  return readRows(rows, (row) => {
    // The cut to 16 characters drops seconds and "Z": "2027-03-09T09:00:00Z" becomes
    // "2027-03-09T09:00", which is then read as wall time of the row's location, not as UTC.
    const shown = (text: string) =>
      wallText(convert(wallOf(text.slice(0, 16)), row.locationTimezone));
    return { ...row, title: row.eventVisitTitle, start: shown(row.start), end: shown(row.end) };
  });
}

/** Availability in the zone of its query. Only the answer to the newest query counts. */
export function injectAvailabilityList(): PagedList<AvailabilityEvent, AvailabilityQuery> {
  const service = inject(VisitScheduleService);
  const failures = inject(Failures);
  return new PagedList({
    // The start is part of the identity, so occurrences that share an id remain separate entries.
    idOf: ({ id, start }) => `${id} ${start}`,
    fetchPage: async ({ query }) => {
      const answer = await failures.answerOf(
        service.getAvailabilityData<AvailabilityRow[]>(query, toShow),
      );
      const refusal = answer?.data?.error?.message;
      if (Array.isArray(answer?.data)) {
        return { rows: toCalendarEntries(answer.data, query.tenantTimeZoneName), isLast: true };
      }
      if (answer) failures.show(refusal);
      // Throwing keeps a failed load from passing for an empty calendar.
      throw new Error('The availability could not be loaded.');
    },
  });
}

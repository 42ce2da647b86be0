/*
 * Describes a banner and builds the demo clinic's list of them. Each call makes new objects and
 * counts the start days back from the current time, so the banners stay recent. The tenant and
 * site ids are those of the clinic data and have to change together with them.
 */
import type { AppConstants } from '../../src/app/core/constants/app-constants';
import { dayText, daysAgo } from './clock';
import { dateIn } from './demo-time';

export interface Banner {
  id: number;
  subject: string;
  /** HTML. */
  text: string;
  kind: keyof (typeof AppConstants)['alertTypes'];
  /** Such as "2026-12-26". */
  startsOn: string;
  tenantIds: number[];
  siteIds: number[];
}

/**
 * Start days are UTC days, since dayText cuts an ISO string: called at 2026-12-26T02:00Z,
 * daysAgo(3) gives "2026-12-23".
 */
export function demoBanners(): Banner[] {
  return [
    {
      id: 401,
      subject: 'Late deliveries in Eastgate',
      text:
        '<p>A closed bridge is slowing our couriers down. Deliveries to <b>Eastgate</b> may arrive up to ' +
        'three hours late today.</p>',
      kind: 'warning',
      startsOn: dayText(daysAgo(0)),
      tenantIds: [5],
      siteIds: [9],
    },
    {
      id: 402,
      subject: 'Early closing',
      text: `<p>We close at 3 pm on ${dateIn(10)} for staff training. A nurse stays on call.</p>`,
      kind: 'info',
      startsOn: dayText(daysAgo(3)),
      tenantIds: [5],
      siteIds: [7, 9, 12],
    },
    {
      // Meant for others: the server lists every banner, and each app picks its own.
      id: 403,
      subject: 'Water main repair in Millbrook',
      text: '<p>The Millbrook office has no water until noon.</p>',
      kind: 'info',
      startsOn: dayText(daysAgo(1)),
      tenantIds: [5],
      siteIds: [12],
    },
  ];
}

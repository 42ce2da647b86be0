import { AppConstants } from '../../../core/constants/app-constants';
import { toIsoDateTime } from '../../../core/helpers/dates';
import type { Id } from '../../../core/helpers/ids';
import { nowIn, wallOf } from '../../../schedule-center';
import { splitList } from '../../../core/helpers/lists';
import { type Span, endWall, spanBetween, spanFrom, startWall } from '../../timing/span';

/** Around which visit staff are looked for. All of it goes to the server as the query. */
export interface AvailabilityConfig {
  startTime: string;
  endTime: string;
  /** Wall times of the visit's zone, with a "Z". */
  startIntervalTime: string;
  endIntervalTime: string;
  /** 0 for none. */
  siteId: Id;
  statusFilter: string;
  selectedUserId: string;
  tenantTimeZoneName?: string;
  timezoneDisplayName?: string;
}

/** What the filter shows and answers with. Lists are texts, joined by commas. */
export interface StaffingFilter extends Span {
  readonly siteId: Id;
  readonly userId: string;
  readonly clinicianName: string;
  readonly statusFilter: string;
}

const { available, unavailable } = AppConstants.userAvailability;

export function firstFilter(config: AvailabilityConfig, zone: string): StaffingFilter {
  const wall = (text: string) => (text ? wallOf(text) : nowIn(zone));
  return {
    ...spanBetween(wall(config.startIntervalTime), wall(config.endIntervalTime)),
    siteId: config.siteId || 0,
    userId: config.selectedUserId,
    clinicianName: '',
    statusFilter: '',
  };
}

/** Nobody can be assigned from a block in which they are unavailable. */
export function statusesOf(statusFilter: string, listView: boolean): string[] {
  return splitList(statusFilter).filter((id) => !listView || id !== unavailable);
}

/** @param filter the user's own; there is none before the first Done */
export function staffingQuery(
  config: AvailabilityConfig,
  filter: StaffingFilter | undefined,
  listView: boolean,
) {
  if (!filter) return { ...config, listView, statusFilter: listView ? available : '' };
  return {
    ...config,
    listView,
    statusFilter: statusesOf(filter.statusFilter, listView).join(','),
    siteId: filter.siteId,
    selectedUserId: splitList(filter.userId).join(','),
    startIntervalTime: toIsoDateTime(filter.startDate, filter.startTime),
    endIntervalTime: toIsoDateTime(filter.endDate, filter.endTime),
  };
}

export const endsAfterStart = (span: Span) => startWall(span) < endWall(span);

/** The filter's interval after a date or a time was picked. */
export function setDateTime(before: Span, field: keyof Span, value: string): Span {
  const span = { ...before, [field]: value };
  if (span.startDate > span.endDate) span.endDate = span.startDate;
  if (field !== 'startTime' || endsAfterStart(span)) return span;
  return spanFrom(span.startDate, value, 60);
}

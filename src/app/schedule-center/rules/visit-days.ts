import { AppConstants } from '../../core/constants/app-constants';
import { formatWallTime } from '../../core/helpers/date-patterns';
import type { Id } from '../../core/helpers/ids';
import { convertToUtc } from '../../core/helpers/zones';
import type { VisitRecord } from '../visit.records';
import { wallOf } from './visit-time';

type LikeVisit = Pick<VisitRecord, 'locationTimeZone' | 'eventVisitTitle' | 'visitType'> & {
  siteId: Id;
};

/** The list query for the visits like this one on a day of its own zone, or up to another day. */
export function dayQuery(record: LikeVisit, day: string, lastDay = day) {
  const { locationTimeZone, siteId, visitType, eventVisitTitle } = record;
  const [first, last] = [day, lastDay].map((each) =>
    formatWallTime(wallOf(each), AppConstants.dateFormat.ymd),
  );
  return {
    startDate: convertToUtc(first, '00:00:00', locationTimeZone),
    endDate: convertToUtc(last, '23:59:59', locationTimeZone),
    calendarType: AppConstants.allVisit,
    siteId,
    type: Number(visitType) ? visitType : '',
    title: eventVisitTitle,
  };
}

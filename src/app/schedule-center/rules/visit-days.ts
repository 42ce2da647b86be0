import { AppConstants } from '../../core/constants/app-constants';
import { formatWallTime } from '../../core/helpers/date-patterns';
import type { Id } from '../../core/helpers/ids';
import { convertToUtc } from '../../core/helpers/zones';
import type { VisitRecord } from '../visit.records';
import { wallOf } from './visit-time';

type LikeVisit = Pick<VisitRecord, 'locationTimeZone' | 'eventVisitTitle' | 'visitType'> & {
  siteId: Id;
};

/** The list query for the visits like this one on a day of its own zone. */
export function dayQuery(record: LikeVisit, day: string) {
  const { locationTimeZone, siteId, visitType, eventVisitTitle } = record;
  const date = formatWallTime(wallOf(day), AppConstants.dateFormat.ymd);
  return {
    startDate: convertToUtc(date, '00:00:00', locationTimeZone),
    endDate: convertToUtc(date, '23:59:59', locationTimeZone),
    calendarType: AppConstants.allVisit,
    siteId,
    type: Number(visitType) ? visitType : '',
    title: eventVisitTitle,
  };
}

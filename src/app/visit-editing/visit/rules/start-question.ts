import { shownDate, shownTime } from '../../../core/helpers/day-and-time';
import { momentAt } from '../../timing/span';
import { type StoredVisit, staffIdsOf } from './visit-form';

/**
 * What to ask before a time in is recorded, which nobody can take back. The visit's own staff on its
 * day are asked nothing.
 */
export function startQuestion({ form }: StoredVisit, userId: unknown, now: number) {
  const { startDate, startTime, endDate, timeZone } = form;
  const today = momentAt(now, timeZone).date;
  const isAssigned = staffIdsOf(form).includes(String(userId));
  if (isAssigned && startDate <= today && today <= endDate) return undefined;
  return {
    text: isAssigned ? 'MESSAGES.START_ON_OTHER_DAY' : 'MESSAGES.START_VISIT_OF_OTHERS',
    values: { date: shownDate(startDate), time: shownTime(startTime) },
  };
}

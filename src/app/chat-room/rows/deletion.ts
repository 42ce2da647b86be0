import { AppConstants } from '../../core/constants/app-constants';
import { isBlank } from '../../core/helpers/blank';
import { formatDate } from '../../core/helpers/dates';
import { readInstant } from '../../core/helpers/read-date';

type UtcTime = string | null | undefined;

const minuteMs = 60_000;
const undoMinutes = 30;

/** On the device's clock. */
export function getDeletedDateTime(time: UtcTime): string {
  const deleted = isBlank(time) ? Date.now() : readInstant(time, 'UTC');
  return formatDate(new Date(deleted), AppConstants.dateFormat.mmddyyhma);
}

/** Counted in whole minutes, as the times are shown. The server has the last word. */
export function isUndoAvailable(time: UtcTime, now = Date.now()): boolean {
  if (isBlank(time)) return false;
  const deleted = Math.floor(readInstant(time, 'UTC') / minuteMs);
  return Math.floor(now / minuteMs) - deleted <= undoMinutes;
}

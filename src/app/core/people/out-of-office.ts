/*
 * Turns a colleague's absence record into what can be shown about it now: whether the period is
 * running, the text, the colour and the time left to either end, all measured against one reading
 * of the clock.
 */
import { OutOfOfficeColor } from '../constants/enumerations';
import type { OutOfOfficeInfo } from '../state/user-data';
import { isBlank, isPresent, isTrueValue } from '../helpers/blank';
import { readInstant } from '../helpers/read-date';

export interface OutOfOfficeStatus {
  /**
   * False for a blank or ended record; otherwise the period alone decides, both ends included, and
   * isOutOfOffice changes just the colour.
   */
  status: boolean;
  /** The colleague's own message, or a translation key. */
  message?: string;
  color?: string;
  /** Milliseconds until the period begins or ends, null when that moment has passed or isn't set. */
  timeToStartOutOfOfficeInfo?: number | null;
  timeToEndOutOfOfficeInfo?: number | null;
}

export function getOutOfOfficeStatus(info: OutOfOfficeInfo | null | undefined): OutOfOfficeStatus {
  if (isBlank(info) || isTrueValue(info['endDatePassed'])) return { status: false };
  const now = Date.now();
  const start = isPresent(info.startDateTime) ? readInstant(info.startDateTime) : undefined;
  const end = isPresent(info.endDateTime) ? readInstant(info.endDateTime) : undefined;
  // An unset moment counts as 0, which lies before now and so gives null. At 12:00, a start at
  // 13:00 gives 3600000.
  const timeUntil = (moment = 0) => (moment > now ? moment - now : null);
  return {
    status: (start === undefined || now >= start) && (end === undefined || now <= end),
    message: isBlank(info.message) ? 'LABELS.OUT_OF_OFFICE' : info.message,
    color: isTrueValue(info.isOutOfOffice)
      ? OutOfOfficeColor.outOfOffice
      : OutOfOfficeColor.messageOnly,
    timeToStartOutOfOfficeInfo: timeUntil(start),
    timeToEndOutOfOfficeInfo: timeUntil(end),
  };
}

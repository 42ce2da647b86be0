import { isBlank, isTrueValue } from '../../../core/helpers/blank';
import { INVALID_DATE } from '../../../core/helpers/date-patterns';
import { formatNow } from '../../../core/helpers/dates';
import { isSameRecord } from '../../../core/helpers/objects';
import { convertToUtc, convertUtcToZone } from '../../../core/helpers/zones';
import type { OutOfOfficeInfo } from '../../../core/state/user-data';

export const maxStatusLength = 180;

/** On the device's clock: dates are YYYY-MM-DD, times HH:mm, and each may be empty. */
export interface Absence {
  enableOutOfOffice: boolean;
  statusMessage: string;
  startDate: string;
  startTime: string;
  endDate: string;
  endTime: string;
}

export function absenceOf(info: OutOfOfficeInfo | null | undefined, zone: string): Absence {
  const start = convertUtcToTimeZoneDateTime(info?.startDateTime, zone);
  const end = convertUtcToTimeZoneDateTime(info?.endDateTime, zone);
  return {
    enableOutOfOffice: isTrueValue(info?.isOutOfOffice),
    statusMessage: info?.message ?? '',
    startDate: start.date,
    startTime: start.time,
    endDate: end.date,
    endTime: end.time,
  };
}

function convertUtcToTimeZoneDateTime(stamp: string | undefined, zone: string) {
  const local =
    isBlank(stamp) || !zone ? INVALID_DATE : convertUtcToZone(stamp, '', zone, 'YYYY-MM-DD HH:mm');
  const [date = '', time = ''] = local === INVALID_DATE ? [] : local.split(' ');
  return { date, time };
}

export function outOfOfficeInfoOf(absence: Absence, zone: string): OutOfOfficeInfo {
  const stamp = (date: string, time: string) => (date && convertToUtc(date, time, zone)) || '';
  return {
    isOutOfOffice: absence.enableOutOfOffice,
    message: absence.statusMessage,
    startDateTime: stamp(absence.startDate, absence.startTime),
    endDateTime: stamp(absence.endDate, absence.endTime),
  };
}

/** The period is filled in from its start to its end: each field waits for the one before it. */
export function usableFields(absence: Absence) {
  const { startDate, startTime, endDate, endTime } = absence;
  const isActive = absence.enableOutOfOffice || absence.statusMessage.trim() !== '';
  return {
    startDate: isActive,
    startTime: isActive && !!startDate,
    clearStart: (isActive && !!startDate) || !!startTime,
    endDate: isActive && !!startTime,
    endTime: isActive && !!startTime && !!endDate,
    clearEnd: (isActive && !!endDate) || !!endTime,
  };
}

export function endsTooEarly({ startDate, startTime, endDate, endTime }: Absence): boolean {
  return !!startTime && !!endTime && `${startDate} ${startTime}` >= `${endDate} ${endTime}`;
}

/** Others are shown nothing of it any more. */
export function isOver({ endDate, endTime }: Absence): boolean {
  return !!endTime && `${endDate} ${endTime}` <= formatNow('YYYY-MM-DD HH:mm');
}

/** The period is still that of an earlier absence, so nobody would see the new one. */
export function isSetUnseen(absence: Absence, stored: Absence): boolean {
  const { enableOutOfOffice, statusMessage } = absence;
  const hasNewWord = !isBlank(statusMessage) && statusMessage !== stored.statusMessage;
  const isMeant = enableOutOfOffice || hasNewWord;
  return isMeant && isOver(absence) && !isSameRecord(absence, stored);
}

/** A period that nobody will be shown is not looked at. */
export function isAbsenceSavable(absence: Absence): boolean {
  const { enableOutOfOffice, statusMessage, startDate, startTime, endDate, endTime } = absence;
  if (!enableOutOfOffice && statusMessage === '') return true;
  return !endsTooEarly(absence) && (!startDate || !!startTime) && (!endDate || !!endTime);
}

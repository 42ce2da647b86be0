/*
 * Turns fields of visit and user records into the texts and ids that screens show or compare,
 * leaving out parts that are missing.
 */
import { AppConstants } from '../../core/constants/app-constants';
import { formatCalendarDay } from '../../core/helpers/dates';
import { parseJsonDeep } from '../../core/helpers/json';
import type { VisitAssignee, VisitAttachment, VisitRecord, VisitUserRow } from '../visit.records';

/** Such as "Maria Santos - 03/07/1950 [MRN: 10061]". */
export function patientNameDisplay(row: Omit<VisitUserRow, 'userid'>, mrnLabel = 'MRN'): string {
  const born = formatCalendarDay(row.dob);
  const names = row.caregiver_userid
    ? `${row.displayname} (${row.caregiver_displayname})`
    : row.displayname;
  const name = [names, born].filter(Boolean).join(' - ');
  return row.IdentityValue ? `${name} [${mrnLabel}: ${row.IdentityValue}]` : name;
}

/** The ids of a record's assignees, as texts. */
export function assignedToUsers(record: Pick<VisitRecord, 'assignedToUserId'>): string[] {
  // Anything but a list gives no ids, and entries without an id under either spelling are dropped.
  const list = parseJsonDeep<VisitAssignee[]>(record.assignedToUserId);
  return Array.isArray(list)
    ? list.map((one) => String(one.userid ?? one.userId ?? '')).filter(Boolean)
    : [];
}

/**
 * Cuts a prefix of fixed length off the stored name; a name no longer than that becomes empty.
 */
export function formattedFileName({ name }: VisitAttachment): string {
  return name.slice(AppConstants.uploadedVisitFileNameDefaultSubstringLength);
}

/** Without its seconds. */
export function formatDriveTime(time: string | null | undefined): string {
  // "01:30:00" becomes "01:30"; null gives an empty text.
  return (time ?? '').split(':').slice(0, 2).join(':');
}

import { AppConstants } from '../../core/constants/app-constants';
import type { VisitUserRow } from '../visit.records';

/** With the role, by which two of the same name are told apart. */
export function formatStaffName(row: VisitUserRow): string {
  const ofPartner = row.user_type === AppConstants.partner ? [row.user_type, row.organization] : [];
  const additions = [row.user_job_type, ...ofPartner].filter(Boolean);
  return [row.displayname ?? '', ...additions.map((text) => `(${text})`)].join(' ');
}

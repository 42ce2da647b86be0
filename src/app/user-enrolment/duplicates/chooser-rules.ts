/*
 * Decides whether a found user may be invited again, and describes that user in the list. Both
 * functions are pure and return translation keys or use the translator they are given, so the
 * component does the showing. The checks in `chooserRefusal` run in order and the first match
 * wins.
 */
import { AppConstants } from '../../core/constants/app-constants';
import { isPresent } from '../../core/helpers/blank';
import { formatDate } from '../../core/helpers/dates';
import { isSameId } from '../../core/helpers/ids';
import type { DuplicateUser, InviteTab, WireId } from '../enrolment.records';
import { UserMessage, kindOf } from '../flows/invitation';

const { realUser, virtualUser, associateUserCount, duplicateUserRegType: types } = AppConstants;

/** Why this user can't be the one who is invited, if there is a reason. */
export function chooserRefusal(
  row: DuplicateUser,
  tab: InviteTab,
  tenantId: WireId | undefined,
): UserMessage | undefined {
  // A missing count has to be sorted out first: `Number(undefined)` is NaN, which differs from
  // every number and would refuse everybody. "1" counts as associated, "0" does not.
  const isAny = (count: unknown) => isPresent(count) && Number(count) !== associateUserCount;
  if (isAny(row.associateCaregiverCount)) {
    return { key: 'MESSAGES.NOT_ALLOWED_TO_INVITE_PATIENT_ASSOCIATED_WITH_CAREGIVER' };
  }
  if (isAny(row.associatePatientsCount)) {
    return { key: 'MESSAGES.NOT_ALLOWED_TO_INVITE_CAREGIVER_ASSOCIATED_WITH_PATIENT' };
  }
  const isOwn = isSameId(row.tenantid, tenantId);
  // Only an active user of the own tenant is refused here; one of another tenant passes at the
  // next check.
  if (isOwn && row.user === realUser) {
    const params = { user: tab, displayName: row.displayname };
    return { key: 'MESSAGES.NOT_ALLOWED_TO_REINVITE_ACTIVE_USER_WITHIN_CURRENT_TENANT', params };
  }
  // From here on the row is a virtual user, who must belong to this tenant and be of the invited
  // kind.
  if (row.user !== virtualUser) return undefined;
  if (!isOwn) return { key: 'MESSAGES.VIRTUAL_USER_IN_DIFFERENT_TENANT' };
  if (kindOf(row) === tab) return undefined;
  const params = { virtualUser: kindOf(row), realUser: tab };
  return { key: 'MESSAGES.NOT_ALLOWED_TO_CONVERT_VIRTUAL_USER', params };
}

const kindLabels: Readonly<Record<InviteTab, { enrolled: string; virtual: string }>> = {
  patient: { enrolled: 'GENERAL.PATIENT', virtual: 'LABELS.VIRTUAL_PATIENT' },
  staff: { enrolled: 'GENERAL.STAFF', virtual: 'LABELS.VIRTUAL_STAFF' },
  partner: { enrolled: 'GENERAL.PARTNER', virtual: 'GENERAL.VIRTUAL_PARTNER' },
};

/**
 * Keys of an object are text, so a code finds its label as 1 or as "1". Two codes share one label.
 */
const originLabels: Readonly<Record<string, string | undefined>> = {
  [types.import]: 'LABELS.CREATED_BY_IMPORT',
  [types.integration]: 'LABELS.CREATED_THROUGH_INTEGRATION',
  [types.manual]: 'LABELS.CREATED_MANUALLY',
  [types.enroll]: 'LABELS.CREATED_BY_ENROLL',
  [types.enrollType]: 'LABELS.CREATED_BY_ENROLL',
};

/** The lines under a row's name. */
export function detailLines(row: DuplicateUser, text: (key: string) => string): string[] {
  const labels = kindLabels[kindOf(row)];
  if (row.user === virtualUser) {
    // A code without a label leaves the kind standing alone.
    const origin = originLabels[row.registration_type ?? ''];
    return [origin ? `${text(labels.virtual)}, ${text(origin)}` : text(labels.virtual)];
  }
  if (row.user !== realUser) return [];
  const kind = `${text('LABELS.REGISTERED_USER')} (${text(labels.enrolled)})`;
  if (!isPresent(row.active_since)) return [kind];
  // The server counts in seconds and dates in milliseconds: "1709812800" becomes 1709812800000,
  // noon UTC on 7 March 2024.
  const since = formatDate(Number(row.active_since) * 1000, 'MM/DD/YYYY');
  return [kind, `${text('LABELS.ACTIVE_SINCE')} ${since}`];
}

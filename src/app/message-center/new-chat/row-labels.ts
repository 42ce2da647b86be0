/*
 * Builds the one-line labels for people, roles and contacts in the new-chat modal. `getLabelText`
 * collects optional pieces, each of which brings its own leading space and brackets, then drops
 * the falsy ones and joins the rest without a separator. Account state and foreign organisations
 * are decided in two small helpers, so the labels agree on them.
 */
import { AppConstants } from '../../core/constants/app-constants';
import { ChatWithType } from '../../core/constants/chat-enumerations';
import { isPresent, isTrueValue } from '../../core/helpers/blank';
import { formatCalendarDay } from '../../core/helpers/dates';
import type { Id } from '../../core/helpers/ids';
import type { UserRow } from '../../core/people/user-row';
import { ChatTab } from './chat-choice';
import { RoleRow } from './new-chat.records';

// Names come from other people, so every label here is shown as text, never as markup.

export interface LabelContext {
  tenantId?: Id;
  isMultiSite: boolean;
  /** The word for a medical record number. */
  mrn: string;
}

export function getLabelText(row: UserRow, tab: ChatTab, context: LabelContext): string {
  const isCaregiver = isPresent(row.caregiver_userid);
  // Role ids may come as numbers or strings, hence the comparison as text.
  const hasPatientRole = String(row.roleId) === String(AppConstants.roleId.patient);
  const isPdg = tab === ChatWithType.PATIENT_GROUP;
  // Gives a falsy value for anybody but a patient and for a blank date, so the dash goes too.
  // "1950-03-07" becomes " - 03/07/1950".
  const born = (dob: UserRow['dob']) => {
    const day = hasPatientRole && formatCalendarDay(dob);
    return day && ` - ${day}`;
  };
  const mrn = (value: UserRow['IdentityValue']) =>
    isPresent(value) && ` [${context.mrn}: ${value}]`;
  // Left out for discussion groups and when the status is missing. A status of false is present
  // and reads as virtual.
  const account = !isPdg && isPresent(row.passwordStatus) && ` (${accountLabel(row)})`;

  // A caregiver's row leads with the patient and puts the caregiver in brackets, followed by the
  // patient's own birth date and record number. The account comes right after the names there, but
  // last for everybody else: "George (Maria) (Enrolled) - 01/02/1940 [MRN: G2]".
  const pieces = isCaregiver
    ? [
        `${row.caregiver_displayname} (${row.displayname})`,
        account,
        born(row.caregiver_dob),
        hasPatientRole && mrn(row.caregiverIdentityValue),
      ]
    : [
        row.displayname,
        // By their role, two colleagues of the same name are told apart.
        !hasPatientRole && isPresent(row.role) && ` - ${row.role}`,
        born(row.dob),
        (isPdg || tab === ChatWithType.PATIENT) && mrn(row.IdentityValue),
        account,
      ];
  // These last pieces are common to both kinds of row. The filter also removes empty strings, such
  // as a blank site name.
  return [
    ...pieces,
    isPresent(row.naTags) && ` (${row.naTagNames})`,
    isOtherTenant(row.tenantId, context) && ` [${row.tenantName}]`,
    context.isMultiSite && hasPatientRole && row.siteName && ` - ${row.siteName}`,
  ]
    .filter(Boolean)
    .join('');
}

export function roleLabel(role: RoleRow, context: Pick<LabelContext, 'tenantId'>): string {
  // Seen from tenant 5, the role "Nurse" of tenant 6 reads "Nurse [ Other ]", with spaces inside
  // the brackets that a person's label does not have.
  const name = role.roleName ?? '';
  return isOtherTenant(role.tenant_id, context) ? `${name} [ ${role.tenant_name} ]` : name;
}

/** A patient beside their alternate contacts. */
export function patientLabel(row: UserRow): string {
  return isPresent(row.passwordStatus)
    ? `${row.displayname} (${accountLabel(row)})`
    : row.displayname;
}

export function contactLabel(contact: { displayName: string; relation?: string | null }): string {
  return contact.relation ? `${contact.displayName} (${contact.relation})` : contact.displayName;
}

/**
 * Callers check first that a status is present; a missing one would read as virtual.
 */
function accountLabel({ passwordStatus }: UserRow): string {
  return isTrueValue(passwordStatus) ? AppConstants.enrolledUser : AppConstants.virtualUser;
}

function isOtherTenant(id: Id | undefined, { tenantId }: Pick<LabelContext, 'tenantId'>): boolean {
  // A row without a tenant counts as the user's own, so no empty brackets appear.
  return isPresent(id) && String(id) !== String(tenantId);
}

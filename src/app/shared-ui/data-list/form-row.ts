/*
 * Turns one form record into the view of its list row. It first works out how the viewer relates
 * to the form, then chooses between two layouts: drafts and forms kept on the phone lead with the
 * form's name, forms that went out lead with their people. Both layouts hand rowLines a list in
 * which false stands for a line that does not apply, and they share the helpers for place, role
 * and name. The viewer's relation to the form and the connection also decide whether the row can
 * be edited or synced.
 */
import { AppConstants, OfflineFormStatus } from '../../core/constants/app-constants';
import { isBlank, isPresent } from '../../core/helpers/blank';
import { isSameId } from '../../core/helpers/ids';
import { ListViewer } from './list-viewer';
import type { FormRecord } from './row-records';
import {
  RowLine,
  RowView,
  Translate,
  birthDate,
  labelled,
  nameLine,
  actionsOf,
  rowLines,
  textOf,
  timeOf,
} from './row-view';

const { checkWorkFlow, formStatus, formTypes, roleId } = AppConstants;

/** What the phone can do right now with the forms that it keeps. */
export interface OfflineState {
  isOnline: boolean;
  /** The servers are being asked what became of the forms. */
  statusLoading: boolean;
}

/** Whom a form goes to and who fills it, as far as the viewer is concerned. */
interface Roles {
  isSender: boolean;
  isRecipient: boolean;
  toPartner: boolean;
  toPatient: boolean;
}

export function formRow(
  row: FormRecord,
  formType: string | undefined,
  viewer: ListViewer,
  offline: OfflineState,
  translate: Translate,
): RowView {
  // The flags do not exclude each other: a viewer may be sender and recipient of one form, so the
  // order in which the helpers test them matters.
  const roles: Roles = {
    isSender: isSameId(viewer.userId, row.fromId),
    isRecipient: isSameId(viewer.userId, row.recipient_id),
    toPartner: isSameId(row.fgrp, roleId.partner),
    toPatient: isSameId(row.fgrp, roleId.patient),
  };
  const isOffline = formType === formTypes.offline;
  const isDraft = formType === formTypes.draft;
  // Always false for forms that are not kept on the phone, so those never offer Sync.
  const hasAnswers = isOffline && !!row.isFormDataExist;
  // Sync waits while statuses are loading, since the answer may turn the form into a submitted
  // one.
  const canSync = hasAnswers && offline.isOnline && !offline.statusLoading;
  // A missing count must not reach the comparison: Number(undefined) is NaN, which differs from
  // every number and would mark the row unread.
  const isUnread = isPresent(row.unreadCount) && Number(row.unreadCount) !== formStatus.read;
  const common = { row, viewer, roles, translate };

  // There are two ways to be editable: answers on the phone that are not synced, while no statuses
  // are loading, or allowEdit in the record for whoever fills the form. The Sync mark takes the
  // chevron's place, and once row.sync is set it reads 'done' and the row is disabled.
  return {
    lines:
      isOffline || isDraft
        ? draftLines(common, isDraft && viewer.isCollaborative)
        : sentLines(common),
    time: timeOf(row.time),
    isBright: isUnread,
    isUnread,
    isDisabled: !!row.sync || (isOffline && row.status === OfflineFormStatus.SUBMITTED),
    hasChevron: !canSync,
    isEditable:
      (hasAnswers && !offline.statusLoading && !row.sync) ||
      (isSameId(row.allowEdit, AppConstants.allowEditValue) && isFiller(row, roles)),
    sync: canSync ? (row.sync ? 'done' : 'due') : undefined,
    ...actionsOf(row, viewer),
  };
}

interface Common {
  row: FormRecord;
  viewer: ListViewer;
  roles: Roles;
  translate: Translate;
}

/** Forms that went out are known by their people, then by their name. */
function sentLines({ row, viewer, roles, translate }: Common): RowLine[] {
  // The people are chosen by facing_new, while identityOf, roleOf and isFiller go by staff_facing.
  const isForPractitioner = isSameId(row.facing_new, checkWorkFlow.practitionerFacing);
  const patient = translate('GENERAL.PATIENT');
  // Without a crossTenantId no form counts as another organisation's, and no owner is named.
  const isElsewhere =
    isPresent(viewer.crossTenantId) && !isSameId(viewer.crossTenantId, row.tenantId);
  return rowLines(
    { text: peopleOf(row, roles), look: 'title accent' },
    !viewer.isInPatientGroup &&
      isForPractitioner && {
        text: labelled(translate('LABELS.PATIENT'), row.patientDisplayName),
        look: 'accent',
      },
    ...placeLines({ row, viewer, translate }),
    { text: '', pieces: identityOf(row, roles, viewer, translate), look: 'accent' },
    { text: roleOf(row, roles), look: 'accent' },
    viewer.isInPatientGroup &&
      isPresent(row.caregiver_userid) && { text: labelled(patient, row.caregiver_displayname) },
    nameLine(formName(row.formName, isElsewhere, row), { look: 'strong accent' }),
    roles.isRecipient && { text: textOf(row.message) },
  );
}

/** Drafts and forms on the phone are known by their name, then by their patient. */
function draftLines({ row, viewer, roles, translate }: Common, showsAuthors: boolean): RowLine[] {
  const isElsewhere = isPresent(viewer.crossTenantId) && !isSameId(viewer.tenantId, row.tenantId);
  // Of the patient, also where a relative is to fill in the form.
  const born = birthDate(isPresent(row.caregiver_dob) ? row.caregiver_dob : row.patientDOB);
  const mrn = isPresent(row.IdentityValue) ? row.IdentityValue : row.caregiverIdentityValue;
  // bracketed turns an empty label into an empty string, which the filter then drops, so no bare
  // brackets show.
  const identity = [
    labelled(translate('LABELS.DOB'), born),
    bracketed(labelled(translate('LABELS.MRN'), mrn)),
  ].filter(isPresent);
  const lastAuthor = [row.modified_firstname, row.modified_lastname].filter(isPresent).join(' ');
  // The two author lines are for drafts of a collaborative viewer; forms kept on the phone go
  // without them, as formRow passes false.
  return rowLines(
    nameLine(formName(row.formname, isElsewhere, row), { look: 'title' }),
    ...placeLines({ row, viewer, translate }),
    { text: roleOf(row, roles), look: 'accent' },
    viewer.isInPatientGroup &&
      isPresent(row.caregiver_userid) && {
        text: labelled(translate('GENERAL.PATIENT'), row.caregiver_displayname),
      },
    // A form without a patient names its author in the patient's place.
    row.patientName !== row.createdUser && {
      text: labelled(translate('GENERAL.PATIENT'), row.patientDisplayName ?? row.patientName),
    },
    !viewer.hasPatientRole && { text: '', pieces: identity },
    showsAuthors && { text: labelled(translate('LABELS.CREATED'), row.createdUser) },
    showsAuthors && { text: labelled(translate('LABELS.LAST_MODIFIED'), lastAuthor) },
    roles.isRecipient && { text: textOf(row.message) },
  );
}

/**
 * Admission and site, for both layouts. Entries may be false, so the result is to be spread into
 * the arguments of rowLines.
 */
function placeLines({ row, viewer, translate }: Omit<Common, 'roles'>): (RowLine | false)[] {
  return [
    viewer.hasAdmissions && { text: labelled(translate('LABELS.ADMISSION'), row.admissionName) },
    !viewer.isInPatientGroup &&
      viewer.isMultiSite && { text: textOf(row.siteName), look: 'accent' },
  ];
}

/** A form of another organisation says whose it is. */
function formName(name: string | null | undefined, isElsewhere: boolean, row: FormRecord): string {
  // The owner follows the name without a space, as in 'Intake(North)'; a blank tenant name adds
  // nothing.
  const owner = isElsewhere ? bracketed(row.tenantName, '()') : '';
  return textOf(name) + owner;
}

/**
 * Picks the names that head a sent form. The first case that fits wins, so the partner's case has
 * to come before the sender's, which would otherwise catch a partner form seen by its sender.
 */
function peopleOf(row: FormRecord, { isSender, isRecipient, toPartner }: Roles): string {
  const isForPractitioner = isSameId(row.facing_new, checkWorkFlow.practitionerFacing);
  const isForStaff = isSameId(row.facing_new, checkWorkFlow.staffFacing);
  if (toPartner && !isForPractitioner && !isRecipient) {
    return join(row.caregiver_displayname, bracketed(row.patientName, '()'));
  }
  // Belongs to patientFirstname in the last return. For a recipient, or a form that is not
  // practitioner-facing, it is empty and join drops it.
  const lastName = !isRecipient && isForPractitioner ? row.patientLastname : '';
  if (isSender && !isForPractitioner) return join(row.patientDisplayName, lastName);
  if (isRecipient || isForStaff) return join(row.fromName, lastName);
  return join(isForPractitioner ? row.patientFirstname : row.patientName, lastName);
}

function identityOf(
  row: FormRecord,
  { isSender, isRecipient, toPatient }: Roles,
  viewer: ListViewer,
  translate: Translate,
): string[] {
  const isForStaff = isSameId(row.staff_facing, checkWorkFlow.staffFacing);
  // Viewers with the patient role get no pieces. Of the others, the sender gets them, and so does
  // a viewer who is not the recipient, unless the form is staff-facing.
  if (viewer.hasPatientRole || !(isSender || (!isRecipient && !isForStaff))) return [];
  const dob = (date: string | null | undefined) =>
    labelled(translate('LABELS.DOB'), birthDate(date));
  const mrn = (value: unknown) => bracketed(labelled(translate('LABELS.MRN'), value));
  // The caregiver's details are for forms to a patient, seen by a viewer without alternate
  // contacts. Their MRN also needs a blank IdentityValue, so two numbers never stand side by side.
  const showsCaregiver = toPatient && !viewer.hasAlternateContacts;
  return [
    toPatient && isPresent(row.patientDob) ? dob(row.patientDOB) : '',
    mrn(row.IdentityValue),
    showsCaregiver ? dob(row.caregiver_dob) : '',
    showsCaregiver && isBlank(row.IdentityValue) ? mrn(row.caregiverIdentityValue) : '',
  ].filter(isPresent);
}

function roleOf(row: FormRecord, { isSender, isRecipient }: Roles): string {
  const isForPractitioner = isSameId(row.staff_facing, checkWorkFlow.practitionerFacing);
  const isForStaff = isSameId(row.staff_facing, checkWorkFlow.staffFacing);
  if (isSender) {
    // A sender who is also the recipient sees recipient_role_name, unless the form is
    // practitioner-facing; every other sender sees patienUser_role_name.
    const isForOthers = isForPractitioner || !isRecipient;
    return textOf(isForOthers ? row.patienUser_role_name : row.recipient_role_name);
  }
  // The recipient, and whoever looks at a staff-facing form, sees the sender's role; the rest see
  // the recipient's.
  return textOf(isRecipient || isForStaff ? row.from_role_name : row.recipient_role_name);
}

/** Staff-facing forms are filled by whoever sent them, all others by their recipient. */
function isFiller(row: FormRecord, { isSender, isRecipient }: Roles): boolean {
  return isSameId(row.staff_facing, checkWorkFlow.staffFacing) ? isSender : isRecipient;
}

/**
 * The pair is taken apart by character: 'North' with '()' gives '(North)', and without a second
 * argument it gives '[North]'. A blank value gives an empty string, which callers can filter out
 * or append.
 */
function bracketed(value: unknown, [open, close] = '[]'): string {
  return isBlank(value) ? '' : `${open}${String(value)}${close}`;
}

/**
 * Blank parts go before the joining, so a missing name leaves no stray space.
 */
function join(...parts: unknown[]): string {
  return parts.filter(isPresent).join(' ');
}

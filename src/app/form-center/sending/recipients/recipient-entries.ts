import { AppConstants } from '../../../core/constants/app-constants';
import { isPresent } from '../../../core/helpers/blank';
import { isConfigTrue } from '../../../core/helpers/config-flag';
import { isOptedIn, type RecipientRecord } from '../../../core/people/recipients';
import type { AlternateContactRow } from '../../../core/people/user-row';
import {
  getAlternateContactDisplayName,
  getPatientDisplayName,
} from '../../../core/ui/display-names';
import type { TextService } from '../../../core/ui/text-service';
import type { FormRecipientRow } from '../form-view-data';

export const tagPrefix = 'tag-';

export interface FormTagRow {
  id: number | string;
  tag_name?: string;
}

/** Somebody, or a group, that can be tapped in the chooser. */
interface Choosable {
  /** As the selection and the send list have it: who acts for a patient has that patient's after "--". */
  id: string;
  displayName: string;
  /** What the list shows after the name. */
  note: string;
  isNotContactable: boolean;
  /** Has an account and takes mail or text messages too, so the sender chooses the way. */
  hasBothChannels: boolean;
}

export interface ContactEntry extends Choosable {
  contact: AlternateContactRow;
}

export interface RecipientEntry extends Choosable {
  /** Whom the form is about if it goes to this person. */
  patientId: string;
  /** Unset for a user tag. */
  row?: FormRecipientRow;
  contacts: readonly ContactEntry[];
}

export interface EntryContext {
  texts: Pick<TextService, 'translate'>;
  canGetForm(person: RecipientRecord): boolean;
  showsSite: boolean;
}

/** A form can be about any patient, also one whom nobody can reach. */
export function patientEntry(row: FormRecipientRow, context: EntryContext): RecipientEntry {
  const format = AppConstants.displayNamePatientCaregiverFormat;
  const entry = personEntry(row, context, format);
  return { ...entry, id: entry.patientId, isNotContactable: false, contacts: [] };
}

export function userEntry(listed: FormRecipientRow, context: EntryContext): RecipientEntry {
  const row = { ...listed, sitename: listed.sitename || listed.siteName };
  const contacts = (row.alternateContacts ?? []).map((contact) => ({
    id: `${contact.userId}--${row.userid}`,
    contact,
    displayName: getAlternateContactDisplayName(context.texts, contact),
    note: accountNote(contact, context),
    ...reachOf(contact, context),
  }));
  return { ...personEntry(row, context), contacts };
}

export function tagEntry({ id, tag_name }: FormTagRow, { texts }: EntryContext): RecipientEntry {
  return {
    id: tagPrefix + id,
    patientId: '',
    displayName: tag_name ? `${tag_name} [${texts.translate('GENERAL.USER_TAG')}]` : '',
    note: '',
    isNotContactable: false,
    hasBothChannels: false,
    contacts: [],
  };
}

/** A row as the viewer takes it: that of a caregiver answers to its `caregiver_userid`. */
export function asRecipient(row: FormRecipientRow): FormRecipientRow {
  const { userId, caregiver_userid: userid } = row;
  return userid ? { ...row, userid, compainedId: `${userId}--${userid}` } : row;
}

function personEntry(row: FormRecipientRow, context: EntryContext, format?: string) {
  const personId = String(row.userId || row.userid);
  const isCaregiver = row.role === AppConstants.roleName.caregiver && !!row.caregiver_userid;
  const name = getPatientDisplayName(context.texts, row, AppConstants.patientValue, format) ?? '';
  const notes = [
    accountNote(row, context),
    isPresent(row.naTags) && `(${row.naTagNames})`,
    context.showsSite && isPresent(row.sitename) && `- ${row.sitename}`,
  ];
  return {
    id: isCaregiver ? `${personId}--${row.caregiver_userid}` : personId,
    patientId: isCaregiver ? String(row.caregiver_userid) : personId,
    row,
    displayName: name.trim(),
    note: notes.filter(Boolean).join(' '),
    ...reachOf(row, context),
  };
}

function accountNote(person: RecipientRecord, { texts }: EntryContext): string {
  if (isConfigTrue(person.password)) return `(${texts.translate('GENERAL.ENROLLED')})`;
  return person['tag_type_id'] ? '' : `(${texts.translate('GENERAL.VIRTUAL')})`;
}

function reachOf(person: RecipientRecord, context: EntryContext) {
  return {
    isNotContactable: !context.canGetForm(person),
    hasBothChannels: isConfigTrue(person.password) && isOptedIn(person),
  };
}

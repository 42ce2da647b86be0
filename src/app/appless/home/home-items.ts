/*
 * Gives forms and documents, whose records spell their fields differently, one common row shape,
 * so that they can be named, sorted and filtered alike. The two mappers settle which spelling
 * counts, and itemType records which list a row belongs to. The remaining functions only read
 * finished rows. They rely on the mappers for dates that are seconds or undefined, never NaN.
 */
import { AppConstants } from '../../core/constants/app-constants';
import type { Id } from '../../core/helpers/ids';
import type { SignatureRequest } from '../../document-center';
import type { OpenedForm } from '../appless-navigation-service';

export type FormItemType = 'form' | 'completedForm' | 'downloadForm';
export type DocumentItemType = 'document' | 'completedDocument' | 'downloadDocument';

/** A worklist's row or an entry of the downloads; the two name the same things apart. */
export interface FormEntry extends OpenedForm {
  formName?: string;
  form_name?: string;
  sender?: string | null;
  createdUser?: string | null;
  created_date?: Id;
  submittedDate?: Id;
  sentDate?: Id;
  /** The viewer shows it as the day of the submission. */
  sent?: Id | null;
  sentId?: Id;
  sent_id?: Id;
  /** Of the downloads; a worklist's row has a relative's patient apart. */
  patientName?: string | null;
  caregiver_displayname?: string | null;
}

/** A signature request or an entry of the downloads. */
export interface DocumentEntry extends Partial<SignatureRequest> {
  documentId?: number;
  documentName?: string;
  sender?: string;
  sentDate?: Id;
  tenantDetails?: { senderTenant?: Id };
  fileshareId?: string;
  senderUserId?: Id;
  patientName?: string | null;
}

interface Item {
  id: Id;
  name: string;
  initiatorName: string;
  /** Seconds since the epoch. */
  sentDate?: number;
}

export type FormItem = Item & { itemType: FormItemType; form: FormEntry };
export type DocumentItem = Item & Omit<DocumentEntry, keyof Item> & { itemType: DocumentItemType };
export type ApplessHomeItem = FormItem | DocumentItem;

export function isFormItem(item: ApplessHomeItem): item is FormItem {
  // Document records are spread whole into their rows, so none may bring a property named form, or
  // it would pass for a form here.
  return 'form' in item;
}

/** A form and a document may have the same id. */
export function keyOf({ itemType, id }: ApplessHomeItem): string {
  // The type also keeps the lists apart: "form/57" and "completedForm/57" are two keys.
  return `${itemType}/${id}`;
}

export function mapFormData(entry: FormEntry, itemType: FormItemType, position: number): FormItem {
  const ids = {
    formId: entry.formId ?? entry.form_id,
    formSubmissionId: entry.formSubmissionId ?? entry.form_submission_id ?? undefined,
    sentId: entry.sentId ?? entry.sent_id,
  };
  // A download row has its position as id, so the id holds only as long as the order does. A
  // pending form keeps its entry as it is. For the others the order of the spread counts: the
  // entry's own sent wins over submittedDate, and the settled ids come last to win over both
  // spellings.
  return {
    itemType,
    id: itemType === 'downloadForm' ? position : (entry.id ?? ''),
    name: entry.formName ?? entry.form_name ?? '',
    initiatorName: entry.sender || 'Unknown Sender',
    sentDate: Number(entry.created_date ?? entry.submittedDate ?? entry.sentDate) || undefined,
    form: itemType === 'form' ? entry : { sent: entry.submittedDate, ...entry, ...ids },
  };
}

export function mapDocumentData(entry: DocumentEntry, itemType: DocumentItemType): DocumentItem {
  const dates = {
    document: entry.createdOn,
    completedDocument: entry.signedOn ?? entry.createdOn,
    downloadDocument: entry.sentDate,
  };
  // The entry goes first, so that the settled values replace its own. A missing date becomes NaN
  // in Number and then undefined, as does a date of 0.
  return {
    ...entry,
    itemType,
    id: (itemType === 'downloadDocument' ? entry.documentId : entry.id) ?? '',
    name: entry.documentName ?? entry.displayText?.text ?? '',
    initiatorName: entry.sender ?? entry.owner ?? '',
    sentDate: Number(dates[itemType]) || undefined,
    senderTenant: entry.senderTenant ?? entry.tenantDetails?.senderTenant,
  };
}

export function getSenderName(item: ApplessHomeItem): string {
  // An empty or missing createdUser falls through to the initiator's name, as do documents and
  // download rows.
  return (
    (isFormItem(item) && item.itemType !== 'downloadForm' && item.form.createdUser) ||
    item.initiatorName
  );
}

/** For whom a relative gets it. */
export function patientOf(item: ApplessHomeItem): string {
  if (!isFormItem(item)) return item.patientName || item.document?.associatePatient || '';
  const { caregiver_displayname, patientName } = item.form;
  return (item.itemType === 'downloadForm' ? patientName : caregiver_displayname)?.trim() ?? '';
}

export function sortByDateDesc(items: readonly ApplessHomeItem[]): ApplessHomeItem[] {
  // Copied first, because sort works in place and the caller's list must stay as it is. Rows
  // without a date count as 0 and so end up last.
  return [...items].sort((a, b) => (b.sentDate ?? 0) - (a.sentDate ?? 0));
}

export function thirtyDaysBefore(now: Date): Date {
  const then = new Date(now);
  // A day below 1 runs back into the month before: on December 26 the sum is -4, which gives
  // November 26. The local time of day stays the same.
  then.setDate(then.getDate() - 30);
  return then;
}

/** From the start of that day, in the device's zone. */
export function ofLast30Days(
  items: readonly ApplessHomeItem[],
  now = new Date(),
): ApplessHomeItem[] {
  // setHours answers in milliseconds, hence the factor of 1000 below. A row without a date counts
  // as 1970 and drops out.
  const start = thirtyDaysBefore(now).setHours(0, 0, 0, 0);
  return items.filter(({ sentDate = 0 }) => sentDate * 1000 >= start);
}

export function formStatusOf({ itemType }: FormItem): string {
  // A download row gets the pending status as well, since only completedForm is singled out.
  return itemType === 'completedForm'
    ? AppConstants.formCompletedStatus
    : AppConstants.formPendingStatus;
}

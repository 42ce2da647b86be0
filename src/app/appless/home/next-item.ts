/*
 * Works out what to offer after an item is finished: it takes the finished row out of the pending
 * ones, counts the rest by kind and picks a header by type and status. The first row left becomes
 * the next item, so the caller's order decides what is offered.
 */
import { AppConstants } from '../../core/constants/app-constants';
import type { AppLessHomeNext } from '../../core/state/shared-events';
import { isFormItem, type ApplessHomeItem } from './home-items';

const formHeaders: Record<string, string | undefined> = {
  [AppConstants.formCompletedStatus]: 'MESSAGES.FORM_ALREADY_COMPLETED',
  [AppConstants.formDraftStatus]: 'MESSAGES.FORM_IN_DRAFT',
  [AppConstants.formArchivedStatus]: 'MESSAGES.FORM_ALREADY_ARCHIVED',
  [AppConstants.formOfflineStatus]: 'MESSAGES.FORM_OFFLINE',
};

const documentHeaders: Record<string, string | undefined> = {
  SIGNED: 'MESSAGES.DOCUMENT_ALREADY_SIGNED',
  ARCHIVE: 'MESSAGES.DOCUMENT_ALREADY_ARCHIVED',
  SIGN_APPROVAL: 'MESSAGES.DOCUMENT_PENDING_APPROVAL',
  SANP_SIGN_APPROVAL: 'MESSAGES.DOCUMENT_SNAP_SIGN_APPROVAL',
};

export interface NextItemOffer {
  header: string;
  /** How much is left, in words. */
  more: string;
  next: ApplessHomeItem;
}

/** What to offer once an item is finished or has turned out closed; nothing when nothing is left. */
export function nextItemOffer(
  { type, id, status = '' }: AppLessHomeNext,
  pending: readonly ApplessHomeItem[],
): NextItemOffer | undefined {
  // The id of "FORM" names the form's design, which no row goes by.
  const finishedType = type === 'FORM' ? undefined : type.toLowerCase();
  // A row goes only if kind and id both match. Number makes "57" and 57 equal; an id such as "abc"
  // becomes NaN, which equals nothing, so its row stays.
  const left = pending.filter(
    (row) => row.itemType !== finishedType || Number(row.id) !== Number(id),
  );
  if (!left.length) return undefined;

  const forms = left.filter(isFormItem).length;
  const documents = left.length - forms;
  // A count of 0 is filtered out, so one form and no document read "1 more form(s)", without a
  // stray "and".
  const more = [forms && `${forms} more form(s)`, documents && `${documents} more document(s)`]
    .filter(Boolean)
    .join(' and ');
  return { header: headerOf(type, status), more, next: left[0] };
}

function headerOf(type: AppLessHomeNext['type'], status: string): string {
  if (type === 'FORM') return formHeaders[status] ?? 'MESSAGES.FORM_ALREADY_CANCELLED';
  // The lookup is exact. A status that the table lacks, such as the default empty one or "signed"
  // in small letters, reads as cancelled.
  if (type === 'DOCUMENT') return documentHeaders[status] ?? 'MESSAGES.DOCUMENT_ALREADY_CANCELLED';
  return 'MESSAGES.SUBMISSION_IS_SAVED';
}

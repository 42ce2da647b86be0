import { AppConstants } from '../../core/constants/app-constants';
import { storageKeys } from '../../core/constants/storage-keys';
import type { RowActionButtons } from '../../shared-ui/row-actions/row-action-buttons';

const { formTypes } = AppConstants;

export type FormType = (typeof formTypes)[keyof typeof formTypes];

export interface WorklistTab {
  formType: FormType;
  formStatus: string;
  /** A translation key. */
  subHead: string;
  buttons: readonly (keyof typeof RowActionButtons)[];
  /** Under which its search text is remembered. */
  searchKey?: string;
}

/** The navigation state with which a worklist may be opened. */
export interface WorklistState {
  /** Whatever the user has searched for last. */
  showsAll?: boolean;
}

const tabs: readonly WorklistTab[] = [
  {
    formType: formTypes.pending,
    formStatus: AppConstants.formPendingStatus,
    subHead: 'LABELS.PENDING_FORMS',
    buttons: ['reminder', 'cancel'],
    searchKey: storageKeys.searchMyFormWorkPending,
  },
  {
    formType: formTypes.completed,
    formStatus: AppConstants.formCompletedStatus,
    subHead: 'LABELS.COMPLETED_FORMS',
    buttons: ['archive', 'cancel'],
    searchKey: storageKeys.searchMyFormWorkCompleted,
  },
  {
    formType: formTypes.archived,
    formStatus: AppConstants.formArchivedStatus,
    subHead: 'LABELS.ARCHIVED_FORMS',
    buttons: ['restore', 'cancel'],
    searchKey: storageKeys.searchMyFormWorkArchived,
  },
  {
    formType: formTypes.draft,
    formStatus: AppConstants.formDraftStatus,
    subHead: 'LABELS.DRAFT_FORMS',
    buttons: ['cancelDraft'],
    searchKey: storageKeys.searchMyFormWorkDraft,
  },
  {
    formType: formTypes.offline,
    formStatus: AppConstants.formOfflineStatus,
    subHead: 'LABELS.OFFLINE_FORMS',
    buttons: ['delete'],
  },
];

/** The last update of a completed form is its submission: what has just come in stands on top. */
export function isDatedByUpdate(formType: string): boolean {
  return formType === formTypes.draft || formType === formTypes.completed;
}

export function findTab(type: unknown, hasOfflineForms = true): WorklistTab | undefined {
  if (type === formTypes.offline && !hasOfflineForms) return undefined;
  return tabs.find(({ formType }) => formType === type);
}

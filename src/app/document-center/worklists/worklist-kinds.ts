/*
 * Defines the three worklists and turns a signature request into a row for one of them. The kind
 * decides which buttons a row has at all, and the request together with the viewer decides which
 * of these show. A route parameter is matched to its kind first, and that kind is then passed
 * along for each row.
 */
import { Privileges } from '../../core/constants/privileges';
import { signatureStatus } from '../../core/constants/signature-status';
import { storageKeys } from '../../core/constants/storage-keys';
import type { Id } from '../../core/helpers/ids';
import {
  type RowActionButton,
  RowActionButtons,
} from '../../shared-ui/row-actions/row-action-buttons';
import type { SignatureRequest } from '../records';

type RowAction = 'resend' | 'cancel' | 'archive' | 'restore';

export interface WorklistKind {
  /** The last part of the route. */
  type: string;
  subHead: string;
  actions: readonly RowAction[];
  documentStatus: string;
  searchKey: string;
}

/**
 * Keeps all fields of the request, so a row can stand in for it.
 */
export interface WorklistRow extends SignatureRequest {
  displayLabel: string;
  swipeButtons: RowActionButton[];
}

/**
 * What the button rules need to know of the user, passed in so that they depend on no service.
 */
export interface WorklistViewer {
  userId?: Id;
  isPatient: boolean;
  has(privilege: Privileges): boolean;
}

export const worklistKinds: readonly WorklistKind[] = [
  {
    type: 'pending-documents',
    subHead: 'LABELS.PENDING_DOCUMENTS',
    actions: ['resend', 'cancel'],
    documentStatus: signatureStatus.signaturePendingStatus,
    searchKey: storageKeys.searchMyDocPending,
  },
  {
    type: 'completed-documents',
    subHead: 'LABELS.COMPLETED_DOCUMENTS',
    actions: ['archive'],
    documentStatus: signatureStatus.signatureSignedStatus,
    searchKey: storageKeys.searchMyDocCompleted,
  },
  {
    type: 'archived-documents',
    subHead: 'LABELS.ARCHIVED_DOCUMENTS',
    actions: ['restore'],
    documentStatus: signatureStatus.signatureArchiveStatus,
    searchKey: storageKeys.searchMyDocArchived,
  },
];

const permissions: Record<RowAction, string> = {
  resend: '',
  cancel: Privileges.cancelSignatureRequest,
  archive: Privileges.allowArchiveDocuments,
  restore: Privileges.allowArchiveDocuments,
};

/**
 * Matches exactly and takes unknown input; anything but one of the three types gives undefined.
 */
export function worklistKindOf(type: unknown): WorklistKind | undefined {
  return worklistKinds.find((kind) => kind.type === type);
}

export function worklistRow(
  request: SignatureRequest,
  { actions }: WorklistKind,
  viewer: WorklistViewer,
): WorklistRow {
  // Hidden buttons stay in the list with show set to false, so readers have to filter by it. A
  // document without a title gets an empty label.
  return {
    ...request,
    displayLabel: request.displayText?.text ?? '',
    swipeButtons: actions.map((action) => ({
      ...RowActionButtons[action],
      permission: permissions[action],
      show: showDocumentSwipeButton(action, request, viewer),
    })),
  };
}

function showDocumentSwipeButton(
  action: RowAction,
  request: SignatureRequest,
  viewer: WorklistViewer,
): boolean {
  switch (action) {
    case 'resend':
      // Ids are compared as strings because '34' and 34 mean the same user. Somebody must be there
      // to sign: an id of 0 or a missing signer turns into 0 or NaN and does not count, but an
      // associate alone is enough.
      return (
        viewer.has(Privileges.allowArchiveDocuments) &&
        String(request.ownerId) === String(viewer.userId) &&
        request.signatureStatus === signatureStatus.signaturePendingStatus &&
        [request.signatureByUsers, request.associateSignatureByUsers].some((signer) =>
          Number(signer?.userId),
        )
      );
    case 'cancel':
      // A patient may not cancel, whatever privileges he has.
      return !viewer.isPatient && viewer.has(Privileges.cancelSignatureRequest);
    case 'archive':
      return viewer.has(Privileges.allowArchiveDocuments);
    case 'restore':
      // Here the request alone decides: once archived for the whole account, it can't be restored
      // from a row.
      return !request.accountLevelArchived;
  }
}

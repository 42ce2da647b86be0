import { signatureStatus } from '../../core/constants/signature-status';
import { isBlank, isPresent, isTrueValue } from '../../core/helpers/blank';
import { isSameId } from '../../core/helpers/ids';
import { ListViewer } from './list-viewer';
import type { DocumentRecord } from './row-records';
import { RowView, Translate, labelled, actionsOf, rowLines, textOf, timeOf } from './row-view';

const waiting: readonly unknown[] = [
  signatureStatus.signaturePendingStatus,
  signatureStatus.signatureApprovalStatus,
];

export function documentRow(
  row: DocumentRecord,
  viewer: ListViewer,
  translate: Translate,
): RowView {
  return {
    lines: rowLines(
      { text: textOf(row.displayText?.text), look: 'title accent short' },
      !viewer.isInPatientGroup &&
        viewer.isMultiSite && { text: textOf(row.siteName), look: 'strong' },
      { text: typeAndPerson(row, viewer, translate) },
      showsPatient(row, viewer) && {
        text: labelled(translate('GENERAL.PATIENT'), row.document?.associatePatient),
      },
      viewer.hasAdmissions && { text: textOf(row.admissionName), look: 'strong' },
    ),
    time: timeOf(dateOf(row)),
    isBright: row.isRead === false,
    isUnread: row.isRead === false,
    isArchiving: !!row.archiveing,
    hasChevron: true,
    ...actionsOf(row, viewer),
  };
}

/** Who else has to do with the document: for its signer the sender, for everybody else the signer. */
function typeAndPerson(row: DocumentRecord, viewer: ListViewer, translate: Translate): string {
  const name = textOf(row.type?.name);
  const signer = row.signatureByUsers;
  // 0 stands for nobody in particular.
  if (!isTrueValue(row.type?.allowRecipientRoles) || isSameId(signer?.userId, 0)) return name;
  const isSigner = isSameId(signer?.userId, viewer.userId);
  const other = isSigner ? row.owner : signer?.displayName;
  if (isBlank(other)) return name;
  // The labels also head fields, where they begin with a capital.
  return isSigner
    ? `${name} ${translate('LABELS.FROM').toLowerCase()} ${other}`
    : `${name} ${translate('LABELS.SEND_TO').toLowerCase()} ${other}`;
}

function showsPatient(row: DocumentRecord, viewer: ListViewer): boolean {
  const readerOrSigner = viewer.isInPatientGroup ? viewer.userId : row.signatureByUsers?.userId;
  return isPresent(row.document?.associatePatientDetails) || isForAnother(row, readerOrSigner);
}

/** A caregiver may get the same document for each of their patients. */
export function isForAnother(
  { caregiverAssociatePatient: patient }: DocumentRecord,
  userId: unknown,
): boolean {
  return Number(patient) > 0 && !isSameId(patient, userId);
}

/** When it was sent, or when it was signed. */
function dateOf({ signatureStatus: status, createdOn, signedOn }: DocumentRecord): unknown {
  if (waiting.includes(status)) return createdOn;
  return status === signatureStatus.signatureSignedStatus ? signedOn : undefined;
}

/*
 * Decides from plain arguments which document sources are offered and whether a person has to be
 * chosen before one. Nothing here keeps state or calls a service, so the rules can be tested as
 * tables. With several sites a person comes first because that person tells the site.
 */
import { AppConstants } from '../../core/constants/app-constants';
import { FolderType } from '../../core/constants/enumerations';
import type { FileSource } from '../files/file-rules';
import type { SignatureRequestType } from '../records';

/**
 * Each entry carries a file source or a folder type, and whoever handles the choice can tell by
 * which of the two is there.
 */
export type SourceOption = { id: string; text: string } & (
  { source: FileSource } | { folderType: FolderType }
);

export type PersonKind =
  typeof AppConstants.recipient | typeof AppConstants.patientValue | typeof AppConstants.associate;

export type PeopleFlags = Pick<
  SignatureRequestType,
  'allowRecipientRoles' | 'allowAssociateRoles' | 'allowAssociatePatient'
>;

const { docSourceCam, docSourceGallery, docSourceScan, docSourceiCloud } = AppConstants;

/** The entries of the source sheet, in their order. */
export function sourceOptions(
  device: 'ios' | 'android' | 'web',
  hasDocumentManagement: boolean,
): SourceOption[] {
  const gallery = device === 'ios' ? 'OPTIONS.FROM_PHOTO_LIBRARY' : 'OPTIONS.FROM_GALLERY';
  // An entry that the device lacks becomes false and keeps its place until the filter, so the
  // order written here is the order shown.
  const options: (SourceOption | false)[] = [
    { id: 'action-camera', text: 'OPTIONS.FROM_CAMERA', source: docSourceCam },
    device !== 'web' && { id: 'action-scan', text: 'OPTIONS.FROM_SCANNER', source: docSourceScan },
    { id: 'action-gallery', text: gallery, source: docSourceGallery },
    device === 'ios' && {
      id: 'action-icloud',
      text: 'OPTIONS.FROM_ICLOUD',
      source: docSourceiCloud,
    },
    hasDocumentManagement
      ? {
          id: 'action-document-folder',
          text: 'OPTIONS.FROM_DOCUMENT_UPLOADS',
          folderType: FolderType.documentFolder,
        }
      : {
          id: 'action-filing',
          text: 'OPTIONS.FROM_FILING_CENTERS',
          folderType: FolderType.fillingCenter,
        },
  ];
  return options.filter((option) => option !== false);
}

/** Whether the form shows the field. Otherwise the person was chosen only to tell the site. */
export function asksFor(kind: PersonKind, type: PeopleFlags): boolean {
  // The keys have to equal the values of the constants behind PersonKind, or the lookup would find
  // nothing.
  return {
    recipient: type.allowRecipientRoles,
    patient: type.allowAssociatePatient,
    associate: type.allowAssociateRoles,
  }[kind];
}

/** With several sites and no associated patient, it is the signer who tells the site. */
export function signerDecidesSite(type: PeopleFlags, isMultiSite: boolean): boolean {
  // With several sites, a type with recipient and delegated staff gives true. Adding an associated
  // patient makes it false, as the patient then tells the site.
  const hasSigner = type.allowRecipientRoles || type.allowAssociateRoles;
  return isMultiSite && hasSigner && !type.allowAssociatePatient;
}

export interface StepBeforeSource {
  /** Whom the user chooses first. */
  chooser?: PersonKind;
  /** The recipient can't be chosen before the patient. */
  locksRecipient?: boolean;
}

export function stepBeforeSource(
  type: PeopleFlags,
  isMultiSite: boolean,
  siteCount: number,
): StepBeforeSource {
  const { allowRecipientRoles: recipient, allowAssociateRoles: associate } = type;
  if (!isMultiSite) return {};
  // This test comes before those for the signers: the patient settles the site, so a recipient has
  // to wait. A type with the patient alone has nothing to lock.
  if (type.allowAssociatePatient) return recipient || associate ? { locksRecipient: true } : {};
  // Where a type allows both, the recipient is asked for and not the delegated staff.
  if (recipient) return { chooser: AppConstants.recipient };
  if (associate) return { chooser: AppConstants.associate };
  // The type asks for nobody, yet with two sites a recipient is chosen just to tell the site. A
  // count of 0 leads there too, since only exactly one site needs no question.
  return siteCount === 1 ? {} : { chooser: AppConstants.recipient };
}

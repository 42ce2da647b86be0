import { SignatureConstants } from '../../core/constants/signature-constants';
import type { ChosenPerson, RequestChoices, SignatureRequestType } from '../../document-center';

const colours = SignatureConstants.backgroundColor;

/** What a design is about. Of the chosen people it holds only those whom the type asks for. */
export interface Design {
  type: SignatureRequestType;
  senderId: number;
  allowPersonalSignature: boolean;
  recipient?: ChosenPerson;
  associate?: ChosenPerson;
}

export interface DocumentSigner {
  /** 0 for the patient who signs on the sender's device. */
  id: number;
  name: string;
  /** Of a recipient who is a patient: others may have the same name. */
  born: string;
  /** The sender may be listed twice, so the id alone does not tell entries apart. */
  identifier: string;
  borderColor: string;
  pendingApproveUser: boolean;
}

export function designOf(
  type: SignatureRequestType,
  senderId: number,
  { allowPersonalSignature, recipient, associate }: RequestChoices,
): Design {
  return {
    type,
    senderId,
    allowPersonalSignature: Boolean(allowPersonalSignature),
    recipient: type.allowRecipientRoles && recipient?.id ? recipient : undefined,
    associate: type.allowAssociateRoles && associate?.id ? associate : undefined,
  };
}

export function signersOf(design: Design, translate: (key: string) => string): DocumentSigner[] {
  const { type, senderId, allowPersonalSignature, recipient, associate } = design;
  if (type.sendDocumentWithoutSignature) return [];
  const signer = (id: unknown, name = '', pendingApproveUser = false): DocumentSigner => ({
    id: Number(id),
    name,
    born: '',
    identifier: `${Number(id)}:${name}`,
    borderColor: coloursOf(Number(id), design).iconColor,
    pendingApproveUser,
  });
  return [
    allowPersonalSignature && signer(senderId, translate('LABELS.ME')),
    hasPatientOnDevice(type) && signer(0, translate('LABELS.FOR_PATIENT')),
    associate && signer(associate.id, associate.displayName),
    recipient && { ...signer(recipient.id, recipientName(recipient)), born: bornOf(recipient) },
    type.allowPendingApproveSignature && signer(senderId, translate('LABELS.ME_APPROVER'), true),
  ].filter((entry) => !!entry);
}

export function hasPatientOnDevice(type: SignatureRequestType): boolean {
  return type.obtainSignature && !type.allowAssociateRoles;
}

/** The chooser's text goes on with the birth date after " -". Any other hyphen is part of a name. */
function recipientName(recipient: ChosenPerson): string {
  const { displayName = '', displayText, careGiver, isAlternate } = recipient;
  const listed = displayText?.split(/(?<= )-/)[0];
  if (careGiver?.displayName) return listed || `${careGiver.displayName} (${displayName})`;
  const name = listed || displayName;
  if (!isAlternate) return name;
  if (String(recipient.altPatientid) === String(recipient.id)) return displayName;
  return name.lastIndexOf('(') > name.lastIndexOf(')') ? `${name.trimEnd()})` : name;
}

/** The lists of recipients name their date fields differently, but all write the date into this text. */
function bornOf({ displayText }: ChosenPerson): string {
  return /-\s*(\d\d\/\d\d\/\d{4})/.exec(displayText ?? '')?.[1] ?? '';
}

export function coloursOf(userId: number | null, { type, senderId, associate }: Design) {
  if (userId === senderId) {
    return { border: colours.meBorderDottedColor, iconColor: colours.meBorderColor };
  }
  if (userId === Number(associate?.id) || (userId === 0 && hasPatientOnDevice(type))) {
    return { border: colours.associateBorderDottedColor, iconColor: colours.associateBorderColor };
  }
  return { border: colours.otherBorderDottedColor, iconColor: colours.otherBorderColor };
}

export function signerChooserForm(count: number, hasApprover: boolean, isBrowser: boolean) {
  if (count === 1) return 'name';
  return isBrowser || count === 0 || (count === 2 && !hasApprover) ? 'tabs' : 'select';
}

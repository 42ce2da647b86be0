/*
 * Decides what a press of the send button leads to, and which labels that button bears.
 * checkSend() goes from the general to the particular: there must be fields, checkbox labels must
 * be filled in, and the signers the type asks for must have a field. The first check that fails
 * supplies the message. After that the sender's own fields decide between sending at once and a
 * step in which he fills them. The functions change nothing they are given, so they can be called
 * again after each change of the fields.
 */
import { AppConstants } from '../../core/constants/app-constants';
import { SignatureConstants } from '../../core/constants/signature-constants';
import type { Fields, SignaturePaletteField } from '../fields/palette-field';
import { isEveryGroupChecked, needsChoice } from '../filling/checkbox-rules';
import type { Design } from './signers';

export type SendCheck =
  | { next: 'send' }
  /** The sender fills his own fields first, beginning with this one. */
  | { next: 'ownStep'; field?: SignaturePaletteField }
  | { next: 'message'; key: string; userName?: string };

export interface Press {
  senderName: string;
  /** The sender's own step has begun. */
  selfSignButtonClicked: boolean;
  /** A partner's launch has just filled some of the fields, for the sender to look at. */
  isPartlyPrefilled: boolean;
}

export function isOwnField(field: SignaturePaletteField, { senderId }: Design): boolean {
  // An approver's field bears the sender's id as well, so the id alone would count it among those
  // he fills himself.
  return field.userId === senderId && !field.pendingApproveUser;
}

/** What a press of the send button leads to. */
export function checkSend(fields: Fields, design: Design, press: Press): SendCheck {
  const message = (key: string, userName?: string): SendCheck => ({
    next: 'message',
    key,
    userName,
  });
  const lacksFields = (userName = '') => message('ERROR_MESSAGES.NOT_HAVE_FIELDS', userName);

  if (!fields.length) return message('ERROR_MESSAGES.N0_FIELDS');
  // A label of nothing but spaces counts as empty.
  if (fields.some((field) => field.checkboxLabel && !field.checkboxLabelValue.trim())) {
    return message('ERROR_MESSAGES.REQUIRED_CHECKBOX_LABEL');
  }
  const covered = coverage(fields, design);
  if (!covered.sender) return lacksFields(press.senderName);
  if (!covered.associate) return lacksFields(design.associate?.displayName);
  if (!covered.patient) return lacksFields(AppConstants.patientValue);
  if (!covered.recipient) {
    return lacksFields(design.recipient?.displayName ?? AppConstants.userPatient);
  }
  if (!covered.approver) return message('ERROR_MESSAGES.NO_FIELDS_FOR_APPROVER');

  const own = fields.filter((field) => isOwnField(field, design));
  const open = own.find((field) => holdsBack(field, design, press));
  // Three things keep the sender in his own step: a field that holds back, values from a launch
  // that he has yet to see, and a checkbox group whose rule is not met.
  const isReady =
    !open && !press.isPartlyPrefilled && (!needsChoice(design.type) || isEveryGroupChecked(own));
  if (isReady) return { next: 'send' };
  // With no field holding back, the first one without a signature is the place to begin. If all
  // are signed, field stays undefined.
  return { next: 'ownStep', field: open ?? own.find((field) => !field.signature) };
}

/** An optional field holds the request back once, so that the sender gets to see it. */
function holdsBack(field: SignaturePaletteField, { type }: Design, press: Press): boolean {
  if (field.mandatory) return !field.signature;
  if (press.selfSignButtonClicked) return false;
  const { allRequiredValue, optional } = SignatureConstants.checkboxGroupValidationBehavior;
  const rule = Number(type.checkBoxGroupAreMandatory);
  // Before the own step, an optional field that already has a value holds back too, unless the
  // group rule is one of these two. An undefined rule becomes NaN, which equals neither, so it
  // holds back.
  return !field.signature || (rule !== allRequiredValue && rule !== optional);
}

function coverage(fields: Fields, design: Design) {
  const { type, senderId, allowPersonalSignature: signsToo, recipient, associate } = design;
  const { obtainSignature, allowAssociateRoles, allowRecipientRoles } = type;
  // The id of an absent person becomes NaN, which equals no userId, so a required person who was
  // not chosen counts as not covered.
  const has = (id: unknown) => fields.some(({ userId }) => userId === Number(id));
  // The patient is then the one signer left to tell apart, and his two checks pass without a
  // field. If the sender signs too, obtainSignature is set and no roles are allowed, a field with
  // userId 0 is required, and fields of the sender alone lead to the message for the patient.
  const isPatientAlone = !allowRecipientRoles && !signsToo;
  return {
    sender: !signsToo || fields.some((field) => isOwnField(field, design)),
    associate: !allowAssociateRoles || has(associate?.id),
    patient: isPatientAlone || !obtainSignature || allowAssociateRoles || has(0),
    recipient: allowRecipientRoles
      ? has(recipient?.id)
      : isPatientAlone || allowAssociateRoles || has(0),
    approver:
      !type.allowPendingApproveSignature ||
      fields.some((field) => field.userId === senderId && field.pendingApproveUser),
  };
}

/** Keys of the send button's label, and of the word for what it does. */
export function sendLabels({ type, allowPersonalSignature }: Design, isOwnStep: boolean) {
  const { obtainSignature, allowAssociateRoles, allowRecipientRoles } = type;
  const labels = (saves: boolean, word = 'BUTTONS.SENDING') => ({
    label: saves ? 'BUTTONS.SAVE' : 'BUTTONS.SEND',
    word,
  });
  if (!isOwnStep) {
    return allowPersonalSignature
      ? { ...labels(false), label: 'BUTTONS.START_SIGNING' }
      : labels(obtainSignature);
  }
  // This has to come before the next line: with an associate, a signing sender and no recipient
  // role, that one would answer SAVE instead of SEND.
  if (!obtainSignature && allowAssociateRoles) return labels(false);
  if (allowPersonalSignature && !allowRecipientRoles) return labels(true, 'BUTTONS.SAVING');
  return labels(allowAssociateRoles || (obtainSignature && allowRecipientRoles));
}

/*
 * Decides how far a signer has come and which fields are open to whom, as functions that return
 * new state for the caller to keep. validatePalette is the central check: it finds open fields,
 * and lets complete settle the status when none of the counted ones is left. A filled document
 * waits at notConfirmed until afterConfirmation hands it back to the representative. From there it
 * is either submitted or reopened by reSignDocument.
 */
import { SignatureConstants } from '../../core/constants/signature-constants';
import type { TypeOfRequest } from '../../document-center';
import {
  changed,
  isFillable,
  isLocked,
  storedValue,
  type Fields,
  type SignaturePaletteField,
} from '../fields/palette-field';
import { isEveryGroupChecked, needsChoice } from '../filling/checkbox-rules';

const { paletteStatuses, paletteLock, paletteLockZero, setCursor } = SignatureConstants;
const { signed, signing, confirmed, notConfirmed, notSigned } = paletteStatuses;
const finish = 'BUTTONS.FINISH';

/** How far the signer has come. */
export interface Progress {
  paletteStatus: (typeof paletteStatuses)[keyof typeof paletteStatuses];
  startSign: boolean;
  /** Everything is filled, and may be submitted. */
  finishSign: boolean;
  /** Everything is filled, and has yet to be confirmed. */
  initiateResign: boolean;
  /** The patient has confirmed, and the device is back with the representative. */
  represntativeConfirmSignature: boolean;
  /** A translation key. */
  finishButtonName: string;
}

export const notStarted: Progress = {
  paletteStatus: notSigned,
  startSign: false,
  finishSign: false,
  initiateResign: false,
  represntativeConfirmSignature: false,
  finishButtonName: '',
};

export interface Signing {
  type: TypeOfRequest;
  userId: number;
  isOwner: boolean;
  /** The request was opened with values that were confirmed and not yet submitted. */
  submitsOnly: boolean;
}

/**
 * A prefilled field that the patient can't change needs no visit.
 */
function shouldSkipPrePopulatedField(field: SignaturePaletteField): boolean {
  return field.isDisableForPatient && Boolean(field.signature);
}

/**
 * A field is open until it has been viewed, and a mandatory one also until it holds a signature.
 * Viewed but empty, an optional field is closed and a mandatory one is still open.
 */
function isOpen(field: SignaturePaletteField): boolean {
  const { mySignNeed, view, mandatory, signature } = field;
  return mySignNeed && !shouldSkipPrePopulatedField(field) && (!view || (mandatory && !signature));
}

/** The fields that Next has yet to lead to. */
export function autoFilterItem(fields: Fields): Fields {
  // A field with a stored value may be open and yet not be led to.
  return fields.filter((field) => isOpen(field) && !storedValue(field));
}

/**
 * The status confirmed is kept because signingControls hides submit on it; falling back to signing
 * would bring submit up during an open approval.
 */
export function withSigningBegun(progress: Progress): Progress {
  return progress.paletteStatus === confirmed ? progress : { ...progress, paletteStatus: signing };
}

/** The completion check, run after everything that the signer does. */
export function validatePalette(before: Progress, fields: Fields, context: Signing): Progress {
  const { type, userId } = context;
  const progress = { ...before };
  const hasOpenField = fields.some(isOpen);
  if (hasOpenField) Object.assign(progress, { finishSign: false, paletteStatus: signing });

  // This is narrower than isOpen: fields of other users don't count, and a signature closes a
  // field even if it was never viewed.
  const isCountedOpen = (field: SignaturePaletteField) =>
    field.mySignNeed &&
    (field.userId === userId || field.userId === 0) &&
    !field.signature &&
    (field.mandatory || !field.view);
  // After a confirmation the status returns to confirmed here, undoing the signing that was set
  // above for the open field.
  if (fields.some(isCountedOpen)) {
    progress.finishSign = false;
    if (progress.represntativeConfirmSignature) progress.paletteStatus = confirmed;
  } else {
    const own = fields.filter(
      (field) => isFillable(field) && field.userId === userId && !field.pendingApproveUser,
    );
    // Where the type needs a choice, the group check replaces the check for open fields, and
    // approvals are kept out of it.
    const isAllDone = needsChoice(type) ? isEveryGroupChecked(own) : !hasOpenField;
    complete(progress, isAllDone, fields, context);
  }
  progress.startSign ||= progress.finishButtonName === finish;
  return progress;
}

/**
 * Changes the copy that validatePalette made. It runs when no counted field is open, but isAllDone
 * can still be false, for instance while a checkbox group lacks its choice.
 */
function complete(progress: Progress, isAllDone: boolean, fields: Fields, context: Signing): void {
  const { type, userId, isOwner, submitsOnly } = context;
  progress.initiateResign = false;
  progress.finishButtonName = finish;
  if (type.allowAssociateRoles && isOwner) {
    // The owner's button says SUBMIT only with allowRecipientRoles off and obtainSignature on; the
    // other combinations give SEND.
    const goesOn = type.allowRecipientRoles || !type.obtainSignature;
    progress.finishButtonName = goesOn ? 'BUTTONS.SEND' : 'BUTTONS.SUBMIT';
  }
  if (progress.paletteStatus === confirmed) progress.paletteStatus = signed;

  const snapSignPendingApproveUser = fields.some(
    (field) => field.pendingApproveUser && field.userId === userId && !isLocked(field),
  );
  // These values were confirmed earlier, so no second confirmation is asked for, unless an
  // approval of this user is still unlocked.
  if (submitsOnly && !snapSignPendingApproveUser) {
    progress.represntativeConfirmSignature = true;
  }
  if (isAllDone && progress.paletteStatus !== notConfirmed) progress.paletteStatus = signed;

  // From notStarted with all filled, the status has just become signed and ends here as
  // notConfirmed. A second check of the same fields skips this branch and sets finishSign, yet
  // signingControls still shows finish alone.
  if (isAllDone && !progress.represntativeConfirmSignature && progress.paletteStatus === signed) {
    progress.finishSign = false;
    progress.initiateResign = true;
    progress.paletteStatus = notConfirmed;
    progress.finishButtonName = finish;
  } else if (isAllDone || submitsOnly) {
    progress.finishSign = true;
  }
}

export function awaitingConfirmation(progress: Progress): Progress {
  return { ...progress, finishButtonName: finish, finishSign: false, paletteStatus: notConfirmed };
}

export interface Walk {
  fields: Fields;
  progress: Progress;
}

/** After the patient has confirmed: the representative approves, if that is his part, and submits. */
export function afterConfirmation({ fields, progress }: Walk, context: Signing): Walk {
  // As long as somebody else has an empty field, approves is false for each field, and the
  // approval isn't opened yet.
  const hasOtherSigner = fields.some(
    (field) => !field.mySignNeed && !field.pendingApproveUser && !storedValue(field),
  );
  const approves = (field: SignaturePaletteField) =>
    context.type.allowPendingApproveSignature &&
    !hasOtherSigner &&
    field.pendingApproveUser &&
    field.userId === context.userId;
  const handedBack = fields.map((field) =>
    changed(
      field,
      approves(field)
        ? { ...opened, frame: field.mandatory && !field.signature ? 'toBeSigned' : 'signed' }
        : { ...closed, mySignNeed: false },
    ),
  );
  const hasOpenApproval = handedBack.some((one) => approves(one) && !one.signature && !one.view);
  const state: Progress = {
    ...progress,
    initiateResign: false,
    represntativeConfirmSignature: true,
    startSign: true,
    finishSign: !hasOpenApproval,
    paletteStatus: hasOpenApproval ? confirmed : signed,
  };
  return {
    fields: handedBack,
    progress: hasOpenApproval ? state : validatePalette(state, handedBack, context),
  };
}

/** @param confirmedIds the fields that the signer had filled before confirming */
export function reSignDocument(
  { fields, progress }: Walk,
  confirmedIds: ReadonlySet<string>,
  context: Signing,
): Walk {
  const reopened = fields.map((field) =>
    changed(
      field,
      confirmedIds.has(field.id)
        ? { ...opened, frame: 'signed' }
        : { ...closed, mySignNeed: false, signaturePaletteLock: paletteLock },
    ),
  );
  // The confirmation is withdrawn before the check, so that filled fields end at notConfirmed
  // again and not at submit.
  const state = { ...progress, represntativeConfirmSignature: false, paletteStatus: signing };
  // complete resets initiateResign, so it has to be set after the check.
  return {
    fields: reopened,
    progress: { ...validatePalette(state, reopened, context), initiateResign: true },
  };
}

const opened = {
  mySignNeed: true,
  signaturePaletteLock: paletteLockZero,
  setCursor: setCursor.pointer,
} as const;
/**
 * This doesn't lock a field by itself: reSignDocument adds the lock, afterConfirmation does not.
 */
const closed = { setCursor: setCursor.notAllowed, frame: 'signed' } as const;

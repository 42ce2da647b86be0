/*
 * Works out from progress and role which buttons are shown, and keeps no state.
 */
import { SignatureConstants } from '../../core/constants/signature-constants';
import type { Progress } from './signing-progress';
import type { ViewerRole } from './whose-turn';

const { signed, signing, confirmed, notConfirmed } = SignatureConstants.paletteStatuses;

/** Which buttons the signing view shows. */
export function signingControls(progress: Progress, { signs, submitsOnly }: ViewerRole) {
  const { paletteStatus: status, startSign, finishSign, initiateResign } = progress;
  const isConfirmed = progress.represntativeConfirmSignature;
  // At notConfirmed all is filled but unconfirmed, so finish is shown and next is not.
  const isFilled = status === signed || status === notConfirmed;
  // An open approval has the status confirmed: re-signing is possible then, but submit waits until
  // the status becomes signed.
  const hasBar =
    signs &&
    (isConfirmed || finishSign) &&
    !initiateResign &&
    (status === signing || status === confirmed || status === signed);
  return {
    start: signs && !startSign && !finishSign,
    next: signs && startSign && !finishSign && !isFilled,
    finish: signs && !isConfirmed && isFilled,
    reSign: hasBar && !submitsOnly,
    submit: hasBar && status !== confirmed,
  };
}

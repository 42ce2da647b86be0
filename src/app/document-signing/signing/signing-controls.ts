import { SignatureConstants } from '../../core/constants/signature-constants';
import type { ViewerRole } from './received-fields';
import type { Progress } from './signing-progress';

const { signed, signing, confirmed, notConfirmed } = SignatureConstants.paletteStatuses;

/** Which buttons the signing view shows. */
export function signingControls(
  progress: Progress,
  { signs, approvePending }: ViewerRole,
  snapAndSignApproval: boolean,
) {
  const { paletteStatus: status, startSign, finishSign, initiateResign } = progress;
  const isConfirmed = progress.represntativeConfirmSignature;
  const acts = signs && !approvePending;
  const isFilled = status === signed || status === notConfirmed;
  const hasBar =
    (isConfirmed || finishSign) &&
    !initiateResign &&
    (status === signing || status === confirmed || status === signed);
  return {
    start: signs && !startSign && !finishSign,
    next: acts && startSign && !finishSign && !isFilled,
    finish: acts && !isConfirmed && isFilled,
    reSign: hasBar && !snapAndSignApproval,
    submit: hasBar && acts && status !== confirmed,
  };
}

import { AppConstants } from '../../core/constants/app-constants';
import type { ApplessConfiguration } from '../link/link.records';
import type { Link } from '../link/read-link';

/** The remember periods that mean "never ask" and "always ask". */
const { magiclinkVerificationTokenExpirationTime: automatic, magicLinkExpiryDefaultTime: never } =
  AppConstants;

/** What this device has kept of the last check. */
export interface Remembered {
  identity: string;
  period: string | null;
}

export interface IdentityStep {
  /** With "code" and "fields" the user is asked; the others let them in at once. */
  step: 'homeRemembered' | 'automatic' | 'consent' | 'code' | 'fields' | 'remembered';
  additionalFields: string[];
  isIdentityValidationEnabled: boolean;
  /** The link logs in to the home page. */
  isAppLessHomeEnabled: boolean;
  /** The remember period in days. */
  period: string;
}

export function decideIdentityStep(
  link: Pick<Link, 'kind' | 'flow'>,
  settings: ApplessConfiguration,
  remembered: Remembered,
  isCodeRequired = false,
): IdentityStep {
  const { enableAppLessHome: home, enablePatientIdentityValidation: validation } = settings;
  const period = String(settings.magicLinkVerificationExpiryTime ?? '').trim();
  const names =
    Number(home) || Number(validation) ? (settings.patientIdentityValidationFields ?? '') : '';
  const additionalFields = names
    .split(',')
    .map((name) => name.trim())
    .filter(Boolean);
  const hasFields = additionalFields.length > 0;
  const isIdentityValidationEnabled = hasFields && validation === '1';
  const isAppLessHomeEnabled = hasFields && home === '1' && link.kind === 'notification';
  const hasMode = isIdentityValidationEnabled || isAppLessHomeEnabled;
  const isRequired = isTokenVerificationRequired(remembered, settings.userId, period);

  const step = (): IdentityStep['step'] => {
    if (isCodeRequired) return 'code';
    if (isAppLessHomeEnabled && !isRequired) return 'homeRemembered';
    if (period === automatic && !hasMode) return 'automatic';
    if (link.flow === 'user-consent') return 'consent';
    if (period === automatic ? additionalFields.length === 1 : isRequired) return 'code';
    return hasMode ? 'fields' : 'remembered';
  };
  return {
    step: step(),
    additionalFields,
    isIdentityValidationEnabled,
    isAppLessHomeEnabled,
    period,
  };
}

function isTokenVerificationRequired(
  { identity, period: periodThen }: Remembered,
  userId: unknown,
  period: string,
): boolean {
  return !identity || identity !== userId || period === never || period !== periodThen;
}

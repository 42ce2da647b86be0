/*
 * Builds for a token link, from the user and the app's settings, the same kind of configuration
 * that fetchSettings gets for a notification link. codeChannel comes first, because its value
 * becomes the `userId` that a remembered verification has to equal.
 */
import { AppConstants } from '../../core/constants/app-constants';
import { ConfigKeys } from '../../core/constants/config-keys';
import type { UserData } from '../../core/state/user-data';
import { tokenFlows, type TokenFlow } from './flows';
import type { ApplessConfiguration, VerificationReply } from './link.records';

const { accessCodeSentMedium, applessNotificationMode, patientGroupId } = AppConstants;

/** Where the code of a token link goes. */
export interface CodeChannel {
  otpThroughMobile: boolean;
  medium: string;
  /** The number with its dial code, or the e-mail address; empty when the user lacks it. */
  value: string;
}

export function codeChannel(
  flow: TokenFlow,
  reply: VerificationReply,
  user: UserData,
): CodeChannel {
  const { countryCode, mobile, userName = '' } = user;
  // Only the constant is put in lower case, so `device` has to arrive that way. A message link may
  // also choose the mobile by its notification mode.
  const otpThroughMobile =
    reply.device === accessCodeSentMedium.mobile.toLowerCase() ||
    (flow === 'message' && reply.tokenData?.notificationMode === applessNotificationMode.sms);
  // `+1` and `5550100` give `+15550100`. If either is missing the value is empty, with no fallback
  // to e-mail.
  return otpThroughMobile
    ? {
        otpThroughMobile,
        medium: accessCodeSentMedium.mobile,
        value: countryCode && mobile ? `${countryCode}${mobile}` : '',
      }
    : { otpThroughMobile, medium: accessCodeSentMedium.email, value: userName };
}

export function tokenLinkSettings(
  flow: TokenFlow,
  user: UserData,
  channel: CodeChannel,
  setting: (key: ConfigKeys) => string | undefined,
): ApplessConfiguration {
  const isPatientLink = tokenFlows[flow].asksPatients && Number(user.group) === patientGroupId;
  // For a patient's link `'1'` stays `'1'`, while `'0'` or a missing setting, which turns into
  // NaN, gives `'0'`. Other users get `'0'` whatever is set.
  const ofPatients = (key: ConfigKeys) => (isPatientLink && Number(setting(key)) ? '1' : '0');
  return {
    magicLinkVerificationExpiryTime: setting(ConfigKeys.magiclinkVerificationExpiryTime),
    magicLinkVerificationTokenExpirationTime: setting(
      ConfigKeys.magiclinkVerificationTokenExpirationTime,
    ),
    enableAppLessHome: ofPatients(ConfigKeys.enableApplessHome),
    enablePatientIdentityValidation: ofPatients(ConfigKeys.enablePatientIdentityValidation),
    patientIdentityValidationFields: setting(ConfigKeys.patientIdentityValidationFields),
    otpSingleFieldEntry: setting(ConfigKeys.otpSingleFieldEntry),
    userId: channel.value,
  };
}

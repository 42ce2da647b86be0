/*
 * Turns the middleware's answer to an invitation into what the user is told, what becomes of the
 * form and what the activity log gets. outcomeOf reads the status code, and outcomeActivity builds
 * the log entry from the kind it chose and the same result. Both only return values; showing and
 * tracking them is up to the caller.
 */
import type { Activity } from '../../core/activity/activity-service';
import { setActivityDescription } from '../../core/helpers/fill-template';
import { ActivityNames } from '../../core/constants/activity-names';
import { AppConstants } from '../../core/constants/app-constants';
import { isBlank } from '../../core/helpers/blank';
import type { MiddlewareResult, UserInfo } from '../enrolment.records';
import { Invitation, UserMessage, emailLabel, refusalOf } from './invitation';

export interface Outcome {
  /**
   * Decides what is logged, not whether the form is emptied: an email that exists already is
   * 'failed' and yet finished.
   */
  kind: 'enrolled' | 'invited' | 'failed';
  message: UserMessage;
  /** The form has nothing left to correct, and is emptied. */
  isFinished: boolean;
  /** The clinic's other clients hear of it. */
  isAnnounced?: boolean;
}

/** The words for the invitee's kind and for the app. */
export type Wording = Record<'userType' | 'appName', string>;

/**
 * Widened to any string key, so that an unlisted code gives undefined and lands in the default
 * case.
 */
const meanings: Readonly<Record<string, string | undefined>> = AppConstants.statusCode;

export function isFull({ registerUserData }: Invitation): boolean {
  return registerUserData.finalSubmission === AppConstants.finalsubmissionValue.finalSubmissionTrue;
}

export function outcomeOf(
  invitation: Invitation,
  result: MiddlewareResult | undefined,
  params: Wording,
): Outcome {
  const { statusCode, statusMessage } = result?.status ?? {};
  const failed = (key: string): Outcome => ({
    kind: 'failed',
    message: { key, params },
    isFinished: false,
  });
  // A missing code is caught before the lookup. The code 0 must not count as blank, since it means
  // accepted; as a key, 0 and '0' find the same entry.
  switch (isBlank(statusCode) ? 'serverError' : meanings[statusCode]) {
    case 'accepted':
      // A full enrolment is announced for partners only, a partial one for every kind of invitee.
      return isFull(invitation)
        ? {
            kind: 'enrolled',
            message: { key: 'SUCCESS_MESSAGES.SEND_DATA_SUCCESS_MESSAGE', params },
            isFinished: true,
            isAnnounced: invitation.currentInviteTab === 'partner',
          }
        : {
            kind: 'invited',
            message: { key: 'SUCCESS_MESSAGES.SEND_INVITATION', params },
            isFinished: true,
            isAnnounced: true,
          };
    case 'emailExists':
      return { ...failed('ERROR_MESSAGES.SEND_DATA_EMAIL_EXISTS'), isFinished: true };
    case 'serverError':
      return failed('ERROR_MESSAGES.SEND_DATA_SERVER_ERROR_MESSAGE');
    case 'technicalError':
      return failed('ERROR_MESSAGES.SEND_DATA_TECHNICAL_ERROR');
    default:
      // Only the key of the refusal is used; the parameters are the wording given to outcomeOf.
      return failed(refusalOf({ error: statusMessage }).key);
  }
}

export function outcomeActivity(
  { kind }: Outcome,
  { email, token }: Partial<UserInfo>,
  result: MiddlewareResult | undefined,
  { displayName, userType }: { displayName?: string; userType: string },
): Activity {
  const type = ActivityNames.userEnrollment;
  if (kind === 'enrolled') {
    const data = { displayName, email, enrollUserId: result?.enrollUserId, token, userType };
    const desConstant = ActivityNames.userRegistrationByInviteDes;
    return { type, name: ActivityNames.userRegistrationByInvite, des: { data, desConstant } };
  }
  // Whatever is neither enrolled nor invited is logged as a failure, an existing email included.
  const [name, desConstant] =
    kind === 'invited'
      ? [ActivityNames.referUser, ActivityNames.referUserDes]
      : [ActivityNames.failureReferUser, ActivityNames.failureReferDes];
  const statusMessage = result?.status?.statusMessage;
  // Here the kind of user is filled into the name, while an enrolment carries it in its data. The
  // server's words are logged for both kinds.
  return {
    type,
    name: setActivityDescription({ user: userType }, name),
    des: { data: { displayName, email: emailLabel(email), token, statusMessage }, desConstant },
  };
}

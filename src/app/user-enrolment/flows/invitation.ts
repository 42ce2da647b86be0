import { AppConstants } from '../../core/constants/app-constants';
import { SignInName, signsInWithAddress } from '../../core/people/sign-in-name';
import type {
  DuplicateUser,
  InviteTab,
  RegisterUserData,
  UserInfo,
  VirtualUserReply,
  VirtualUserRequest,
  WireId,
} from '../enrolment.records';

/** A text for the user. The values are plain text: whoever shows it escapes them. */
export interface UserMessage {
  key: string;
  params?: Readonly<Record<string, WireId | null | undefined>>;
}

export const somethingWentWrong: UserMessage = { key: 'ERROR_MESSAGES.SOMETHING_WENT_WRONG' };

/** All about one invitation. It is made at Submit and passed along, so none outlives its person. */
export interface Invitation {
  readonly currentInviteTab: InviteTab;
  readonly registerUserData: RegisterUserData;
  /** The existing user who is invited again: handed over, or picked among the duplicates. */
  readonly inviteUserDetails?: DuplicateUser;
  /** The invitee is a patient's caregiver or alternate contact. */
  readonly caregiverSignup?: boolean;
  /** The invitee may see what staff have filled in. */
  readonly prefill?: boolean;
  /** The patient came from the search. */
  readonly searchPatientInvite?: boolean;
  /** The alternate contact is enrolled already. */
  readonly realUser?: boolean;
}

/** An invitation with the virtual user who has to exist before it is sent. */
export interface Invitee extends Invitation {
  /** The name under which the invitee's site knows the app. */
  readonly appName: string;
  readonly virtualUser: VirtualUserRequest;
  /** What `userInfo` gains once that user exists. */
  onceCreated(reply: VirtualUserReply): Partial<UserInfo>;
}

export function isSuccess(reply: { status?: WireId | null }): boolean {
  return Number(reply.status) === AppConstants.statusSuccess;
}

/** A refusal without a reason may pass; one with a reason would meet every further try. */
export function refusalOf({ error }: { error?: string }): UserMessage {
  return error ? { key: error } : somethingWentWrong;
}

export function existedAlready({ already, allready }: VirtualUserReply): boolean {
  return !!(already || allready);
}

export function idOfCreated(reply: VirtualUserReply): WireId | undefined {
  return reply.userId ?? reply.virtualUserId;
}

export function kindOf({ grp }: DuplicateUser): InviteTab {
  if (Number(grp) === AppConstants.patientGroupId) return 'patient';
  return Number(grp) === AppConstants.partnerGroupId ? 'partner' : 'staff';
}

/** Names repeat, so a question about a patient tells the date of birth too. */
export function nameWithBirth(
  { firstName, lastName }: { firstName: string; lastName: string },
  born = '',
): string {
  const name = `${firstName} ${lastName}`;
  return born ? `${name} (${born})` : name;
}

/**
 * Asked before the details of somebody are saved who is known already.
 * @param account the names of whoever has an account: many sign in with their address
 */
export function savingQuestion(
  params: UserMessage['params'],
  [former, email]: [former: string, email: string],
  account?: SignInName,
): UserMessage {
  const isNew = email && email.toLowerCase() !== former.toLowerCase();
  return isNew && account && signsInWithAddress(account)
    ? { key: 'MESSAGES.UPDATE_USER_AND_NAME', params: { ...params, former, email } }
    : { key: 'MESSAGES.UPDATE_USER_DETAILS_SITE', params };
}

/** How the activity log appends an e-mail address. */
export function emailLabel(email: string | undefined): string {
  return email ? `(${email})` : '';
}

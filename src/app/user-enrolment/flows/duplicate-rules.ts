/*
 * Turns the server's replies about an invitee into verdicts, with no requests or dialogs of its
 * own. duplicateRequest builds the question; judgeFirstReply judges the answer and may call for a
 * second search by birth date, whose answer goes to judgeBirthDateReply. Both look for an id
 * conflict before they weigh the matches. The add page has a simpler way through
 * displayDuplicateUserMessage, which yields a message or nothing.
 */
import { AppConstants } from '../../core/constants/app-constants';
import { isPresent } from '../../core/helpers/blank';
import { formatCalendarDay } from '../../core/helpers/dates';
import { isSameId } from '../../core/helpers/ids';
import type {
  DuplicateUser,
  InviteTab,
  UserCheckRequest,
  UserExistsReply,
  WireId,
} from '../enrolment.records';
import { Invitation, UserMessage } from './invitation';
import { isBornOnOtherDay } from './same-person';

/** What follows from one reply of the duplicate check. */
export type Verdict =
  | { next: 'openInvitations' | 'birthDate' }
  | {
      next: 'stop';
      message?: UserMessage;
      isUserNameTaken?: boolean;
      duplicates?: DuplicateUser[];
    };

const idInUse: Readonly<Record<InviteTab, string>> = {
  staff: 'MESSAGES.STAFF_ID_ALREADY_IN_USE',
  patient: 'MESSAGES.DUPLICATE_CHECK_MRN_ALREADY_EXISTS',
  partner: 'MESSAGES.DUPLICATE_CHECK_PARTNER_MRN_ALREADY_EXISTS',
};

/** By the user name where there is one, else by name and birth date. */
export function duplicateRequest(
  { registerUserData: { userInfo } }: Invitation,
  userName?: string,
): UserCheckRequest {
  return {
    firstname: userInfo.firstName,
    lastname: userInfo.lastName,
    ...(userName
      ? { email: userName }
      : { dob: formatCalendarDay(userInfo.birthDate, AppConstants.dateFormat.dmy) }),
    operation: AppConstants.operationCheck,
    esiOperation: isPresent(userInfo.MRNumber),
    MRNumber: userInfo.MRNumber,
    externalSystemId: userInfo.externalSystemId,
    inviteChecking: true,
  };
}

/** The match has an account here, or belongs to an organisation that this one has no link with. */
function checkRealUserExists({ sameTenant, userExist, data }: UserExistsReply): boolean {
  // Only an explicit false counts as a foreign organisation; a reply that leaves sameTenant out is
  // judged by its account data.
  return sameTenant === false || !!(userExist && data?.userid && data.realUser);
}

export function removeDeletedUsers(users: readonly DuplicateUser[] = []): DuplicateUser[] {
  return users.filter(({ status }) => status !== AppConstants.deletedUserRemovedStatus);
}

/**
 * The server goes by name and address, which a father and his son may share. The user could only
 * take the one for the other, or give up.
 */
function isSurelyAnother(listed: DuplicateUser, { registerUserData }: Invitation): boolean {
  return isBornOnOtherDay(listed.dob, registerUserData.userInfo.birthDate);
}

function idConflict(invitation: Invitation, reply: UserExistsReply): Verdict | undefined {
  const { inviteUserDetails: chosen, currentInviteTab, registerUserData } = invitation;
  const msgMrn = registerUserData.userInfo.MRNumber;
  // The id may be held by the very user who is invited again, which is no conflict.
  const isOwnId = chosen && isSameId(chosen.userid, reply.userid);
  if (!isPresent(msgMrn) || !reply.esiExist || isOwnId) return undefined;
  const params = { msgMrn, displayName: reply.displayname };
  return { next: 'stop', message: { key: idInUse[currentInviteTab], params } };
}

/** @param linkedTenants the ids of the user's own branch and of those linked with it */
export function judgeFirstReply(
  invitation: Invitation,
  reply: UserExistsReply,
  linkedTenants: readonly WireId[],
): Verdict {
  // Comes before every exception below, so a caregiver or an already chosen user is stopped too.
  if (checkRealUserExists(reply)) return { next: 'stop', isUserNameTaken: true };
  const conflict = idConflict(invitation, reply);
  if (conflict) return conflict;
  if (invitation.caregiverSignup) return { next: 'openInvitations' };
  const chosen = invitation.inviteUserDetails;
  const listed = reply.data?.usersList ?? [];
  // Once a user is chosen, birth dates no longer sort anybody out. For a son born on 1 June 2011
  // and no chosen user, a match born in 1950 is dropped.
  const possible = listed.filter((user) => chosen || !isSurelyAnother(user, invitation));
  // A list that came empty is not the same as one emptied by the filter: with userExist set it
  // goes on to openInvitations below instead of to a search by birth date.
  const isNobodyLeft = listed.length > 0 && possible.length === 0;
  if (!reply.userExist || isNobodyLeft) {
    return { next: invitation.currentInviteTab === 'patient' ? 'birthDate' : 'openInvitations' };
  }

  const duplicates = removeDeletedUsers(possible);
  const hasId = isPresent(invitation.registerUserData.userInfo.MRNumber);
  // idConflict has had its say already, so a typed id is either new or the chosen user's own, and
  // the matches don't hold it up.
  if (hasId || reply.esiExist || duplicates.length === 0) return { next: 'openInvitations' };

  const { userid, tenantid } = reply.data ?? {};
  const isLinked = linkedTenants.some((id) => isSameId(id, tenantid));
  // The matches are handed over whether linked or not; for tenant 8 with 5 and 6 linked, the name
  // is reported as taken besides.
  if (!chosen) return { next: 'stop', duplicates, isUserNameTaken: !isLinked };
  // A chosen user is stopped only by another id in a linked branch: chosen 40 against a reply of
  // 41 stops, 40 against 40 goes on.
  return isLinked && userid && !isSameId(userid, chosen.userid)
    ? { next: 'stop', isUserNameTaken: true }
    : { next: 'openInvitations' };
}

export function judgeBirthDateReply(invitation: Invitation, reply: UserExistsReply): Verdict {
  const conflict = idConflict(invitation, reply);
  if (conflict) return conflict;
  const duplicates = removeDeletedUsers(reply.data?.usersList);
  // Unlike in the first reply, a new MRN does not let a namesake pass here; a chosen user does.
  const isOpen = reply.userExist && !reply.esiExist && !invitation.inviteUserDetails;
  return isOpen && duplicates.length > 0
    ? { next: 'stop', duplicates }
    : { next: 'openInvitations' };
}

/** Why the add page may not go on, if anything stands in the way. */
export function displayDuplicateUserMessage(
  { esiOperation, MRNumber, email }: UserCheckRequest,
  reply: UserExistsReply,
): UserMessage | undefined {
  // The id is looked at first, so when both the id and the e-mail address are known the message is
  // about the id.
  if (esiOperation && reply.esiExist) {
    const params = { msgMrn: MRNumber, displayName: reply.displayname };
    return { key: 'MESSAGES.USER_MRN_ALREADY_EXISTS', params };
  }
  if (!reply.userExist) return undefined;
  const params = { email, displayName: reply.data?.displayname, tenantName: reply.tenantName };
  if (reply.sameTenant) return { key: 'MESSAGES.USER_EMAIL_ALREADY_EXISTS', params };
  if (reply.crossTenant) return { key: 'MESSAGES.USER_EXITS_IN_ANOTHER_TENANT', params };
  return { key: 'MESSAGES.EMAIL_ALREADY_IN_USE', params };
}

/*
 * Picks the question a user must answer before an invitation goes out, and names the account that
 * has to be deleted first. showConfirmation asks isReinvitation whether the chosen user is really
 * being invited again; if not, goingToInvite words the plain question. The result is only data:
 * nothing is shown or deleted here.
 */
import { AppConstants } from '../../core/constants/app-constants';
import { isSameId } from '../../core/helpers/ids';
import type { DuplicateUser, WireId } from '../enrolment.records';
import { Invitation, UserMessage, kindOf, nameWithBirth } from './invitation';

export interface ConfirmationResult {
  question: UserMessage;
  /** Has to be deleted before the invitation is sent. The question names them. */
  toDelete?: DuplicateUser;
}

export function goingToInvite(
  userType: string,
  site: string,
  name: string,
  { email, mobile }: Record<'email' | 'mobile', string>,
): UserMessage {
  const params = { userType, site, name, address: email || mobile };
  return { key: 'MESSAGES.GOING_TO_INVITE_USER_WITH_SITE', params };
}

/** What the user has to agree to before an invitation goes out. */
export function showConfirmation(
  invitation: Invitation,
  { appName, tenantId }: { appName: string; tenantId?: WireId },
): ConfirmationResult {
  const { inviteUserDetails: chosen, currentInviteTab: currentTab } = invitation;
  const { userInfo } = invitation.registerUserData;
  // Somebody chosen can still end in the plain question, for example a virtual user of the same
  // tenant who did not come from the search.
  if (!chosen || !isReinvitation(invitation, chosen, tenantId)) {
    const name = nameWithBirth(userInfo, userInfo.birthDate);
    return { question: goingToInvite(currentTab, appName, name, userInfo) };
  }
  const address = userInfo.email || userInfo.mobile;
  const params = { displayName: chosen.displayname, user: kindOf(chosen), currentTab, address };
  // A virtual user is converted, not deleted, so this result carries no toDelete.
  if (chosen.user === AppConstants.virtualUser) {
    return { question: { key: 'MESSAGES.CONVERT_VIRTUAL_PATIENT_TO_REAL', params } };
  }
  const key =
    params.user === currentTab
      ? 'MESSAGES.WANT_TO_DELETE_AND_REINVITE'
      : 'MESSAGES.CONVERT_USER_TO_ANOTHER_USER';
  return { question: { key, params }, toDelete: chosen };
}

function isReinvitation(invitation: Invitation, chosen: DuplicateUser, tenantId?: WireId): boolean {
  if (!isSameId(chosen.tenantid, tenantId)) return true;
  const isFromSearch = chosen.user === AppConstants.virtualUser && !!invitation.searchPatientInvite;
  // The comparison is exact, so a difference in case alone leads to the plain question.
  return (
    invitation.registerUserData.userInfo.email === chosen.username &&
    (chosen.user === AppConstants.realUser || isFromSearch)
  );
}

/*
 * Leads one submitted invitation from the form to the server. invite settles whether an earlier
 * try left a record, has duplicates checked, lets the user pick or confirm, and then either
 * deletes an old account or stores a virtual user before sending. The result tells the form
 * whether it is finished and whom to treat as chosen at the next Submit. The form object is shared
 * with EarlierTry, which keeps in it what was last stored. createAndSend also serves callers who
 * have done the checks themselves.
 */
import { Service, inject } from '@angular/core';
import { ActivityService } from '../../core/activity/activity-service';
import { ActivityNames } from '../../core/constants/activity-names';
import { AppConstants } from '../../core/constants/app-constants';
import { isSameId } from '../../core/helpers/ids';
import { Modals } from '../../core/ui/modals';
import { DuplicatePatientsComponent } from '../duplicates/duplicate-patients-component';
import type {
  DuplicateUser,
  InviteTab,
  VirtualUserReply,
  VirtualUserRequest,
  WireId,
} from '../enrolment.records';
import { notYetInvited } from '../clients/enrolment-client';
import { InviteUserService } from '../invite-user-service';
import { showConfirmation } from './confirmation';
import { EarlierAccount } from './earlier-account';
import { EarlierTry, PersonForm, nameOfSent } from './earlier-try';
import { EnrolmentDialogs } from './enrolment-dialogs';
import { EnrolmentSettings } from './enrolment-settings';
import { Invitee, idOfCreated, isSuccess, refusalOf } from './invitation';

export interface InviteResult {
  /** The form is done with. */
  isFinished: boolean;
  /** The chosen user of the form's next Submit. */
  inviteUserDetails?: DuplicateUser;
  /** Was picked among the duplicates just now: the form shows them, and the user submits again. */
  picked?: DuplicateUser;
}

interface SaveCallbacks {
  /** The virtual user is stored, whatever becomes of the invitation. */
  saved?: (reply: VirtualUserReply) => void;
  /** No virtual user was made. */
  refused?: (reply: VirtualUserReply) => unknown;
}

/** The invite page's way for every kind of user: check, choose, confirm, delete or create, send. */
@Service()
export class InviteFlow {
  private readonly service = inject(InviteUserService);
  private readonly settings = inject(EnrolmentSettings);
  private readonly dialogs = inject(EnrolmentDialogs);
  private readonly activities = inject(ActivityService);
  private readonly modals = inject(Modals);
  private readonly earlierAccount = inject(EarlierAccount);
  private readonly earlierTry = inject(EarlierTry);

  async invite(form: PersonForm, given: Invitee): Promise<InviteResult> {
    const tenantId = this.settings.user()?.tenantId;
    // Has to run before the duplicate check: it may change form.sent, which is passed on below,
    // and the id it finds makes the earlier record the chosen user.
    const earlierId = await this.earlierTry.find(form, given.virtualUser);
    // A user handed over wins. Otherwise an id such as 40 from an earlier try becomes a virtual
    // user of this tenant; the empty id of a new person gives nobody.
    const inviteUserDetails =
      given.inviteUserDetails ?? userOf(earlierId, given.virtualUser, tenantId);
    const invitee = { ...given, inviteUserDetails };
    const unchanged = { isFinished: false, inviteUserDetails };
    if (earlierId === undefined) return unchanged;
    const { status, duplicates, openInvitations } = await this.service.checkUserDuplicates(
      invitee,
      form.sent,
    );
    // DuplicateCheck reports open invitations and duplicates with a false status as well, so both
    // are handled before the plain refusal below.
    if (openInvitations) {
      return { ...unchanged, isFinished: await this.saveInvited(form, invitee, openInvitations) };
    }
    if (duplicates) {
      const picked = await this.showInvite(duplicates, invitee.currentInviteTab);
      // Closing the list leaves both undefined, so the next Submit starts without a chosen user.
      return { isFinished: false, inviteUserDetails: picked, picked };
    }
    if (!status) return unchanged;

    const { appName } = invitee;
    const { question, toDelete } = showConfirmation(invitee, { appName, tenantId });
    const deed = toDelete ? 'BUTTONS.DELETE_AND_INVITE' : 'BUTTONS.INVITE';
    if (!(await this.dialogs.ask(question, deed))) return unchanged;
    // This way stores no virtual user: the invitation follows the deletion directly.
    if (toDelete) return this.deleteAndSend(invitee, toDelete);
    // When the invitation fails, the next try must not take this user for somebody else.
    let created: DuplicateUser | undefined;
    const isFinished = await this.createAndSend(form, invitee, {
      saved: (reply) => (created = userOf(idOfCreated(reply), invitee.virtualUser, tenantId)),
    });
    // A user who was chosen before takes precedence over the one just created; both are dropped
    // once the invitation is out.
    return isFinished
      ? { isFinished }
      : { isFinished, inviteUserDetails: inviteUserDetails ?? created };
  }

  /** The second half, for invitees who are checked and confirmed in steps of their own. */
  async createAndSend(
    form: PersonForm,
    invitee: Invitee,
    { saved, refused = (reply) => this.dialogs.tell(refusalOf(reply)) }: SaveCallbacks = {},
  ): Promise<boolean> {
    const named = this.naming(invitee);
    // After invite this needs no question, since the first find has settled the id. Callers who
    // come straight here get their lookup from it.
    const id = await this.earlierTry.find(form, named);
    if (id === undefined) return false;
    const virtualUser = { ...named, ...(id && { virtualPatientId: id }) };
    const reply = await this.earlierTry.save(form, virtualUser, notYetInvited);
    // save has kept the request in form.sent, so the next try can look for what this one may have
    // stored.
    if (!reply) return false;
    // Stands before the success test so that refusals are logged too.
    this.addVirtualUserActivityTrack(reply, virtualUser);
    if (!isSuccess(reply)) {
      await refused(reply);
      return false;
    }
    // Called before sending, so the caller knows the stored user even if the invitation then
    // fails.
    saved?.(reply);
    const record = invitee.registerUserData;
    const userInfo = { ...record.userInfo, ...invitee.onceCreated(reply) };
    return this.service.sendData({ ...invitee, registerUserData: { ...record, userInfo } });
  }

  /** Somebody without an account who was picked is invited as the form shows them now. */
  private naming({ virtualUser, inviteUserDetails: chosen }: Invitee): VirtualUserRequest {
    const isOwn = isSameId(chosen?.tenantid, this.settings.user()?.tenantId);
    if (!isOwn || chosen?.user !== AppConstants.virtualUser) return virtualUser;
    // Carrying the picked user's id makes this a change of that record instead of a new one.
    const virtualPatientId = virtualUser.virtualPatientId || chosen.userid;
    return virtualUser.userType === 'patient'
      ? { ...virtualUser, virtualPatientId }
      : { ...withoutUnseen(virtualUser), virtualPatientId };
  }

  /** Where the answer to this form's invitation was lost, what was corrected since is still to be saved. */
  private async saveInvited(
    form: PersonForm,
    { currentInviteTab: user, virtualUser }: Invitee,
    preInviteCount: WireId,
  ): Promise<boolean> {
    const virtualPatientId = form.sent?.virtualPatientId;
    // With no stored record of this form to correct, the open invitations are only reported and
    // nothing is saved.
    if (!form.sent || !virtualPatientId) {
      this.dialogs.tell({ key: 'MESSAGES.INVITES_ALREADY_EXISTS', params: { preInviteCount } });
      return false;
    }
    const question = { key: 'MESSAGES.SAVE_INVITED', params: { name: nameOfSent(form.sent) } };
    if (!(await this.dialogs.ask(question, 'BUTTONS.SAVE'))) return false;
    const reply = await this.earlierTry.save(form, { ...virtualUser, virtualPatientId });
    if (!reply) return false;
    const updated = { key: 'SUCCESS_MESSAGES.UPDATE_USER_MESSAGE', params: { user } };
    this.dialogs.tell(isSuccess(reply) ? updated : refusalOf(reply));
    return isSuccess(reply);
  }

  private async deleteAndSend(invitee: Invitee, user: DuplicateUser): Promise<InviteResult> {
    // Without a code no invitation can follow, and the user would be gone for nothing.
    const referralCode = await this.service.getDefaultReferralTokens(invitee.currentInviteTab);
    const isDeleted = referralCode ? await this.earlierAccount.delete(user) : undefined;
    // undefined covers a missing code as well as a deletion whose outcome is unknown. Nothing is
    // logged or sent, and the user stays chosen.
    if (isDeleted === undefined) return { isFinished: false, inviteUserDetails: user };

    this.activities.trackActivity({
      type: ActivityNames.manageUserAccess,
      name: isDeleted ? ActivityNames.deleteUser : ActivityNames.deleteUserFailure,
      des: {
        data: { displayName: this.settings.user()?.displayName },
        desConstant: isDeleted ? ActivityNames.deleteUserDes : ActivityNames.deleteUserFailureDes,
      },
    });
    const warning = isDeleted ? undefined : { key: 'ERROR_MESSAGES.USER_DELETION_FAILED' };
    // A deletion that is known to have failed does not hold the invitation back; it goes out with
    // the warning.
    const isFinished = await this.service.sendData(invitee, { referralCode, warning });
    // If the account still exists and sending failed, it stays chosen for the next Submit. Once
    // deleted it is not, even when sending failed, as there is nothing left to delete.
    return { isFinished, inviteUserDetails: isFinished || isDeleted ? undefined : user };
  }

  private async showInvite(duplicates: DuplicateUser[], currentInviteTab: InviteTab) {
    const result = await this.modals.ask<{ data: DuplicateUser | null }>({
      component: DuplicatePatientsComponent,
      componentProps: { duplicates, currentInviteTab },
      label: 'LABELS.MATCHING_ENTRIES_FOUND',
    });
    return result?.data ?? undefined;
  }

  private addVirtualUserActivityTrack(reply: VirtualUserReply, user: VirtualUserRequest): void {
    const [name, desConstant] = isSuccess(reply)
      ? [ActivityNames.addUserFromInviteSuccess, ActivityNames.addUserFromInviteSuccessDes]
      : [ActivityNames.addUserFromInviteFailed, ActivityNames.addUserFromInviteFailedDes];
    // A user without an e-mail address is logged by name under the same field.
    const data = { userEmail: user.email || `${user.firstname} ${user.lastname}` };
    this.activities.trackActivity({
      type: ActivityNames.addUser,
      name,
      des: { data, desConstant },
    });
  }
}

/** The form can't show these of a colleague who was picked, so what is blank stays as it is stored. */
function withoutUnseen(request: VirtualUserRequest): VirtualUserRequest {
  // An empty list is truthy, so tags are tested by their length, while the other two fall to
  // undefined through ||.
  const { tags, homeSiteId, companyNursingAgency } = request;
  return {
    ...request,
    tags: tags?.length ? tags : undefined,
    homeSiteId: homeSiteId || undefined,
    companyNursingAgency: companyNursingAgency || undefined,
  };
}

function userOf(
  userid: WireId | undefined,
  { email: username }: VirtualUserRequest,
  tenantid: WireId = '',
): DuplicateUser | undefined {
  return userid ? { userid, tenantid, username, user: AppConstants.virtualUser } : undefined;
}

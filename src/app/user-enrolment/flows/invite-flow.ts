import { Service, inject } from '@angular/core';
import { ActivityService } from '../../core/activity/activity-service';
import { ActivityNames } from '../../core/constants/activity-names';
import { AppConstants } from '../../core/constants/app-constants';
import { Modals } from '../../core/ui/modals';
import { DuplicatePatientsComponent } from '../duplicates/duplicate-patients-component';
import type {
  DuplicateUser,
  InviteTab,
  VirtualUserReply,
  VirtualUserRequest,
  WireId,
} from '../enrolment.records';
import { InviteUserService } from '../invite-user-service';
import { showConfirmation } from './confirmation';
import { EarlierAccount } from './earlier-account';
import { EnrolmentDialogs } from './enrolment-dialogs';
import { EnrolmentSettings } from './enrolment-settings';
import { Invitee, existedAlready, idOfCreated, isSuccess, refusalOf } from './invitation';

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

  async invite(invitee: Invitee): Promise<InviteResult> {
    const { inviteUserDetails, appName } = invitee;
    const unchanged = { isFinished: false, inviteUserDetails };
    const { status, duplicates } = await this.service.checkUserDuplicates(invitee);
    if (duplicates) {
      const picked = await this.showInvite(duplicates, invitee.currentInviteTab);
      return { isFinished: false, inviteUserDetails: picked, picked };
    }
    if (!status) return unchanged;

    const tenantId = this.settings.user()?.tenantId;
    const { question, toDelete } = showConfirmation(invitee, { appName, tenantId });
    const deed = toDelete ? 'BUTTONS.DELETE_AND_INVITE' : 'BUTTONS.INVITE';
    if (!(await this.dialogs.ask(question, deed))) return unchanged;
    if (toDelete) return this.deleteAndSend(invitee, toDelete);
    // When the invitation fails, the next try must not take this user for somebody else.
    let created: DuplicateUser | undefined;
    const isFinished = await this.createAndSend(invitee, {
      saved: (reply) => (created = createdUser(invitee, reply, tenantId)),
    });
    return isFinished
      ? { isFinished }
      : { isFinished, inviteUserDetails: inviteUserDetails ?? created };
  }

  /** The second half, for invitees who are checked and confirmed in steps of their own. */
  async createAndSend(
    invitee: Invitee,
    { saved, refused = (reply) => this.dialogs.tell(refusalOf(reply)) }: SaveCallbacks = {},
  ): Promise<boolean> {
    const { inviteUserDetails: chosen } = invitee;
    // Or a name that was corrected since the last try would make a second record.
    const virtualUser = chosen?.wasJustCreated
      ? { ...invitee.virtualUser, virtualPatientId: chosen.userid }
      : invitee.virtualUser;
    const reply = await this.service.createVirtualUser(virtualUser);
    if (!reply) return false;
    this.addVirtualUserActivityTrack(reply, virtualUser);
    if (!isSuccess(reply)) {
      await refused(reply);
      return false;
    }
    saved?.(reply);
    const record = invitee.registerUserData;
    const userInfo = { ...record.userInfo, ...invitee.onceCreated(reply) };
    return this.service.sendData({ ...invitee, registerUserData: { ...record, userInfo } });
  }

  private async deleteAndSend(invitee: Invitee, user: DuplicateUser): Promise<InviteResult> {
    // Without a code no invitation can follow, and the user would be gone for nothing.
    const referralCode = await this.service.getDefaultReferralTokens(invitee.currentInviteTab);
    const isDeleted = referralCode ? await this.earlierAccount.delete(user) : undefined;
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
    const isFinished = await this.service.sendData(invitee, { referralCode, warning });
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
    const data = { userEmail: user.email || `${user.firstname} ${user.lastname}` };
    this.activities.trackActivity({
      type: ActivityNames.addUser,
      name,
      des: { data, desConstant },
    });
  }
}

function createdUser(
  { virtualUser }: Invitee,
  reply: VirtualUserReply,
  tenantid: WireId = '',
): DuplicateUser | undefined {
  const userid = idOfCreated(reply);
  if (!userid) return undefined;
  const wasJustCreated = !existedAlready(reply);
  const user = AppConstants.virtualUser;
  return { userid, tenantid, username: virtualUser.email, user, wasJustCreated };
}

/*
 * Takes one invitee from the filled form to a sent invitation and answers whether the form is done
 * with. In invite, a duplicate check comes first and can end the run by saving corrections to
 * somebody already invited, by offering duplicates to pick from, or by stopping. Past it, the user
 * has to confirm before an account is created or deleted, and both ways end in the submission
 * chain. What is known of the person is shared through the form's inviteUserDetails signal: read
 * at the start, set by a pick, cleared by a deletion and filled by KnownPerson when it saves.
 */
import { Service, inject } from '@angular/core';
import { ActivityService } from '../../core/activity/activity-service';
import { ActivityNames } from '../../core/constants/activity-names';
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
import { showConfirmation } from './confirmation';
import { DuplicateCheck } from './duplicate-check';
import { EnrolmentDialogs } from './enrolment-dialogs';
import { EnrolmentSettings } from './enrolment-settings';
import { Invitee, isSuccess, refusalOf } from './invitation';
import { KnownPerson, PersonForm, beginSending } from './known-person';
import { SubmissionChain } from './submission-chain';

export interface InviteResult {
  /** The form is done with. */
  isFinished: boolean;
  /** Was picked among the duplicates just now: the form shows them, and the user submits again. */
  picked?: DuplicateUser;
}

/**
 * At most one of the two runs for a save, and neither does when no reply came.
 */
interface SaveCallbacks {
  /** The virtual user is stored, whatever becomes of the invitation. */
  saved?: () => void;
  /** No virtual user was made. */
  refused?: (reply: VirtualUserReply) => unknown;
}

/** The invite page's way for every kind of user: check, choose, confirm, delete or create, send. */
@Service()
export class InviteUserService {
  private readonly duplicates = inject(DuplicateCheck);
  private readonly chain = inject(SubmissionChain);
  private readonly settings = inject(EnrolmentSettings);
  private readonly dialogs = inject(EnrolmentDialogs);
  private readonly activities = inject(ActivityService);
  private readonly modals = inject(Modals);
  private readonly known = inject(KnownPerson);

  async invite(form: PersonForm, given: Invitee): Promise<InviteResult> {
    // The signal's value replaces whatever the given invitee carries, so that the check and all
    // later steps see somebody who was picked at an earlier submit.
    const invitee = { ...given, inviteUserDetails: form.inviteUserDetails() };
    const { status, duplicates, openInvitations } =
      await this.duplicates.checkUserDuplicates(invitee);
    // Tested before the duplicates: where both came back, the open invitation decides.
    if (openInvitations) {
      return { isFinished: await this.saveInvited(form, invitee, openInvitations) };
    }
    if (duplicates) {
      const picked = await this.showInvite(duplicates, invitee.currentInviteTab);
      // Closing the dialog without a choice sets undefined, which also drops anybody picked
      // earlier.
      form.inviteUserDetails.set(picked);
      // Clears the touched and dirty marks, so that edits from here on stand out as changes to the
      // picked person.
      if (picked) form.fields().reset();
      return { isFinished: false, picked };
    }
    if (!status) return { isFinished: false };

    const tenantId = this.settings.user()?.tenantId;
    // The account in toDelete chooses both the button's words and the branch below, so what the
    // user agrees to is what runs.
    const { question, toDelete } = showConfirmation(invitee, { appName: given.appName, tenantId });
    const deed = toDelete ? 'BUTTONS.DELETE_AND_INVITE' : 'BUTTONS.INVITE';
    if (!(await this.dialogs.ask(question, deed))) return { isFinished: false };
    const send = toDelete
      ? this.deleteAndSend(form, invitee, toDelete)
      : this.createAndSend(form, invitee);
    return { isFinished: await send };
  }

  /** The second half, for invitees who are checked and confirmed in steps of their own. */
  async createAndSend(
    form: PersonForm,
    invitee: Invitee,
    { saved, refused = (reply) => this.dialogs.tell(refusalOf(reply)) }: SaveCallbacks = {},
  ): Promise<boolean> {
    const { virtualUser } = invitee;
    const reply = await this.known.save(form, virtualUser, notYetInvited);
    // Without a reply nobody knows whether the user was stored, so nothing is tracked or told
    // here. By then save has noted the person in the form, with an empty id if none was known, and
    // the next settle looks them up.
    if (!reply) return false;
    // Comes before the test for success because refusals are tracked too.
    this.addVirtualUserActivityTrack(reply, virtualUser);
    if (!isSuccess(reply)) {
      await refused(reply);
      return false;
    }
    saved?.();
    const record = invitee.registerUserData;
    // The fields that depend on the reply are spread last and win over the record's own. For
    // staff, a reply with virtualUserId 3 puts that 3 into userInfo.
    const userInfo = { ...record.userInfo, ...invitee.onceCreated(reply) };
    return this.chain.sendData({ ...invitee, registerUserData: { ...record, userInfo } });
  }

  /** Whoever was invited may have been corrected since. */
  private async saveInvited(
    form: PersonForm,
    { currentInviteTab: user, virtualUser, inviteUserDetails: known }: Invitee,
    preInviteCount: WireId,
  ): Promise<boolean> {
    // KnownPerson.save sets this mark, with the request it sent. Without it nothing is saved, and
    // the user only hears that invitations exist.
    if (!known?.sent) {
      this.dialogs.tell({ key: 'MESSAGES.INVITES_ALREADY_EXISTS', params: { preInviteCount } });
      return false;
    }
    // The name is the one last stored, not the one now typed: after a correction from Ann Lee to
    // Ann Lea, the question still says Ann Lee.
    const question = { key: 'MESSAGES.SAVE_INVITED', params: { name: known.displayname } };
    if (!(await this.dialogs.ask(question, 'BUTTONS.SAVE'))) return false;
    const reply = await this.known.save(form, virtualUser);
    if (!reply) return false;
    const updated = { key: 'SUCCESS_MESSAGES.UPDATE_USER_MESSAGE', params: { user } };
    this.dialogs.tell(isSuccess(reply) ? updated : refusalOf(reply));
    return isSuccess(reply);
  }

  /**
   * The order matters: fetch the code, delete, track, then send.
   */
  private async deleteAndSend(
    form: PersonForm,
    invitee: Invitee,
    user: DuplicateUser,
  ): Promise<boolean> {
    // Taken before the first await, so it holds the person as submitted, whatever is typed while
    // the requests run.
    const sent = beginSending(form);
    // Without a code no invitation can follow, and the user would be gone for nothing.
    const referralCode = await this.chain.getDefaultReferralTokens(invitee.currentInviteTab);
    // True means the account is gone, false that it is still there, and undefined that there was
    // no code or nobody can tell. Only undefined stops here.
    const isDeleted = referralCode ? await this.known.delete(user) : undefined;
    if (isDeleted === undefined) return false;
    if (isDeleted) {
      form.sentLast = sent;
      // The record this pointed to is gone, and a later save must not aim at it. Who fills the
      // form stays known through sentLast.
      form.inviteUserDetails.set(undefined);
    }

    this.activities.trackActivity({
      type: ActivityNames.manageUserAccess,
      name: isDeleted ? ActivityNames.deleteUser : ActivityNames.deleteUserFailure,
      des: {
        data: { displayName: this.settings.user()?.displayName },
        desConstant: isDeleted ? ActivityNames.deleteUserDes : ActivityNames.deleteUserFailureDes,
      },
    });
    // A failed deletion doesn't hold back the invitation; the warning goes along with it.
    const warning = isDeleted ? undefined : { key: 'ERROR_MESSAGES.USER_DELETION_FAILED' };
    // No virtual user was made, who would belong to the chosen sites.
    const { registerUserData: record } = invitee;
    // The order counts: isVirtualUser is cleared last, over whatever either spread has set.
    const userInfo = { ...record.userInfo, ...invitee.onceCreated({}), isVirtualUser: undefined };
    const placed = { ...invitee, registerUserData: { ...record, userInfo } };
    return this.chain.sendData(placed, { referralCode, warning });
  }

  private async showInvite(duplicates: DuplicateUser[], currentInviteTab: InviteTab) {
    const result = await this.modals.ask<{ data: DuplicateUser | null }>({
      component: DuplicatePatientsComponent,
      componentProps: { duplicates, currentInviteTab },
      label: 'LABELS.MATCHING_ENTRIES_FOUND',
    });
    // A dismissed dialog and a null choice both become undefined, the signal's value for nobody.
    return result?.data ?? undefined;
  }

  private addVirtualUserActivityTrack(reply: VirtualUserReply, user: VirtualUserRequest): void {
    const [name, desConstant] = isSuccess(reply)
      ? [ActivityNames.addUserFromInviteSuccess, ActivityNames.addUserFromInviteSuccessDes]
      : [ActivityNames.addUserFromInviteFailed, ActivityNames.addUserFromInviteFailedDes];
    // Without an email the full name stands in, so Ann Lee is tracked as "Ann Lee" under
    // userEmail.
    const data = { userEmail: user.email || `${user.firstname} ${user.lastname}` };
    this.activities.trackActivity({
      type: ActivityNames.addUser,
      name,
      des: { data, desConstant },
    });
  }
}

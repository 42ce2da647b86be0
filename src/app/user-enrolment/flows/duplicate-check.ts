/*
 * Decides whether an invitation may go on by questioning the server in up to three steps. judge
 * asks by user name and, if the rules call for it, again by birth date; unless that verdict stops,
 * checkInviteList looks for open invitations. The verdicts themselves are worked out in
 * duplicate-rules, while this class does the asking and tells the user.
 */
import { Service, inject } from '@angular/core';
import { AppConstants } from '../../core/constants/app-constants';
import { SharedService } from '../../core/state/shared-service';
import { Failures } from '../../core/ui/failures';
import { EnrolmentClient } from '../clients/enrolment-client';
import { UserClient } from '../clients/user-client';
import type { DuplicateUser, WireId } from '../enrolment.records';
import { Verdict, duplicateRequest, judgeBirthDateReply, judgeFirstReply } from './duplicate-rules';
import { EnrolmentDialogs } from './enrolment-dialogs';
import type { Invitation } from './invitation';
import { Identity, identityOf } from './same-person';

export interface DuplicateCheckResult {
  /** The invitation may go on. Otherwise the user has been told why not, or has to pick. */
  status: boolean;
  duplicates?: DuplicateUser[];
  /** How many this person has. */
  openInvitations?: WireId;
}

/** Asks the server whether an invitee is known or invited already. */
@Service()
export class DuplicateCheck {
  private readonly users = inject(UserClient);
  private readonly enrolments = inject(EnrolmentClient);
  private readonly shared = inject(SharedService);
  private readonly failures = inject(Failures);
  private readonly dialogs = inject(EnrolmentDialogs);

  async checkUserDuplicates(invitation: Invitation): Promise<DuplicateCheckResult> {
    const { inviteUserDetails: known, registerUserData } = invitation;
    const { userInfo } = registerUserData;
    const { userId: userName = '', birthDate } = userInfo;
    // With neither a user name nor a birth date there is nothing to search by, so no request is
    // made.
    if (!userName && !birthDate) return { status: true };

    const verdict = await this.judge(invitation, userName);
    if (verdict.next !== 'stop') {
      // The form may be correcting the name under which somebody was invited.
      const identity = known ? identityOf(known) : { ...userInfo, dob: birthDate };
      return this.checkInviteList(userName, identity);
    }
    // A failed request stops without a message, a taken name or duplicates, so both lines are
    // passed over and the caller gets just a false status.
    if (verdict.message) this.dialogs.tell(verdict.message);
    if (verdict.isUserNameTaken) await this.dialogs.showUserExistsMessage(userName);
    return { status: false, duplicates: verdict.duplicates };
  }

  private async judge(invitation: Invitation, userName: string): Promise<Verdict> {
    // An empty or absent name makes duplicateRequest search by name and birth date instead.
    const ask = (by?: string) =>
      this.failures.answerOf(this.users.checkPatientForCaregiver(duplicateRequest(invitation, by)));
    const first = await ask(userName);
    if (!first) return { next: 'stop' };
    const verdict = judgeFirstReply(invitation, first, this.linkedTenants());
    if (verdict.next !== 'birthDate') return verdict;
    const second = await ask();
    return second ? judgeBirthDateReply(invitation, second) : { next: 'stop' };
  }

  private async checkInviteList(userName: string, person: Identity): Promise<DuplicateCheckResult> {
    if (!userName) return { status: true };
    const reply = await this.failures.answerOf(this.enrolments.countInvitations(userName, person));
    // Without a reply Number(undefined) is NaN and no comparison with it holds, so the status
    // falls to !!reply, which is false: an unanswered count holds the invitation back.
    const isInvited = Number(reply?.count) > AppConstants.statusFailure;
    return isInvited ? { status: false, openInvitations: reply?.count } : { status: !!reply };
  }

  private linkedTenants(): WireId[] {
    // Without user data or linked tenants the list is empty, and judgeFirstReply then counts no
    // match as linked.
    const tenants = this.shared.userData()?.['crossTenantsDetails'] as { id: WireId }[] | null;
    return tenants?.map(({ id }) => id) ?? [];
  }
}

/*
 * Carries out the submissions of the partner form. A partner without delegated staff goes through
 * registerUser, which invites or adds them depending on the page. With delegated staff,
 * gotToDelegatedStaff, delegatedStaffSubmit and finalSubmit follow one another, each opening the
 * next step or sending. The flows take their input from PartnerEntry instead of parameters, and a
 * check that fails or a question declined leaves the entry filled for another try. A finished
 * submission resets it.
 */
import { Injectable, inject } from '@angular/core';
import { AppConstants } from '../../core/constants/app-constants';
import { Failures } from '../../core/ui/failures';
import { UserClient } from '../clients/user-client';
import type { StaffExistsReply } from '../enrolment.records';
import { PersonDraft, withPicked } from '../fields/person-draft';
import { missingOfPerson, missingSite } from '../fields/required-fields';
import { findRole } from '../fields/tenant-roles';
import { AddFlow } from '../flows/add-flow';
import { goingToInvite } from '../flows/confirmation';
import { EnrolmentDialogs } from '../flows/enrolment-dialogs';
import { EnrolmentSettings } from '../flows/enrolment-settings';
import { UserMessage, nameWithBirth } from '../flows/invitation';
import { InviteUserService } from '../flows/invite-user-service';
import { KnownPerson } from '../flows/known-person';
import { mobileOf } from '../flows/requests';
import { PartnerEntry } from './partner-entry';
import {
  PartnerFacts,
  delegateeInvitee,
  partnerChecks,
  partnerInvitee,
  virtualPartner,
} from './partner-requests';

const { staffExist, userExists, differentTenantUser } = AppConstants.staffExistsStatus;

/**
 * Statuses that say the person is already known. Any other status has no entry and so counts as no
 * finding.
 */
const findings = new Map<number, string>([
  [staffExist, 'MESSAGES.CHECK_STAFF_ALREADY_EXIST'],
  [userExists, 'MESSAGES.USER_ALREADY_EXIST'],
  [differentTenantUser, 'MESSAGES.USER_EXIST_IN_ANOTHER_TENANT'],
]);

function findingOf(reply: StaffExistsReply, person: PersonDraft): UserMessage | undefined {
  // Number lets a status that arrives as text match the numeric keys.
  const key = findings.get(Number(reply.status));
  const { firstName, lastName } = person;
  return key ? { key, params: { firstName, lastName } } : undefined;
}

/** What the buttons of the partner form do. */
@Injectable()
export class PartnerFlows {
  private readonly entry = inject(PartnerEntry);
  private readonly addFlow = inject(AddFlow);
  private readonly inviting = inject(InviteUserService);
  private readonly known = inject(KnownPerson);
  private readonly users = inject(UserClient);
  private readonly settings = inject(EnrolmentSettings);
  private readonly dialogs = inject(EnrolmentDialogs);
  private readonly failures = inject(Failures);

  async registerUser(): Promise<void> {
    // Facts are taken after settling, so what is sent is the form as it stood then.
    const facts = await this.settlePartner();
    if (!facts) return;
    if (this.entry.isInvitePage) await this.invitePartner(facts);
    else if (await this.addFlow.add(this.entry, partnerChecks(facts), virtualPartner(facts)))
      this.entry.reset();
  }

  /** A provider whom the clinic knows as staff may still have staff delegated to them. */
  async gotToDelegatedStaff(): Promise<void> {
    const partner = this.validatePartner()?.partner;
    const reply = partner && (await this.checkStaffExist(partner));
    if (!partner || !reply) return;
    const finding = findingOf(reply, partner);
    // Being staff here already is the one finding that does not stop a provider; the other two end
    // the flow with a message.
    if (finding && Number(reply.status) !== staffExist) return this.dialogs.tell(finding);
    const question = { key: 'MESSAGES.DO_YOU_WANT_TO_REGISTER_AS_DELEGATOR' };
    // Without a finding no question is asked, and the delegatee step opens at once.
    if (finding && !(await this.dialogs.ask(question, 'BUTTONS.CONTINUE', finding))) return;
    // Overwritten on each pass, so the id of a provider checked earlier cannot stay behind after
    // the name was changed.
    this.entry.delegatorId = reply.uid;
    this.entry.step.set('delegatee');
  }

  async delegatedStaffSubmit(): Promise<void> {
    const form = this.entry.delegatedStaffForm;
    const delegatee = form().value();
    const missing = { delegatedRole: !delegatee.roleId, ...missingOfPerson(delegatee) };
    if (!this.dialogs.accepts(form, missing)) return;
    const reply = await this.checkStaffExist(delegatee);
    if (!reply) return;
    const finding = findingOf(reply, delegatee);
    // Stricter than for the provider: any finding stops a delegatee, including that they are staff
    // already.
    if (finding) this.dialogs.tell(finding);
    else this.entry.step.set('review');
  }

  async finalSubmit(): Promise<void> {
    // The partner is settled again, since the user may have stepped back and changed them after
    // the first check.
    const facts = await this.settlePartner();
    const delegatee = this.entry.delegatedStaffForm().value();
    // The draft holds just a role id; the request needs the whole role. An id absent from the
    // current list ends the flow before anything is asked or sent.
    const role = findRole(this.entry.delegatedRoles(), delegatee.roleId);
    if (!facts || !role) return;
    const name = nameWithBirth(delegatee);
    const question = goingToInvite('partner', facts.appName, name, delegatee);
    if (!(await this.dialogs.ask(question, 'BUTTONS.INVITE'))) return;
    const isFinished = await this.inviting.createAndSend(
      this.entry,
      delegateeInvitee(facts, { delegatee, role, delegatorId: this.entry.delegatorId }),
    );
    if (isFinished) this.entry.reset();
  }

  private checkStaffExist(person: PersonDraft): Promise<StaffExistsReply | undefined> {
    // Delegated staff share the country of their provider's number.
    const { countryIsoCode } = this.entry.invitePartnerForm().value();
    // For the partner this changes nothing, as the country is their own. For a delegatee it
    // replaces the draft's country before the number is put together.
    const mobile = mobileOf({ ...person, countryIsoCode });
    return this.failures.answerOf(this.users.checkStaffExist({ ...person, mobile }));
  }

  /** Nothing while the form is incomplete. */
  private validatePartner(): PartnerFacts | undefined {
    const form = this.entry.invitePartnerForm;
    const partner = form().value();
    const role = this.entry.selectedPartnerRole();
    // True marks a missing entry. The site is required depending on isMultiSite, and the role is
    // judged by the record found, so an id that matches no offered role counts as missing.
    const missing = {
      ...missingSite(partner, this.settings.isMultiSite()),
      ...missingOfPerson(partner),
      role: !role,
    };
    if (!this.dialogs.accepts(form, missing) || !role) return undefined;
    return {
      partner,
      role,
      appName: this.settings.appName(partner),
      clinic: this.settings.clinic(),
    };
  }

  /**
   * Validates before settling, to spare an incomplete form that call, and again afterwards,
   * because the form may have changed during the wait. The second result is the one returned.
   */
  private async settlePartner(): Promise<PartnerFacts | undefined> {
    const partner = this.validatePartner()?.partner;
    const isSettled = partner && (await this.known.settle(this.entry));
    return isSettled ? this.validatePartner() : undefined;
  }

  private async invitePartner(facts: PartnerFacts): Promise<void> {
    const { entry } = this;
    const { isFinished, picked } = await this.inviting.invite(entry, partnerInvitee(facts));
    // The reset must come before the picked person is filled in, or it would wipe them out.
    if (isFinished) entry.reset();
    if (picked) {
      entry.invitePartnerForm().value.update((partner) => withPicked(partner, picked));
      // Has to follow withPicked, as it sets the role in the updated draft. If the picked role is
      // not offered, the id becomes '' and validatePartner refuses the form until a role is
      // chosen.
      entry.changePartnerRole(
        String(findRole(entry.partnerRoles(), picked.tenantRoleId)?.id ?? ''),
      );
    }
  }
}

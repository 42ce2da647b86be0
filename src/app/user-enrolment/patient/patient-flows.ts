/*
 * Carries out the actions of the patient's step: saving, inviting and moving on to the contact. A
 * save starts in registerUser, which checks the form, lets PatientLoader compare it with the
 * stored record, and then branches to an invitation or to an add. Both branches read one snapshot
 * from factsOf and pass it to the builders in patient-requests. The service keeps no state of its
 * own between calls; what changes is written to the PatientEntry that each action receives, and
 * that entry is also told how the step ends.
 */
import { Service, inject } from '@angular/core';
import { AppConstants } from '../../core/constants/app-constants';
import { tabPrivileges } from '../../core/constants/invite-tabs';
import { formatCalendarDay } from '../../core/helpers/dates';
import { PermissionService } from '../../core/permissions/permission-service';
import { Failures } from '../../core/ui/failures';
import { patientContextOf } from '../../patients';
import { EnrolmentClient } from '../clients/enrolment-client';
import { UserClient } from '../clients/user-client';
import type { DuplicateUser, WireId } from '../enrolment.records';
import { withPicked } from '../fields/person-draft';
import { isUnreachable } from '../fields/required-fields';
import { AddFlow } from '../flows/add-flow';
import { EnrolmentDialogs } from '../flows/enrolment-dialogs';
import { EnrolmentSettings } from '../flows/enrolment-settings';
import { existedAlready, idOfCreated, nameWithBirth } from '../flows/invitation';
import { InviteUserService } from '../flows/invite-user-service';
import { countryOf, phoneNumberOf } from '../flows/requests';
import { byBirthDate } from '../flows/same-person';
import { PatientDraft, missingOfPatient, withUnseenSites } from './patient-drafts';
import type { PatientEntry } from './patient-entry';
import { PatientLoader } from './patient-loader';
import { PatientFacts, patientChecks, patientInvitee, virtualPatient } from './patient-requests';

/** What the buttons of the patient's own step do. */
@Service()
export class PatientFlows {
  private readonly users = inject(UserClient);
  private readonly loader = inject(PatientLoader);
  private readonly addFlow = inject(AddFlow);
  private readonly inviting = inject(InviteUserService);
  private readonly settings = inject(EnrolmentSettings);
  private readonly dialogs = inject(EnrolmentDialogs);
  private readonly enrolments = inject(EnrolmentClient);
  private readonly failures = inject(Failures);
  private readonly permissions = inject(PermissionService);

  /**
   * Takes the snapshot that the request builders work from. Call it after maySave, which may put
   * merged values into the form and renew the stored details; facts taken earlier would send the
   * old ones.
   */
  factsOf(entry: PatientEntry): PatientFacts {
    const offered = [...this.settings.mySites(), ...(entry.admissionSites() ?? [])];
    const draft = entry.invitePatientForm().value();
    const patient = withUnseenSites(draft, entry.patientDetails(), offered);
    const { searchSiteIds = [] } = entry.start;
    // With no site in the form, a search in sites [4] gives siteIds [4], while a search in [4, 7]
    // gives an empty list, as neither can be preferred. The patient's own siteIds stay empty in
    // both cases.
    const isSearchSite = patient.siteIds.length === 0 && searchSiteIds.length === 1;
    return {
      patient,
      before: entry.patientInput().loaded,
      account: entry.patientDetails()?.password ? entry.record : undefined,
      virtualPatientId: entry.virtualPatientId,
      siteIds: isSearchSite ? searchSiteIds : patient.siteIds,
      appName: this.settings.appName(patient),
      clinic: this.settings.clinic(),
    };
  }

  async registerUser(entry: PatientEntry): Promise<void> {
    const { isInvitePage } = entry.start;
    // A function, not a value, so that the second call reads the form as the loader left it. An
    // email or phone number is demanded for an invitation and for a patient whose record has a
    // password.
    const isValid = () => this.validatePatient(entry, isInvitePage || !!entry.record?.password);
    // What the last patient's record had filled in may be missing after the look at it.
    if (!isValid() || !(await this.loader.maySave(entry)) || !isValid()) return;
    await (isInvitePage ? this.invitePatient(entry) : this.addPatient(entry));
  }

  /** Makes sure which patient the contact is for, then opens the contact's step. */
  async inviteCaregiver(entry: PatientEntry): Promise<void> {
    // With inputDisable set there is no lookup, and patientUid stays as it was.
    if (entry.inputDisable || (await this.verifyNewPatient(entry))) entry.step.set('contact');
  }

  /**
   * The site and MRN rules come from the settings at each call; only the need for contact details
   * differs by caller. The caregiver's path passes false, since there the patient need not be
   * reachable.
   */
  private validatePatient(entry: PatientEntry, contact: boolean): boolean {
    const { isMultiSite, isMRNFieldMandatory } = this.settings;
    const needs = { site: isMultiSite(), mrn: isMRNFieldMandatory(), contact };
    return this.dialogs.accepts(
      entry.invitePatientForm,
      missingOfPatient(entry.invitePatientForm().value(), needs),
    );
  }

  /**
   * Adds or updates without inviting. The order matters: confirm, look for an old invitation,
   * save, then choose the next step from the reply.
   */
  private async addPatient(entry: PatientEntry): Promise<void> {
    const facts = this.factsOf(entry);
    const isUpdate = !!facts.virtualPatientId;
    const isOutOfReach = isUnreachable(facts.patient) && !entry.patientDetails()?.password;
    if (isOutOfReach && !(await this.dialogs.confirmWithoutContact(isUpdate))) return;

    // Has to come before the save, because the invitation to the old address ends with the change.
    // A new patient has no former address.
    const invitedAt = isUpdate ? await this.formerAddress(entry) : undefined;
    const reply = await this.addFlow.add(entry, patientChecks(facts), virtualPatient(facts));
    // No reply means there is nothing to go on from: the entry stays open with what was typed.
    if (!reply) return;
    // The server may have matched somebody else, whose contacts must not get this patient's.
    if (!isUpdate && existedAlready(reply)) return entry.end('back');
    const patientId = idOfCreated(reply) ?? facts.virtualPatientId;
    // Comes ahead of the contacts: a yes leaves for the invitation, a no carries on below as if
    // nobody had been invited.
    if (invitedAt && (await this.askToInviteAgain(facts, invitedAt))) return entry.end('invite');
    if (!this.settings.hasAlternateContacts() || !patientId) return entry.end('back');
    // The contact's step needs to know whose contact it is, so id and context are set before
    // either way out. A known patient ends at the contacts, a new one goes on within the same
    // entry.
    entry.patientUid = patientId;
    entry.context = this.contextOf(facts.patient, patientId);
    if (isUpdate) entry.end('contacts');
    else entry.goOnToContact();
  }

  /** Where a patient was invited whose address or number was wrong: their invitation ends then. */
  private async formerAddress(entry: PatientEntry): Promise<string | undefined> {
    const { loaded, input } = entry.patientInput();
    if (isUnreachable(input)) return undefined;
    if (!this.permissions.userHasPermission(tabPrivileges.invite.patient)) return undefined;
    const before = [loaded.email, phoneNumberOf(loaded)];
    const now = [input.email, phoneNumberOf(input)];
    // Blank and unchanged values drop out. If only the email was corrected, the number is in both
    // lists and just the old email is asked about. The first one with an invitation ends the loop.
    for (const address of before.filter((one) => one && !now.includes(one))) {
      const reply = await this.failures.answerOf(this.enrolments.countInvitations(address, loaded));
      // A failed request gives no count, Number(undefined) is NaN, and NaN > 0 is false, so it
      // passes for no invitation.
      if (Number(reply?.count) > 0) return address;
    }
    return undefined;
  }

  private askToInviteAgain({ patient }: PatientFacts, former: string): Promise<boolean> {
    const address = patient.email || patient.mobile;
    const params = { former, name: nameWithBirth(patient), address };
    return this.dialogs.ask({ key: 'MESSAGES.INVITE_AGAIN', params }, 'BUTTONS.INVITE');
  }

  private async invitePatient(entry: PatientEntry): Promise<void> {
    const facts = this.factsOf(entry);
    // Once a known patient has been picked, take() sets inviteByAddPatient, and the next Submit
    // sends searchPatientInvite as false.
    const { isFinished, picked } = await this.inviting.invite(entry, {
      ...patientInvitee(facts),
      searchPatientInvite: !entry.inviteByAddPatient(),
    });
    if (isFinished) entry.end('back');
    if (picked) await this.take(entry, picked);
  }

  /** Fills in a known patient, in place of a second record for what was typed. */
  private async take(entry: PatientEntry, picked: DuplicateUser): Promise<void> {
    const { value } = entry.invitePatientForm();
    // Kept before the form is overwritten, to be put back if the picked patient turns out not to
    // be visible to this user.
    const typed = value();
    // Set before the loader runs, which reads it to join the typed tags with the stored ones
    // instead of merging them as an edit.
    entry.inviteByAddPatient.set(true);
    entry.fillPatient((draft) => ({
      ...withPicked(draft, picked),
      zipCode: picked.zip ?? '',
      dob: formatCalendarDay(picked.dob),
    }));
    if (picked.user === AppConstants.virtualUser) entry.virtualPatientId = picked.userid;
    // Also true after a failed request or without a virtualPatientId; only a patient the servers
    // don't show gives false and undoes the pick.
    if (await this.loader.getPatientData(entry)) return;
    entry.forgetKnown();
    value.set(typed);
    const params = { name: picked.displayname };
    this.dialogs.tell({ key: 'MESSAGES.PATIENT_OF_ANOTHER_SITE', params });
  }

  private async verifyNewPatient(entry: PatientEntry): Promise<boolean> {
    if (!this.validatePatient(entry, false)) return false;
    const patient = entry.invitePatientForm().value();
    const user = this.settings.user();
    const reply = await this.failures.answerOf(
      this.users.checkPatientForCaregiver({
        ...byBirthDate(patient),
        tenantId: user?.tenantId,
        tenantRole: user?.roleId,
        operation: AppConstants.operationCheck,
      }),
    );
    // Also when nobody matches: the names may have changed since the last Next.
    entry.patientUid = reply?.userExist ? reply.data?.userid : undefined;
    // An answer without a match gives true and lets the user go on; no answer at all gives false
    // and keeps them on this step.
    if (!reply?.userExist) return !!reply;
    const { firstName, lastName } = patient;
    const dob = formatCalendarDay(patient.dob, AppConstants.dateFormat.MMMDYYYY);
    return this.dialogs.ask(
      { key: 'MESSAGES.DO_YOU_WANT_REGISTER_AS_CAREGIVER' },
      'BUTTONS.CONTINUE',
      { key: 'MESSAGES.DOB_ALREADY_EXIST', params: { firstName, lastName, dob } },
    );
  }

  /**
   * Rebuilds a row in the field names of a stored patient from the form, so that the contact's
   * step gets the values just saved. Lists become text: sites 4 and 7 turn into '4,7'.
   */
  private contextOf(patient: PatientDraft, userid: WireId) {
    const record = {
      userid,
      firstname: patient.firstName,
      lastname: patient.lastName,
      email: patient.email,
      dob: patient.dob,
      country_code: countryOf(patient).countryCode,
      countryIsoCode: patient.countryIsoCode,
      mrn: patient.mrnForPatient.trim(),
      siteIds: patient.siteIds.join(','),
      userTags: patient.tags.map(({ tagId }) => tagId).join(','),
    };
    const context = patientContextOf(record, this.settings.user()?.tenantId ?? '');
    // The row holds only tag ids. The tags themselves are added here, because the loader takes
    // their names from selectedTag before it asks the server for them.
    return { ...context, selectedTag: patient.tags };
  }
}

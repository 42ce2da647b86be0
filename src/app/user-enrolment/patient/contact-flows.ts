/*
 * Saves or invites the contact person of a patient. On the add page registerAlternate stores the
 * contact directly. On the invite page caregiverDetailsSubmit checks the user name and opens the
 * review, and finalSubmit then links an existing account or creates and sends the invitation. The
 * two share alternateContactId on the PatientEntry, which the first sets and the second reads to
 * choose its route. Each method receives the entry from its caller, and this class keeps none
 * itself.
 */
import { Service, inject } from '@angular/core';
import { ActivityService } from '../../core/activity/activity-service';
import { ActivityNames } from '../../core/constants/activity-names';
import { AppConstants } from '../../core/constants/app-constants';
import { isTrueValue } from '../../core/helpers/blank';
import { isSameId } from '../../core/helpers/ids';
import { Failures } from '../../core/ui/failures';
import { ContactLinkClient } from '../clients/contact-link-client';
import { UserClient } from '../clients/user-client';
import type { UserExistsReply, VirtualUserReply, WireId } from '../enrolment.records';
import { missingOfPerson } from '../fields/required-fields';
import { AddFlow } from '../flows/add-flow';
import { goingToInvite } from '../flows/confirmation';
import { EnrolmentDialogs } from '../flows/enrolment-dialogs';
import { EnrolmentSettings } from '../flows/enrolment-settings';
import {
  Invitee,
  emailLabel,
  isSuccess,
  nameWithBirth,
  refusalOf,
  savingQuestion,
} from '../flows/invitation';
import { InviteUserService } from '../flows/invite-user-service';
import { notificationFlags } from '../flows/requests';
import { SubmissionChain } from '../flows/submission-chain';
import { ContactLoader } from './contact-loader';
import type { PatientEntry } from './patient-entry';
import { PatientFlows } from './patient-flows';
import { PatientLoader } from './patient-loader';
import { contactFields, contactInvitee } from './patient-requests';

const { alternateContact, operationCheck, roleName } = AppConstants;

/** A contact's user name may be a virtual user's of this branch, or an enrolled contact's. */
export function judgeContactName(
  { userExist, sameTenant, data }: UserExistsReply,
  tenantId: WireId | undefined,
  hasCaregivers = false,
): { isTaken: boolean; alternateContactId?: WireId } {
  // An answer that reports a user but brings no userid counts as no holder.
  const holder = userExist && data?.userid ? data : undefined;
  // sameTenant must be exactly false to settle the matter; when it is absent, the holder's tenant
  // id decides. A holder from another tenant makes the name taken, whatever their role.
  if (sameTenant === false || (holder && !isSameId(holder.tenantid, tenantId))) {
    return { isTaken: true };
  }
  // A free name and a virtual user of this branch end here alike: usable, with no account to link.
  if (!holder?.realUser) return { isTaken: false };
  const role = holder.users?.userType;
  // A real contact can be linked, so their id is returned. A real caregiver gives the same result
  // only with hasCaregivers; without it, the name is taken, as it is for any other real user.
  return role === alternateContact || (hasCaregivers && role === roleName.caregiver)
    ? { isTaken: false, alternateContactId: holder.userid }
    : { isTaken: true };
}

/** What the buttons of the contact's step and of the review do. */
@Service()
export class ContactFlows {
  private readonly links = inject(ContactLinkClient);
  private readonly users = inject(UserClient);
  private readonly chain = inject(SubmissionChain);
  private readonly failures = inject(Failures);
  private readonly loader = inject(PatientLoader);
  private readonly contactLoader = inject(ContactLoader);
  private readonly addFlow = inject(AddFlow);
  private readonly inviting = inject(InviteUserService);
  private readonly patients = inject(PatientFlows);
  private readonly settings = inject(EnrolmentSettings);
  private readonly dialogs = inject(EnrolmentDialogs);
  private readonly activities = inject(ActivityService);

  /** Saves the contact on the add page. */
  async registerAlternate(entry: PatientEntry): Promise<void> {
    const { patientUid: patientId } = entry;
    if (!patientId || !this.validateCaregiverDetails(entry)) return;
    // Validated again because maySave is awaited and the form may have changed meanwhile. The
    // values used below are read after that.
    if (!(await this.contactLoader.maySave(entry)) || !this.validateCaregiverDetails(entry)) return;
    const { record } = entry;
    const contact = entry.caregiverDetailsForm().value();
    const patient = entry.invitePatientForm().value();
    const params = {
      user: alternateContact,
      site: this.settings.appName(),
      name: nameWithBirth(contact),
      patient: nameWithBirth(patient, patient.dob),
    };
    const stored = record?.selectedAlternateContact;
    // Only a stored contact who is not virtual has an account to mention in the question.
    const account =
      stored && !isTrueValue(stored.isVirtual)
        ? { username: stored.email, userName: stored.alternateUsername }
        : undefined;
    const isConfirmed = await this.addFlow.confirm({
      personCheck: {
        ...(!this.settings.hasAlternateContacts() && { email: contact.email }),
        operation: operationCheck,
        esiOperation: false,
        userId: record?.userid ?? '',
      },
      found: 'MESSAGES.EMAIL_ID_ALREADY_EXISTS',
      question: entry.inviteByAddPatient()
        ? { key: 'MESSAGES.ADD_ALTERNATE_CONTACT_TO_VORABEL', params }
        : savingQuestion(params, [entry.contactInput().loaded.email, contact.email], account),
    });
    if (!isConfirmed) return;

    // Read afresh from the entry, since the record may have been replaced while the question was
    // open. It decides both the contactId, empty for a new contact, and the wording of the success
    // message.
    const listed = entry.record?.selectedAlternateContact;
    // Noted before the request goes out, so the entry has it even if no answer comes back.
    entry.noteSentContact();
    const reply = await this.failures.answerOf(
      this.links.createAlternateContact({
        ...contactFields(contact),
        ...notificationFlags(contact),
        contactId: listed?.contactId ?? '',
        status: '',
        source: '',
        tenantId: this.settings.user()?.tenantId,
        patientId,
      }),
    );
    if (!reply) return;
    // Any answer settles the attempt. Without one the method has returned above, and triedContact
    // stays as it is.
    entry.triedContact = undefined;
    // Comes before the tracking, so a duplicate contact is recorded neither as success nor as
    // failure.
    if (reply.alternateUserExists) return void this.dialogs.warnOfDuplicateContact(contact);
    this.trackSave(isSuccess(reply), contact.email);
    if (!isSuccess(reply)) return this.dialogs.tell(refusalOf(reply));
    const key = listed
      ? 'SUCCESS_MESSAGES.UPDATE_USER_MESSAGE'
      : 'SUCCESS_MESSAGES.ADD_USER_MESSAGE';
    this.dialogs.tell({ key, params });
    entry.end('contacts');
  }

  /** Opens the review on the invite page, unless the user name is somebody else's. */
  async caregiverDetailsSubmit(entry: PatientEntry): Promise<void> {
    // Cleared first, so an account matched earlier is not linked after the user name was changed
    // or emptied.
    entry.alternateContactId = undefined;
    if (!this.validateCaregiverDetails(entry)) return;
    const { firstName, lastName, userName } = entry.caregiverDetailsForm().value();
    if (userName) {
      const tenantId = this.settings.user()?.tenantId;
      const reply = await this.failures.answerOf(
        this.users.checkPatientForCaregiver({
          firstname: firstName,
          lastname: lastName,
          email: userName,
          tenantId,
          tenantRole: '',
          operation: operationCheck,
        }),
      );
      if (!reply) return;
      const { isTaken, alternateContactId } = judgeContactName(
        reply,
        tenantId,
        this.settings.hasCaregivers(),
      );
      if (isTaken) return void this.dialogs.showUserExistsMessage(userName);
      entry.alternateContactId = alternateContactId;
    }
    entry.step.set('review');
  }

  async finalSubmit(entry: PatientEntry): Promise<void> {
    // Both are saved along with the invitation.
    if (!(await this.loader.maySave(entry)) || !(await this.contactLoader.maySave(entry))) return;
    if (!this.validateCaregiverDetails(entry)) return;
    const { patientUid, alternateContactId } = entry;
    const contact = entry.caregiverDetailsForm().value();
    // Built before the question, so what is sent is what the user was asked about, even if the
    // form changes meanwhile.
    const invitee = contactInvitee(this.patients.factsOf(entry), {
      contact,
      contactId: entry.record?.selectedAlternateContact?.contactId,
      patientUserName: entry.record?.username,
      patientUid,
      alternateContactId,
    });
    // A matched account is linked, so the question is about linking; otherwise it names the person
    // to be invited.
    const isConfirmed = alternateContactId
      ? await this.askToLink()
      : await this.dialogs.ask(
          goingToInvite(
            this.settings.contactKind(),
            invitee.appName,
            nameWithBirth(contact),
            contact,
          ),
          'BUTTONS.INVITE',
        );
    if (!isConfirmed) return;
    entry.noteSentContact();
    const isFinished =
      alternateContactId && patientUid
        ? await this.chain.sendData(invitee)
        : await this.createAndSend(entry, invitee);
    if (isFinished) entry.end('back');
  }

  /** The patient's save brings the contact along. */
  private async createAndSend(entry: PatientEntry, invitee: Invitee): Promise<boolean> {
    // Remembered before the call so that it can be put back below.
    const known = entry.inviteUserDetails();
    const isFinished = await this.inviting.createAndSend(entry, invitee, {
      saved: () => entry.keepSavedTags(),
      refused: (reply) => {
        // A refusal is an answer too, so the attempt is no longer open, just as in
        // registerAlternate.
        entry.triedContact = undefined;
        return this.tellRefusal(entry, reply);
      },
    });
    // Whoever only names a patient who was there before must not change their record.
    if (entry.patientUid) entry.inviteUserDetails.set(known);
    return isFinished;
  }

  private validateCaregiverDetails({ caregiverDetailsForm: form }: PatientEntry): boolean {
    // Reads the form at the time of the call, which is why callers repeat it after waiting.
    return this.dialogs.accepts(form, missingOfPerson(form().value()));
  }

  private askToLink(): Promise<boolean> {
    // The setting picks question and header as a pair, so both speak of the same kind of contact.
    const [question, header] = this.settings.hasAlternateContacts()
      ? ['MESSAGES.LINK_PATIENT_WITH_ALTERNATE_CONTACT', 'MESSAGES.ALTERNATE_CONTACT_ALREADY_EXIST']
      : ['MESSAGES.LINK_PATIENT_WITH_CAREGIVER', 'MESSAGES.CAREGIVER_ALREADY_EXIST'];
    return this.dialogs.ask({ key: question }, 'BUTTONS.INVITE', { key: header });
  }

  private async tellRefusal(entry: PatientEntry, reply: VirtualUserReply): Promise<void> {
    // Other refusals are told and leave the user on the review. A duplicate contact leads back a
    // page, where the contact can be changed.
    if (!reply.alternateUserExists) return this.dialogs.tell(refusalOf(reply));
    const {
      firstname: firstName,
      lastname: lastName,
      relation,
    } = reply.alternateContacts?.[0] ?? {};
    // Awaited so that the page changes only after the warning is done.
    await this.dialogs.warnOfDuplicateContact({ firstName, lastName, relation });
    entry.previousPage();
  }

  private trackSave(isSaved: boolean, email: string): void {
    // Both outcomes are tracked under the same type; the name and the description tell them apart.
    const [name, desConstant, user] = isSaved
      ? [
          ActivityNames.addAlternateContactSuccess,
          ActivityNames.addUserSuccessDes,
          alternateContact,
        ]
      : [ActivityNames.addUserFailure, ActivityNames.addUserFailureDes, AppConstants.patientValue];
    const data = { user, email: emailLabel(email) };
    this.activities.trackActivity({
      type: ActivityNames.addUser,
      name,
      des: { data, desConstant },
    });
  }
}

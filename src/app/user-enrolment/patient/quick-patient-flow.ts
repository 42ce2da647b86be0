/*
 * Creates a patient from the quick form, or offers an existing one in their place. A request
 * passes up to three steps: settling an earlier save that got no answer, checking that the MRN is
 * free, and saving. The reply to the save is then judged, and a recipient is returned only for a
 * saved patient or one the user agreed to take. The unanswered request is the only state kept
 * between calls, so an instance has to live as long as the form it serves.
 */
import { Service, inject } from '@angular/core';
import { ActivityService } from '../../core/activity/activity-service';
import { ActivityNames } from '../../core/constants/activity-names';
import { AppConstants } from '../../core/constants/app-constants';
import { ConfigKeys } from '../../core/constants/config-keys';
import { formatCalendarDay } from '../../core/helpers/dates';
import { PermissionService } from '../../core/permissions/permission-service';
import { SharedService } from '../../core/state/shared-service';
import { TenantSettings } from '../../core/state/tenant-settings';
import { Failures } from '../../core/ui/failures';
import { UserClient } from '../clients/user-client';
import type { VirtualPatientRequest, VirtualUserReply, WireId } from '../enrolment.records';
import { EnrolmentDialogs } from '../flows/enrolment-dialogs';
import { existedAlready, isSuccess } from '../flows/invitation';
import { byBirthDate, identityOf, isSamePerson } from '../flows/same-person';

export interface CreatedRecipient {
  userid?: WireId;
  displayname: string;
  /** Unset when an existing patient was taken. */
  createdPatientDetails?: VirtualPatientRequest & { userid?: WireId };
}

type QuickPatient = Pick<
  VirtualPatientRequest,
  'firstname' | 'lastname' | 'dob' | 'mrn' | 'siteIds' | 'page'
>;

/** "offered": the patient exists, and may be taken in place of a new one. */
export function judgeQuickSave(reply: VirtualUserReply): 'saved' | 'offered' | 'exists' | 'failed' {
  // The message counts only when the reply says that the patient existed already; otherwise found
  // stays undefined and matches neither constant below.
  const found = existedAlready(reply) ? String(reply.message) : undefined;
  const isOffered = found === AppConstants.messageHasGroup;
  // An unsuccessful reply can still be an offer, but it needs all three: the unknown status, the
  // has-group message and a patient id to use. Missing one of them makes it 'failed'.
  if (!isSuccess(reply)) {
    const isUnknown = Number(reply.status) === AppConstants.statusUnknown;
    return isUnknown && isOffered && reply.virtualPatientId ? 'offered' : 'failed';
  }
  if (isOffered) return 'offered';
  // A successful reply with neither message, or with no sign of an earlier patient, ends as
  // 'saved'.
  return found === AppConstants.messageNoGroup ? 'exists' : 'saved';
}

/** Saves the patient of the quick form. */
@Service()
export class QuickPatientFlow {
  private readonly users = inject(UserClient);
  private readonly failures = inject(Failures);
  private readonly dialogs = inject(EnrolmentDialogs);
  private readonly shared = inject(SharedService);
  private readonly tenant = inject(TenantSettings);
  private readonly permissions = inject(PermissionService);
  private readonly activities = inject(ActivityService);

  /** No answer came, so they may have been created. */
  private unanswered?: VirtualPatientRequest;

  /** Nobody when the form has to stay; the user then knows why. */
  async createVirtualPatient(patient: QuickPatient): Promise<CreatedRecipient | undefined> {
    // Held locally because the field is cleared below, before the offer still needs these details.
    const { unanswered } = this;
    // Compared with false, so a comparison that cannot decide also leads to the check. Saving
    // without it could create the same patient twice.
    if (unanswered && isSamePerson(identityOf(unanswered), identityOf(patient)) !== false) {
      const found = await this.failures.answerOf(
        this.users.checkPatientForCaregiver({
          ...byBirthDate(identityOf(unanswered)),
          operation: AppConstants.operationCheck,
        }),
      );
      // Still no answer: the remembered request stays, and the next submit starts with this check
      // again.
      if (!found) return undefined;
      // The question is settled either way. If the user declines the offer, the next submit skips
      // this check and goes on to the save.
      this.unanswered = undefined;
      if (found.userExist) return this.offer(unanswered, found.data?.userid);
    }
    // An empty MRN has nothing to check, and with multi-part MRNs enabled the check is left out.
    // MRNumber joins the request below only when the check took place; mrn itself is sent in any
    // case.
    const checksMrn =
      !!patient.mrn && !this.tenant.isEnableConfig(ConfigKeys.enableMultiPartMRNEnabled);
    if (checksMrn && !(await this.mrnDuplicateUserCheck(patient))) return undefined;
    const user = this.shared.userData();
    // Spreading false adds no keys, so the optional parts are absent from the request, not present
    // with an empty value.
    return this.saveVirtualPatient({
      ...patient,
      ...(checksMrn && { MRNumber: patient.mrn }),
      ...(this.permissions.isNursingAgencyUser() && { nursingAgencies: user?.nursing_agencies }),
      tenantId: user?.tenantId,
      createdBy: user?.userId,
      operation: 0,
      userType: AppConstants.patientValue,
      externalSystemId: this.tenant.getConfigValue(ConfigKeys.esiCodeForPatientIdentity),
    });
  }

  /** True when the MRN is free. */
  private async mrnDuplicateUserCheck({ mrn, page }: QuickPatient): Promise<boolean> {
    const request = { MRNumber: mrn, operation: AppConstants.mrnChecking, page };
    const reply = await this.failures.answerOf(this.users.checkPatientForCaregiver(request));
    // Two cases in one line: no reply gives false, so nothing is saved on an unchecked MRN, and a
    // reply without esiExist gives true.
    if (!reply?.esiExist) return !!reply;
    this.dialogs.tell({
      key: 'MESSAGES.DUPLICATE_PATIENT_MRN_VIRTUAL',
      params: {
        name: `${reply.firstname} ${reply.lastname}`,
        dob: formatCalendarDay(reply.dob),
        mrn,
      },
    });
    return false;
  }

  private async saveVirtualPatient(
    request: VirtualPatientRequest,
  ): Promise<CreatedRecipient | undefined> {
    const reply = await this.failures.answerOf(this.users.saveVirtualPatient(request));
    // Remembered before anything else happens, so the next submit checks whether this save went
    // through after all. An answer of whatever kind clears it.
    this.unanswered = reply ? undefined : request;
    if (!reply) return undefined;
    const { firstname: firstName, lastname: lastName, dob } = request;
    const params = { firstName, lastName, dob };
    const displayName = this.shared.userData()?.displayName;
    // Tracked for each answer, before it is judged, so refused saves are recorded as well.
    this.activities.trackActivity({
      type: ActivityNames.userCreation,
      name: ActivityNames.virtualPatientRegistration,
      des: {
        data: { ...params, displayName, patientId: reply.virtualPatientId },
        desConstant: ActivityNames.virtualPatientRegDes,
      },
    });

    // The patient id comes first; userId stands in when it is missing, empty or zero.
    const userid = reply.virtualPatientId || reply.userId;
    const recipient = { userid, displayname: `${firstName} ${lastName}` };
    switch (judgeQuickSave(reply)) {
      case 'saved':
        // The id is written over the request, so the details name the patient just created. The
        // other outcomes leave createdPatientDetails out.
        return { ...recipient, createdPatientDetails: { ...request, userid } };
      case 'offered':
        return this.offer(request, userid);
      case 'exists':
        // Tells the user and returns undefined, which keeps the form open for a correction.
        return void this.dialogs.tell({ key: 'MESSAGES.USER_EXISTS_WITH_NAME_AND_DOB' });
      case 'failed':
        return void this.dialogs.tell({ key: 'MESSAGES.VIRTUAL_PATIENT_SAVE_ERROR' });
    }
  }

  private async offer(
    { firstname: firstName, lastname: lastName, dob }: VirtualPatientRequest,
    userid?: WireId,
  ): Promise<CreatedRecipient | undefined> {
    const question = {
      key: 'MESSAGES.ASSOCIATE_VIRTUAL_PATIENT',
      params: { firstName, lastName, dob },
    };
    const isMeant = await this.dialogs.ask(question, 'BUTTONS.USE_PATIENT');
    // The recipient carries the name as it was typed, not one from the existing record. Declining
    // returns undefined, like the other outcomes that keep the form open.
    return isMeant ? { userid, displayname: `${firstName} ${lastName}` } : undefined;
  }
}

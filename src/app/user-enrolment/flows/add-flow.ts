import { Service, inject } from '@angular/core';
import { Activity, ActivityService } from '../../core/activity/activity-service';
import { ActivityNames } from '../../core/constants/activity-names';
import { AppConstants } from '../../core/constants/app-constants';
import { isSameRecord } from '../../core/helpers/objects';
import { Failures } from '../../core/ui/failures';
import { UserClient } from '../clients/user-client';
import type {
  InviteTab,
  UserCheckRequest,
  VirtualUserReply,
  VirtualUserRequest,
  WireId,
} from '../enrolment.records';
import { displayDuplicateUserMessage } from './duplicate-rules';
import { EnrolmentDialogs } from './enrolment-dialogs';
import { UserMessage, emailLabel, existedAlready, isSuccess, refusalOf } from './invitation';
import { KnownPerson, PersonForm } from './known-person';

/** What is asked of the server and of the user before somebody is added. */
export interface AddChecks {
  /** For the user name and the MRN or staff id. */
  idCheck?: UserCheckRequest;
  /** Not for whoever keeps their name and date of birth: a namesake is somebody else. */
  personCheck?: UserCheckRequest;
  /** The message when `personCheck` finds somebody. */
  found?: string;
  question?: UserMessage;
  /** In its place where `personCheck` finds a name alone, which two people may share. */
  questionOfNamesake?: UserMessage;
}

const addedMessages: Readonly<Record<InviteTab, string>> = {
  patient: 'SUCCESS_MESSAGES.ADD_PATIENT_MESSAGE',
  staff: 'SUCCESS_MESSAGES.ADD_STAFF_MESSAGE',
  partner: 'SUCCESS_MESSAGES.ADD_PARTNER_MESSAGE',
};

export function addReport(
  request: VirtualUserRequest,
  reply: VirtualUserReply,
): { message: UserMessage; activity: Activity } {
  const data = { user: request.userType, email: emailLabel(request.email) };
  const report = (key: string, name: string, desConstant: string) => ({
    message: { key, params: { user: request.userType } },
    activity: { type: ActivityNames.userCreation, name, des: { data, desConstant } },
  });
  const names = ActivityNames;
  if (request.virtualPatientId) {
    return isSuccess(reply)
      ? report('SUCCESS_MESSAGES.UPDATE_USER_MESSAGE', names.updatePatient, names.updatePatientDes)
      : report(refusalOf(reply).key, names.failureUpdatePatient, names.failureUpdatePatientDes);
  }
  if (!isSuccess(reply)) {
    return report(refusalOf(reply).key, names.addUserFailure, names.addUserFailureDes);
  }
  return existedAlready(reply)
    ? report('MESSAGES.USER_ALREADY_EXITS', names.addExistingUser, names.addExistingUserDes)
    : report(addedMessages[request.userType], names.addUserSuccess, names.addUserSuccessDes);
}

/** The add page's way for every kind of user: check, confirm, create, report. */
@Service()
export class AddFlow {
  private readonly users = inject(UserClient);
  private readonly failures = inject(Failures);
  private readonly dialogs = inject(EnrolmentDialogs);
  private readonly known = inject(KnownPerson);
  private readonly activities = inject(ActivityService);

  /** The server's reply when the user is there afterwards. */
  async add(
    form: PersonForm,
    checks: AddChecks,
    request: VirtualUserRequest,
  ): Promise<VirtualUserReply | undefined> {
    const known = form.inviteUserDetails();
    // No check finds a colleague's name, so this one may have been there before the first try.
    const isThere = !request.dob && !!known?.sent && isSameRecord(known.sent, request);
    if (!isThere && !(await this.confirm(checks, known?.userid))) return undefined;
    const reply = isThere
      ? { status: AppConstants.statusSuccess, already: true }
      : await this.known.save(form, request);
    if (!reply) return undefined;
    const { message, activity } = addReport(request, reply);
    this.dialogs.tell(message);
    this.activities.trackActivity(activity);
    return isSuccess(reply) ? reply : undefined;
  }

  /**
   * The first half, for those who are saved by another request.
   * @param userId whom an earlier try has stored, and who is no duplicate
   */
  async confirm(
    {
      idCheck,
      personCheck,
      found = 'MESSAGES.USER_EXISTS_WITH_NAME_AND_DOB',
      question,
      questionOfNamesake,
    }: AddChecks,
    userId?: WireId,
  ): Promise<boolean> {
    const check = (request: UserCheckRequest) =>
      this.failures.answerOf(this.users.checkUserExists({ ...request, ...(userId && { userId }) }));
    if (idCheck) {
      const reply = await check(idCheck);
      const refusal = reply && displayDuplicateUserMessage(idCheck, reply);
      if (refusal) this.dialogs.tell(refusal);
      if (!reply || refusal) return false;
    }
    const reply = personCheck && (await check(personCheck));
    if (personCheck && !reply) return false;
    if (!reply?.userExist) return !question || this.dialogs.ask(question, 'BUTTONS.SAVE');
    if (questionOfNamesake) return this.dialogs.ask(questionOfNamesake, 'BUTTONS.SAVE');
    this.dialogs.tell({ key: found });
    return false;
  }
}

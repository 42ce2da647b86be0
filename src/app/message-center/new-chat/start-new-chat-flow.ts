/*
 * Decides what opens when a user starts a new chat. Users who are not on the patient's side go
 * straight to the recipients modal. A patient, or a contact with one associated patient, goes on
 * to `newChatAction`, after an admission has been settled where multiple admissions are enabled; a
 * contact with several patients picks one first. `newChatAction` asks the server and then offers
 * the staff or roles it returns, enters the room it names, or shows its message.
 */
import { Service, inject } from '@angular/core';
import { firstValueFrom } from 'rxjs';
import { AppConstants } from '../../core/constants/app-constants';
import type { Id } from '../../core/helpers/ids';
import { oneAtATime } from '../../core/helpers/one-at-a-time';
import { Pages } from '../../core/helpers/pages';
import { NewChatFlow } from '../../core/inbox/new-chat';
import { AdmissionChoice, AdmissionRecord } from '../../core/people/admission-choice';
import { UserRow } from '../../core/people/user-row';
import { SharedService } from '../../core/state/shared-service';
import { TenantSettings } from '../../core/state/tenant-settings';
import { Failures } from '../../core/ui/failures';
import { Modals } from '../../core/ui/modals';
import { AdmissionService, patientStartNewChat } from '../../patients';
import { OnBehalf } from './chat-choice';
import { ChatStarter } from './chat-starter';
import { ChoosePatientComponent } from './choose-patient-component';
import { ChooseRecipientsComponent } from './choose-recipients-component';
import { NewChatClient } from './new-chat-client';
import { RoleRow, StartNewChatAnswer } from './new-chat.records';

/** On whose behalf a chat from the patient's side starts. */
const NewChatUserType = {
  PATIENT: 'patient',
  SINGLE_ASSOCIATED_PATIENT: 'single_associated_patient',
} as const;
type NewChatUserType = (typeof NewChatUserType)[keyof typeof NewChatUserType];

/**
 * Leads each kind of user from "new chat" to the modal that offers whom they may write to, unless they
 * have gone on to another page meanwhile.
 */
@Service()
export class StartNewChatFlow implements NewChatFlow {
  private readonly admissionChoice = inject(AdmissionChoice);
  private readonly admissions = inject(AdmissionService);
  private readonly client = inject(NewChatClient);
  private readonly failure = inject(Failures);
  private readonly pages = inject(Pages);
  private readonly settings = inject(TenantSettings);
  private readonly shared = inject(SharedService);
  private readonly starter = inject(ChatStarter);
  private readonly modals = inject(Modals);

  readonly newMessageAction = oneAtATime(async () => {
    const user = this.shared.userData();
    if (!user || !this.settings.loggedUserIsPatient()) return this.presentNewMessageModal();
    if (user.roleName === AppConstants.userPatient) {
      return this.admissionForSinglePatient(user.userId, NewChatUserType.PATIENT);
    }
    // Two entries are enough to tell the cases apart: [] opens the plain modal, [a] goes on with
    // a, and [a, b, c] asks which patient is meant.
    const [first, second] = user.alternate_contact_patient ?? [];
    if (!first) return this.presentNewMessageModal();
    return second
      ? this.presentChoosePatientModal()
      : this.admissionForSinglePatient(first.userId, NewChatUserType.SINGLE_ASSOCIATED_PATIENT);
  });

  async newChatAction(associatedPatient?: Id, admissionId?: Id): Promise<void> {
    // Must be taken before the request: read afterwards, it would stand for whatever page is open
    // by then, and a modal could open over the wrong one.
    const page = this.pages.current;
    const answer = await this.failure.answerOf(
      this.client.startNewChat(associatedPatient, admissionId),
    );
    if (!answer || page.isLeft()) return;
    const { staffLists: staffList, data } = answer;
    // An empty staff list still counts as an answer, since [] is truthy, and staff win over roles
    // when both come. With `staffLists: []` and three roles the modal gets two empty lists.
    if (staffList || data?.roleList) {
      const offered = staffList ? { staffList } : { roleList: data?.roleList };
      await this.presentNewMessageModal({ ...offered, associatedPatient, admissionId });
    } else {
      this.nextAction(data);
    }
  }

  private async admissionForSinglePatient(patientId: Id, userType: NewChatUserType): Promise<void> {
    // Without multiple admissions no admission id is sent, and `userType` plays no part.
    if (!this.settings.isMultiAdmissionsEnabled) return this.newChatAction(Number(patientId));
    const { current } = this.pages;
    const { content, page } = await firstValueFrom(
      this.admissions.getAdmissionList({ patientId, from: patientStartNewChat }),
    );
    if (current.isLeft()) return;
    // Again two entries decide: with several admissions the user chooses from the list already
    // fetched, a single one is used without asking, and with none no chat is started.
    const [first, second] = content;
    if (second) return this.selectAdmission(patientId, userType, content);
    if (first) return this.newChatAction(Number(patientId), first.admissionId);
    this.failure.show(page && 'MESSAGES.NO_ADMISSION_FOR_CHAT');
  }

  private async presentChoosePatientModal(): Promise<void> {
    const title = 'TITLES.MORE_THAN_ONE_PATIENT_FOUND';
    const patient = await this.modals.ask<{ userId: Id }>({
      component: ChoosePatientComponent,
      label: title,
    });
    // Closing the modal without a choice ends the flow before anything is asked of the server.
    if (!patient) return;
    // No admissions have been fetched on this path, so `selectAdmission` gets none to pass on,
    // unlike in `admissionForSinglePatient`.
    await (this.settings.isMultiAdmissionsEnabled
      ? this.selectAdmission(String(patient.userId), NewChatUserType.SINGLE_ASSOCIATED_PATIENT)
      : this.newChatAction(patient.userId));
  }

  /** A choice comes back to `newChatAction`. */
  private selectAdmission(
    userId: Id,
    userType: NewChatUserType,
    admissions?: AdmissionRecord[],
  ): Promise<void> {
    return this.admissionChoice.selectAdmission({
      userId,
      userType,
      from: patientStartNewChat,
      admissions,
    });
  }

  private async presentNewMessageModal(
    options: OnBehalf & { staffList?: UserRow[]; roleList?: RoleRow[] } = {},
  ): Promise<void> {
    // Called without options, as for staff, this gives the modal two empty lists, and an
    // `admissionDetails` object whose id is undefined.
    const { staffList = [], roleList = [], associatedPatient, admissionId } = options;
    const inputs = { staffList, roleList, associatedPatient, admissionDetails: { admissionId } };
    await this.modals.ask({
      component: ChooseRecipientsComponent,
      label: 'TITLES.CHAT_WITH',
      componentProps: inputs,
      id: 'newMessage',
    });
  }

  /** The server has made the choice itself, or says why there is none. */
  private nextAction(data: StartNewChatAnswer['data']): void {
    // A room takes precedence over a message. Without `data` there is neither, and `show` is
    // called with undefined.
    if (data?.roomId) this.starter.redirectToChatRoom(data.roomId);
    else this.failure.show(data?.message);
  }
}

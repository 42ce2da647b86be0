import { Service, Type, inject } from '@angular/core';
import { ModalController } from '@ionic/angular/modal-controller';
import { isBlank } from '../helpers/blank';
import { NewChat } from '../inbox/new-chat';

/** One stay of a patient in care, to which chats, forms and documents may belong. */
export interface AdmissionRecord {
  admissionId: number | string;
  admissionName?: string;
  siteId?: number | string;
  siteName?: string;
  [field: string]: unknown;
}

export interface AdmissionRequest {
  /** The patient. */
  userId: number | string;
  siteIds?: unknown;
  /** Fetched already; the chooser asks the server otherwise. */
  admissions?: readonly AdmissionRecord[];
  /** Chosen before. */
  admissionId?: number | string;
  /** The calling flow, such as "PatientStartNewChat". */
  from?: string;
  /** "single_associated_patient" when somebody writes for the patient. */
  userType?: string;
}

/** Asks to which admission of a patient something belongs. */
@Service()
export class AdmissionChoice {
  private readonly modals = inject(ModalController);
  private readonly newChat = inject(NewChat);

  /**
   * Ends when the chooser has closed. Without a callback the choice starts a chat.
   * @param recipients the page on which that chat's people are chosen
   * @param callback gets false when nothing was chosen
   */
  async selectAdmission(
    request: AdmissionRequest,
    recipients: Type<unknown> | undefined,
    chooser: Type<unknown>,
    callback?: (admission: AdmissionRecord | false) => void,
  ): Promise<void> {
    const { userId, userType } = request;
    const modal = await this.modals.create({
      component: chooser,
      cssClass: 'common-advanced-select',
      componentProps: {
        from: request.from ?? '',
        patientID: userId,
        siteIds: request.siteIds ?? '',
        initialAdmissions: request.admissions ?? [],
        admissionID: request.admissionId ?? '',
      },
    });
    const closed = modal.onDidDismiss<AdmissionRecord>();
    await modal.present();
    const { data } = await closed;
    if (callback) {
      callback(isBlank(data) ? false : data);
    } else if (!isBlank(data)) {
      const patientId = userType === 'single_associated_patient' ? userId : undefined;
      this.newChat.newChatAction(recipients, patientId, data.admissionId);
    }
  }
}

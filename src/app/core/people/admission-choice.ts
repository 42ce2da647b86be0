import { Injector, Service, inject } from '@angular/core';
import type { RecordStatus } from '../constants/enumerations';
import { isBlank } from '../helpers/blank';
import { NewChat } from '../inbox/new-chat';
import { Modals } from '../ui/modals';
import { ADMISSION_CHOOSER } from './admission-chooser';

/**
 * One stay of a patient in care, to which chats, forms and documents may belong. Which fields it has
 * depends on who asked.
 */
export interface AdmissionRecord {
  admissionId: number | string;
  admissionName?: string;
  siteId?: number | string;
  siteName?: string;
  /** Calendar days; there is no end while the admission lasts. */
  startDate?: string;
  endDate?: string | null;
  lineOfService?: string;
  /** As the server words it. */
  status?: string;
  vorabelStatus?: RecordStatus;
  externalAdmissionId?: string;
  mrn?: string;

  // Of the admission's patient discussion group
  allowMultiChatThread?: boolean;
  isDiscussionGroupPublic?: boolean;
  chatRoomId?: number | string | null;
  chatRoomCreatedBy?: number | string | null;
  topic?: string | null;
  participant?: boolean;
  /** `participant`, as the chooser hands it on. */
  isParticipant?: 0 | 1;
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
  private readonly injector = inject(Injector);
  private readonly modals = inject(Modals);
  private readonly newChat = inject(NewChat);

  /**
   * Ends when the chooser has closed. Without a callback the choice starts a chat.
   * @param callback gets false when nothing was chosen
   */
  async selectAdmission(
    request: AdmissionRequest,
    callback?: (admission: AdmissionRecord | false) => void,
  ): Promise<void> {
    const admission = await this.chooseAdmission(request);
    if (callback) {
      callback(admission ?? false);
    } else if (admission) {
      const isForPatient = request.userType === 'single_associated_patient';
      this.newChat.newChatAction(isForPatient ? request.userId : undefined, admission.admissionId);
    }
  }

  /** Nothing when the chooser was closed without a choice. */
  async chooseAdmission(request: AdmissionRequest): Promise<AdmissionRecord | undefined> {
    const loadChooser = this.injector.get(ADMISSION_CHOOSER);
    const data = await this.modals.askUntilClosed<AdmissionRecord>({
      component: loadChooser(),
      cssClass: 'common-advanced-select',
      label: 'TITLES.ADMISSIONS',
      componentProps: {
        from: request.from ?? '',
        patientID: request.userId,
        siteIds: request.siteIds ?? '',
        initialAdmissions: request.admissions ?? [],
        admissionID: request.admissionId ?? '',
      },
    });
    return isBlank(data) ? undefined : data;
  }
}

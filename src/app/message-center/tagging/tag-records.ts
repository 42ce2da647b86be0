import type { Id } from '../../core/helpers/ids';
import type { AdmissionRecord } from '../../core/people/admission-choice';
import type { LabelledPatient } from '../../core/ui/display-names';
import type { ChatTag } from '../../shared-ui/tags/chat-tag';

/** A tag of the organisation's list, or one that lies on a message. */
export interface MessageTag extends ChatTag {
  name: string;
  /** JSON text of `TagMeta`. */
  meta?: string;
  metaData?: string;
  /** On a message: the patient whom this tag ties it to. */
  patient?: Id | null;
}

export interface TagMeta {
  /** Needs a patient. */
  patientFacing?: boolean;
  approvalRequired?: boolean;
  /** Passes the message on to the organisation's record system. */
  enableIntegration?: boolean;
}

/** A patient whom tagged messages can be tied to. */
export interface TagPatient extends LabelledPatient, Partial<TagAdmission> {
  userId: Id;
  /** Of a caregiver's row: the patient's own id. */
  id?: Id;
  formattedDisplayName?: string;
  tenantId?: Id;
}

export type TagAdmission = Pick<AdmissionRecord, 'admissionId' | 'admissionName'>;

export interface TagPatientChoice {
  /** `AppConstants.configFalse` without a patient. */
  id: Id;
  displayName: string;
  admissionId: Id;
  formattedDisplayname: string;
}

/** What the modal held when the user went to tick more messages. */
export interface TagModalHistory {
  tagedItems: readonly MessageTag[];
  patients: readonly TagPatient[];
  chatRoomPatient?: TagPatient;
  integrationEnabled: boolean;
  searchText: string;
}

export interface TagModalParams extends Partial<TagModalHistory> {
  /** The user may change the patient. */
  allowMultiPatientTagging: boolean;
  /** False when the messages belong to more than one patient. */
  allowIntegrationTags: boolean;
  admissionDetails: Partial<TagAdmission>;
}

export interface TagChoice {
  selectedTags: readonly MessageTag[];
  selectedUser: TagPatientChoice;
  patientDetails: Partial<TagPatient>;
}

export type TagModalResult = TagChoice | { selectMultiple: true; history: TagModalHistory };

export interface AddChatTagsRequest {
  chatroomIds: Id[];
  /** The patient. */
  single: Id;
  /** Tag ids joined by ";". */
  multiple: string;
  /** Without messages the whole thread is tagged. */
  id: readonly Id[];
  timezone?: string;
  config_identity_value?: string;
  config_staff_identity?: string;
  config_staff_name?: string;
  enable?: string;
  admissionId?: Id;
}

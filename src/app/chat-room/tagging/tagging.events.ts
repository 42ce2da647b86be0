import type { SocketEvents } from '../../core/constants/socket-events';
import type { MessageTag, TagPatient } from '../../message-center';

type Id = number | string;

/** The patient, and the admission, that a message's tags tie it to. */
export interface PatientTagInfo {
  patientId?: Id;
  admissionId?: Id;
  patient_data?: Partial<TagPatient>;
}

/** Tags came to messages, or one was taken off a message. */
export interface MessageTagsUpdate {
  autoApprove: boolean;
  tagNames: readonly MessageTag[];
  messageIds: readonly Id[];
  assosiatedPatient?: Partial<TagPatient>;
  patientTagInfo?: PatientTagInfo;
  currentChatroomId: string;
  updatedBy: Id;
  removedTagId?: Id;
}

declare module '../../core/socket/socket-protocol' {
  interface ServerEvents {
    [SocketEvents.updateMessageTags]: [update?: MessageTagsUpdate];
  }

  interface ClientEvents {
    [SocketEvents.updateMessageTags]: { args: [update: MessageTagsUpdate] };
  }
}

import { AppConstants } from '../../core/constants/app-constants';
import { isPresent } from '../../core/helpers/blank';
import type { TagChoice } from '../../message-center';
import type { ChatMessage, MessageTagsUpdate } from '../chat-records';

const { falseAsString, trueAsString } = AppConstants;

export type TagChange = Omit<MessageTagsUpdate, 'currentChatroomId' | 'updatedBy'>;

/** What a stored choice of tags changes, in this room and in those of the other members. */
export function toTagChange(
  { selectedTags, selectedUser, patientDetails }: TagChoice,
  messageIds: readonly string[],
  approvalRequired: boolean,
): TagChange {
  const patientId = Number(selectedUser.id);
  return {
    autoApprove: !approvalRequired,
    tagNames: selectedTags,
    messageIds,
    assosiatedPatient: { ...patientDetails },
    ...(patientId > 0 && {
      patientTagInfo: {
        patientId,
        admissionId: selectedUser.admissionId || undefined,
        patient_data: { ...selectedUser, ...patientDetails, userId: patientId },
      },
    }),
  };
}

export function applyTagUpdate(row: ChatMessage, change: TagChange): ChatMessage {
  const { tagNames, removedTagId, assosiatedPatient, patientTagInfo } = change;
  const patient = Number(patientTagInfo?.patientId) > 0 ? patientTagInfo?.patientId : undefined;
  const before = row.tagedItems ?? [];
  // A refresh of the history may have brought the tags before the news of them.
  const added = tagNames
    .filter((tag) => !before.some(({ id }) => Number(id) === Number(tag.id)))
    .map((tag) => ({ ...tag, patient }));
  const tagged: ChatMessage = {
    ...row,
    tag: trueAsString,
    tagedItems: [...before, ...added].filter(({ id }) => Number(id) !== Number(removedTagId)),
    tagSign: change.autoApprove ? trueAsString : falseAsString,
    ...(patient && { patient, patientTagInfo, pdisplayname: assosiatedPatient?.displayname }),
  };
  return isPresent(removedTagId) ? removePatientAssociationFromMessage(tagged) : tagged;
}

/** A message stays tied to its patient for as long as one of its tags is. */
function removePatientAssociationFromMessage(row: ChatMessage): ChatMessage {
  const isTied = row.tagedItems?.some(({ patient }) => isPresent(patient));
  return isTied ? row : { ...row, patient: '', patientTagInfo: undefined };
}

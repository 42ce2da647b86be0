import { AppConstants } from '../../core/constants/app-constants';
import { isPresent } from '../../core/helpers/blank';
import type { RoomPatient, RoomRecord } from '../chat-records';

const { general, pdg, messageGroup } = AppConstants.messageListTypes;

export function isGeneralMessageOrGroup(room: RoomRecord | undefined): boolean {
  return [general, pdg, messageGroup].some((kind) => Number(kind) === Number(room?.messageType));
}

/** The patient whom the room is about, else the one it was tagged to. */
export function getPatientData(record: RoomRecord): RoomPatient | undefined {
  const [patient] = record.patient_data ?? [];
  if (isPresent(patient)) return patient;
  const tagged = record.patientTagInfo;
  return isPresent(tagged?.patient_data)
    ? { ...tagged, ...tagged.patient_data, userId: tagged.patientId }
    : undefined;
}

/** "Ann Lee + 3": the title names one member, and the reader is another. */
export function titleWithCount(title: string, members: number): string {
  const name = title.replace(/ \+ \d+$/, '');
  return members > 2 ? `${name} + ${members - 2}` : name;
}

import { ChatWithType } from '../../core/constants/chat-enumerations';
import { isPresent } from '../../core/helpers/blank';
import { isConfigTrue } from '../../core/helpers/config-flag';
import { formatCalendarDay } from '../../core/helpers/dates';
import type { Id } from '../../core/helpers/ids';
import type { AdmissionRecord } from '../../core/people/admission-choice';
import type { UserRow } from '../../core/people/user-row';
import type { TextService } from '../../core/ui/text-service';
import {
  CreateChatRoomPayload,
  Flag,
  GroupRoom,
  GroupTopic,
  MessageGroupRow,
} from './new-chat.records';

const { PATIENT, STAFF, PARTNER, MESSAGE_GROUP, PATIENT_GROUP, ROLE } = ChatWithType;

export type ChatTab = Exclude<ChatWithType, typeof ROLE>;

export interface ChosenUser {
  userId: Id;
  name: string;
}

/** A patient, or somebody who acts for the patient `associatedPatient`. */
export interface ChosenPerson {
  userId: Id;
  associatedPatient?: Id;
  label: string;
}

/** A topic that is there has a room; a new one only its name. */
export type ChosenTopic = Pick<GroupTopic, 'subject'> & Partial<GroupTopic>;

/** The patient and admission that a chat from the patient's side is about. */
export interface OnBehalf {
  associatedPatient?: Id;
  admissionId?: Id;
}

export interface PatientChoice {
  kind: typeof PATIENT;
  person?: ChosenPerson;
  admission?: AdmissionRecord;
}

export interface UsersChoice extends OnBehalf {
  kind: typeof STAFF | typeof PARTNER;
  users: readonly ChosenUser[];
}

export interface GroupChoice {
  kind: typeof MESSAGE_GROUP;
  group?: MessageGroupRow;
  topic?: ChosenTopic;
}

/** A patient discussion group, or PDG: the staff's chat about one patient. */
export interface PdgChoice {
  kind: typeof PATIENT_GROUP;
  person?: ChosenPerson;
  row?: UserRow;
  admission?: AdmissionRecord;
  topic?: ChosenTopic;
}

export interface RoleChoice extends OnBehalf {
  kind: typeof ROLE;
  roleId: Id;
}

export type TabChoice = PatientChoice | UsersChoice | GroupChoice | PdgChoice;
export type ChatChoice = TabChoice | RoleChoice;

export function emptyChoice(kind: ChatTab): TabChoice {
  return kind === STAFF || kind === PARTNER ? { kind, users: [] } : { kind };
}

export function isAboutPatient(choice: ChatChoice): choice is PatientChoice | PdgChoice {
  return choice.kind === PATIENT || choice.kind === PATIENT_GROUP;
}

export function isGroup(choice: ChatChoice): choice is GroupChoice | PdgChoice {
  return choice.kind === MESSAGE_GROUP || choice.kind === PATIENT_GROUP;
}

export function patientIdOf({ userId, associatedPatient }: ChosenPerson): Id {
  return associatedPatient ?? userId;
}

/** Each admission has a discussion group of its own: the topic of the last one doesn't carry over. */
export function withAdmission(
  choice: PatientChoice | PdgChoice,
  admission: AdmissionRecord,
): TabChoice {
  return choice.kind === PATIENT
    ? { ...choice, admission }
    : { ...choice, admission, topic: undefined };
}

/** Unknown while the group, or the admission that decides it, is still to be chosen. */
function groupRoomOf(
  choice: GroupChoice | PdgChoice,
  hasAdmissions: boolean,
): GroupRoom | undefined {
  if (choice.kind === MESSAGE_GROUP) return choice.group;
  if (!hasAdmissions) return choice.row;
  const { admission } = choice;
  return (
    admission && {
      allowMultiThreadChat: admission['allowMultiChatThread'] as Flag,
      chatRoomId: admission['chatRoomId'] as Id | null,
      isParticipant: admission['isParticipant'] as Flag,
    }
  );
}

export function hasTopics(choice: ChatChoice, hasAdmissions: boolean): boolean {
  return isGroup(choice) && isConfigTrue(groupRoomOf(choice, hasAdmissions)?.allowMultiThreadChat);
}

/** The translation key of the first thing that is still to be chosen. */
export function missingChoice(choice: TabChoice, hasAdmissions: boolean): string | undefined {
  if ('users' in choice) {
    if (choice.users.length > 0) return undefined;
    return choice.kind === STAFF ? 'GENERAL.STAFF' : 'GENERAL.PARTNER';
  }
  if (choice.kind === MESSAGE_GROUP) {
    if (!choice.group) return 'LABELS.GROUP';
  } else if (!choice.person) {
    return 'GENERAL.PATIENT';
  } else if (hasAdmissions && !choice.admission) {
    return 'LABELS.ADMISSION';
  }
  return isGroup(choice) && hasTopics(choice, hasAdmissions) && !choice.topic
    ? 'LABELS.TOPIC'
    : undefined;
}

/** A group or topic that has a room is never created again. */
export function existingRoom(
  choice: ChatChoice,
  hasAdmissions: boolean,
): { roomId: number; mustJoin: boolean } | undefined {
  if (!isGroup(choice)) return undefined;
  const { chatRoomId, isParticipant } = choice.topic ?? groupRoomOf(choice, hasAdmissions) ?? {};
  const roomId = Number(chatRoomId);
  const mustJoin = isPresent(isParticipant) && !isConfigTrue(isParticipant);
  return roomId > 0 ? { roomId, mustJoin } : undefined;
}

/** For a choice that lacks nothing. */
export function getChatRoomPayload(
  choice: ChatChoice,
  texts: Pick<TextService, 'translate'>,
): CreateChatRoomPayload {
  const payload = (data: CreateChatRoomPayload['data'], admissionId?: Id) => ({
    chatWith: choice.kind,
    data,
    admissionId,
  });
  switch (choice.kind) {
    case PATIENT: {
      const { userId, associatedPatient } = choice.person!;
      const data = { userId: Number(userId), associatedPatient: optionalId(associatedPatient) };
      return payload(data, choice.admission?.admissionId);
    }
    case MESSAGE_GROUP: {
      const { groupName, groupId } = choice.group!;
      return payload({ topic: choice.topic?.subject ?? groupName, groupId: Number(groupId) });
    }
    case PATIENT_GROUP: {
      const topic = choice.topic?.subject ?? generatedTopic(choice, texts);
      const patientId = Number(patientIdOf(choice.person!));
      return payload({ topic, patientId }, choice.admission?.admissionId);
    }
    default: {
      const whom =
        choice.kind === ROLE
          ? { roleId: Number(choice.roleId) }
          : { userIds: choice.users.map(({ userId }) => Number(userId)) };
      return payload(
        { ...whom, associatedPatient: optionalId(choice.associatedPatient) },
        choice.admissionId,
      );
    }
  }
}

/** The one topic of a discussion group names its patient, also when a caregiver's row was chosen. */
function generatedTopic(
  { row, admission }: PdgChoice,
  texts: Pick<TextService, 'translate'>,
): string {
  const [firstName, lastName, dob, mrn] = isPresent(row?.caregiver_userid)
    ? [row.caregiver_displayname, '', row.caregiver_dob, row.caregiverIdentityValue]
    : [row?.firstname, row?.lastname, row?.dob, row?.IdentityValue];
  const topic = texts.translate(admission ? 'LABELS.PDG_TOPIC_ADMISSION' : 'LABELS.PDG_TOPIC', {
    firstName: firstName ?? '',
    lastName: lastName ?? '',
    dob: formatCalendarDay(dob),
    mrn: mrn ?? '',
    admissionName: admission?.admissionName ?? '',
  });
  return topic.replace(/\s+/g, ' ').trim();
}

function optionalId(id: Id | undefined): number | undefined {
  return isPresent(id) ? Number(id) : undefined;
}

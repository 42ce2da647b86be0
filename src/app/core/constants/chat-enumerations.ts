/** Message priority. */
export const MessagePriority = { HIGH: 1, NORMAL: 2, LOW: 3 } as const;
export type MessagePriority = (typeof MessagePriority)[keyof typeof MessagePriority];

/** Whom a new chat is with. */
export const ChatWithType = {
  PATIENT: 'patient',
  STAFF: 'staff',
  PARTNER: 'partner',
  MESSAGE_GROUP: 'messageGroup',
  PATIENT_GROUP: 'patientGroup',
  ROLE: 'role',
} as const;
export type ChatWithType = (typeof ChatWithType)[keyof typeof ChatWithType];

/** Field naming the chat partner. */
export const ChatIdentifierKey = {
  ROLE: 'roleId',
  MESSAGE_GROUP: 'groupId',
  DEFAULT: 'userId',
} as const;
export type ChatIdentifierKey = (typeof ChatIdentifierKey)[keyof typeof ChatIdentifierKey];

/** Level of a chat tag. */
export const TagType = { THREAD: 'thread', MESSAGE: 'message' } as const;
export type TagType = (typeof TagType)[keyof typeof TagType];

/** Message delivery lists. */
export const DeliveryStatus = { DELIVERED: 0, READ: 1, ALL: -1 } as const;
export type DeliveryStatus = (typeof DeliveryStatus)[keyof typeof DeliveryStatus];

/** Thread kinds. */
export const ChatThreadType = {
  GENERAL: 'general',
  BROADCAST: 'broadcast',
  MASKED: 'masked',
  PDG: 'pdg',
  MESSAGE_GROUP: 'message-group',
  PATIENT_INITIATED: 'patient-staff',
  STAFF_TO_PATIENT: 'staff-patient',
  STAFF_TO_STAFF: 'staff-staff',
} as const;
export type ChatThreadType = (typeof ChatThreadType)[keyof typeof ChatThreadType];

/** Thread kind text to number ("staff", not "staff-staff", for 7). */
export const ChatThreadTypeNumber = {
  general: 0,
  broadcast: 1,
  masked: 2,
  pdg: 3,
  'message-group': 4,
  'patient-staff': 5,
  'staff-patient': 6,
  staff: 7,
} as const;
export type ChatThreadTypeNumber = (typeof ChatThreadTypeNumber)[keyof typeof ChatThreadTypeNumber];

/** Thread-type filter choices. */
export const ChatThreadTypeOptions = [
  { label: 'PDG', id: 3 },
  { label: 'Message Group', id: 4 },
  { label: 'Masked', id: 2 },
  { label: 'Broadcast', id: 1 },
  { label: 'Patient Initiated', id: 5 },
  { label: 'Staff To Patient', id: 6 },
  { label: 'Staff To Staff', id: 7 },
] as const;

/** Chat participant kind. */
export const ParticipantType = { ROLE: 'role', USER: 'user' } as const;
export type ParticipantType = (typeof ParticipantType)[keyof typeof ParticipantType];

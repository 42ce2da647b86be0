// What the server needs beside a message for escalation, reminders and working hours.
import { environment } from '../../../environments/environment';
import { AppConstants } from '../../core/constants/app-constants';
import { ConfigKeys } from '../../core/constants/config-keys';
import { Privileges } from '../../core/constants/privileges';
import { isBlank } from '../../core/helpers/blank';
import { UserData } from '../../core/state/user-data';
import { ChatMessagePayload, RoomData } from './message.records';

/** Who writes, and when. */
export interface Author {
  user: UserData;
  privileges: readonly string[];
  /** The branch itself is open; its chat may have other hours. */
  isWorkingHour: boolean;
}

const { configFalse, configTrue, messageEscalationBehaviour, scheduleInterval } = AppConstants;
/**
 * The constants are compared as text with the user's settings, but the server gets the flags as
 * the numbers 0 and 1.
 */
const [no, yes] = [Number(configFalse), Number(configTrue)];

export function messageConfig({ user, privileges }: Author) {
  return {
    messageEscalation: privileges.includes(Privileges.messageEscalation),
    messageReminder: privileges.includes(Privileges.messageReminder),
    userVorabelRole: user.group,
  };
}

/** For whom a caregiver writes. The user's own record names only the first patient. */
export function writtenFor(user: UserData, room: RoomData | undefined) {
  const { caregiver_userid: firstId, caregiver_displayname: firstName } = user;
  // A room's patient is only considered for a user who has a caregiver entry of their own; for
  // anybody else both results are undefined.
  const patient = firstId ? room?.patient_data?.[0] : undefined;
  return {
    caregiverDisplayname: patient?.displayName ?? firstName,
    caregiverUserid: patient?.userId ?? firstId,
  };
}

/**
 * Returns a new object and leaves `payload` as it was, except that an attachment from an author
 * who neither escalates nor reminds comes back as the same object. Later spreads win, so the
 * working hours, patient and message config set here replace those that the payload brought along.
 */
export function setUserMessageServerData(
  payload: ChatMessagePayload,
  room: RoomData | undefined,
  rows: readonly unknown[],
  author: Author,
): ChatMessagePayload {
  const { user, isWorkingHour } = author;
  // Text messages are routed for every author, since the tenant and working hours go with them
  // even where nothing escalates.
  if (!escalates(author) && !isText(payload)) return payload;
  const ofTenant = {
    environment: environment.alias,
    tenantId: user.tenantId,
    tenantName: user.tenantName,
    serverBaseUrl: environment.apiServer,
    apiVersion: AppConstants.apiVersion,
  };
  return {
    ...setMessageEscalation({ ...payload, ...ofTenant }, room, rows, author),
    workingHour: isWorkingHour,
    ...(!isText(payload) && {
      allow24HourWorking: user.config[ConfigKeys.workingHour],
      smsNotificationEnabled: user.config[ConfigKeys.patientMessageNotification],
    }),
    ...writtenFor(user, room),
    ...masterRouting(user),
    messageConfig: messageConfig(author),
    ...(isText(payload) && masterHours(author)),
  };
}

/**
 * Adds the schedule for each author who passes `escalates`, but the time only where this message
 * is to be escalated. With a time of "15" the result is 15, and the same number serves the master
 * tenant if there is one.
 */
function setMessageEscalation(
  payload: ChatMessagePayload,
  room: RoomData | undefined,
  rows: readonly unknown[],
  author: Author,
): ChatMessagePayload {
  if (!escalates(author)) return payload;
  const { user } = author;
  const escalationTime = Number(user.config[ConfigKeys.escalationTime]);
  const behaviour = user.config[ConfigKeys.messageEscalationBehavior];
  return {
    ...payload,
    ...(isEscalated(behaviour, room, rows) && {
      escalationTime,
      ...(hasMaster(user) && { masterEscalationTime: escalationTime }),
    }),
    scheduleData: user['escalatedSchedulerData'],
    scheduleInterval,
    ...(hasMaster(user) &&
      isText(payload) && {
        masterScheduleData: user['masterEscalatedSchedulerData'],
        masterScheduleInterval: scheduleInterval,
      }),
  };
}

/**
 * Three cases: `escalateFirst` asks for a room without rows, `escalateAll` for one that is neither
 * masked nor based on another, and otherwise only an unset behaviour escalates. An unknown value
 * therefore turns escalation off.
 */
function isEscalated(behaviour: unknown, room: RoomData | undefined, rows: readonly unknown[]) {
  if (behaviour === messageEscalationBehaviour.escalateFirst) return rows.length === 0;
  if (behaviour !== messageEscalationBehaviour.escalateAll) return isBlank(behaviour);
  const isMasked = String(room?.messageType) === AppConstants.messageListTypes.masked;
  // A missing base id gives NaN and "0" gives 0, which both count as no base; "12" gives 12 and
  // rules the room out.
  return !isMasked && !Number(room?.baseId);
}

/**
 * The setting has three cases. Off sends both flags as 0, on sends the master's id or else marks
 * this tenant as the master, and a missing setting sends neither, leaving only
 * `includeMasterStaffs` at 0.
 */
function masterRouting(user: UserData) {
  const enabled = String(user['masterEnabled']);
  const masterTenantId = (user['master_details'] as { id?: unknown } | undefined)?.id;
  // `isMaster` must be explicitly false. If it is missing, the comparison is with the text
  // "undefined" and the staff stay out.
  const includesStaff =
    enabled === configTrue &&
    user.config[ConfigKeys.flexSitePatientsCanChat] === configTrue &&
    String(user['isMaster']) === configFalse;
  return {
    ...(enabled === configFalse && { masterEnabled: no, isMaster: no }),
    ...(enabled === configTrue && {
      masterEnabled: yes,
      ...(masterTenantId ? { isMaster: no, masterTenantId } : { isMaster: yes }),
    }),
    includeMasterStaffs: includesStaff ? yes : no,
  };
}

/**
 * Applies to texts only, by the choice of its caller. An empty object adds no fields when spread,
 * and a setting that is missing or empty is sent as 0.
 */
function masterHours(author: Author) {
  const config = author.user.master_config;
  if (!config || !hasMaster(author.user)) return {};
  return {
    masterWorkingHour: author.isWorkingHour,
    masterAllow24HourWorking: config['working_hour'] || no,
    masterStaffSmsNotificationEnabled: config['staff_message_sms_notifcation'] || no,
    masterMessageConfig: messageConfig(author),
  };
}

/**
 * Needs both the master's details and the enabled setting; details alone, left in the record of a
 * user with the setting off, don't count.
 */
function hasMaster(user: UserData): boolean {
  return !!user['master_details'] && String(user['masterEnabled']) === configTrue;
}

/**
 * Also true for an author with the reminder privilege alone, so that author's messages get the
 * escalation fields too.
 */
function escalates(author: Author): boolean {
  const { messageEscalation, messageReminder } = messageConfig(author);
  return messageEscalation || messageReminder;
}

function isText({ type }: ChatMessagePayload): boolean {
  return type === AppConstants.messageInputType.text;
}

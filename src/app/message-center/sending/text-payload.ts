/*
 * Builds what goes out for a written text, and the row that stands for a queued message in its
 * room meanwhile. `textPayload` joins the text, its room and the send options with the author's
 * record; `origin` and `pushData` supply the nested parts. `localRow` works from the finished
 * payload instead, so it also serves messages with files. The local id ties payload and row
 * together until the server has given its own. All functions only read their arguments and return
 * new objects.
 */
import { environment } from '../../../environments/environment';
import { AppConstants } from '../../core/constants/app-constants';
import { ConfigKeys } from '../../core/constants/config-keys';
import { StartConstants } from '../../core/constants/start-constants';
import { isPresent } from '../../core/helpers/blank';
import type { Id } from '../../core/helpers/ids';
import { ChatMessage, ChatMessagePayload, RoomData, SendOptions } from './message.records';
import { Author, messageConfig, writtenFor } from './routing-data';

/** A text as it was when its author pressed Send. */
export interface WrittenText {
  /**
   * Becomes both `id` and `uniqueId` of the payload, which have to be the same.
   */
  id: string;
  chatroomId: string;
  /**
   * Goes into the payload's `data` unchanged, so it must already be in the form that field holds,
   * which is markup.
   */
  text: string;
  /** Seconds since the epoch. */
  time: number;
  language: string;
  priorityId?: number;
  mentionedUsers?: readonly Id[];
  repliedTo?: readonly Id[];
  /**
   * May be missing. The base id then falls back on its default, while creator and message type
   * stay undefined unless the options give a type.
   */
  room?: RoomData;
  /**
   * What is given here takes precedence over the room's own values.
   */
  options: SendOptions;
  /** What the members' notification says; missing when none is to go out. */
  pushText?: string;
}

const { configFalse, configTrue, defaultBaseId, defaultFlagValue, messageListTypes } = AppConstants;
const targetName = AppConstants.pushNotificationGroupChatTarget;

/**
 * The first usable value wins for each setting. For the base id that is the option, then the
 * room's: "12" gives 12, while a missing one gives NaN, which is falsy, and so leads to the
 * default. The one `time` fills `sent`, `sender_time` and `sentTimeCheck`, so the three agree. An
 * empty `pushText` works like a missing one and leaves `pushData` out altogether.
 */
export function textPayload(written: WrittenText, author: Author): ChatMessagePayload {
  const { id, time, room, options } = written;
  const { user } = author;
  // A setting that is missing or has any other value counts as off, so the server gets one of
  // exactly two values.
  const isSmsOn = user.config[ConfigKeys.staffMsgSmsNotification] === configTrue;
  return {
    additionalDataToResend: {
      ...origin(written, author),
      targetName,
      ...(options.messageGroupId && { chatWithHeading: options.title }),
    },
    ...writtenFor(user, room),
    avatar: user.profileImageUrl,
    data: written.text,
    type: AppConstants.messageInputType.text,
    id,
    uniqueId: id,
    failed: false,
    insertionStatus: AppConstants.defaultInsertionStatus,
    insert: true,
    userId: user.userId,
    chatroomId: written.chatroomId,
    displayName: user.displayName,
    sentTimeCheck: time,
    baseId: options.baseId || Number(room?.baseId) || defaultBaseId,
    messageType: isPresent(options.messageType) ? String(options.messageType) : room?.messageType,
    doubleVerificationStatus:
      options.doubleVerificationStatus || AppConstants.defaultDoubleVerifyStatus,
    language: written.language,
    sender_time: time,
    sent: time,
    workingHour: author.isWorkingHour,
    staffSmsNotificationEnabled: isSmsOn ? configTrue : configFalse,
    messageConfig: messageConfig(author),
    priorityId: written.priorityId,
    mentionedUsers: written.mentionedUsers,
    repliedTo: written.repliedTo,
    ...(written.pushText && { pushData: pushData(written, written.pushText, author) }),
    ...(options.patientSiteId?.length && {
      chatroomPatientSiteId: String(options.patientSiteId[0]),
    }),
  };
}

/** How a queued message shows in its room until the server has it. */
export function localRow(payload: ChatMessagePayload): ChatMessage {
  // Made a number so that it can be compared with the mentioned ids, which may be text: "34" among
  // them matches a user id of 34. A message without mentions shows none. The time comes from
  // `upload` as long as a message with files has none of its own.
  const userid = Number(payload.userId);
  return {
    message: payload.data,
    avatar: payload.avatar,
    uniqueId: payload.id,
    id: payload.id,
    sent: (payload.sent ?? payload.upload?.sent)?.toString(),
    sign: AppConstants.falseAsString,
    userid,
    readUsers: [],
    displayName: payload.displayName,
    priorityId: payload.priorityId,
    messageDeletedTime: null,
    messageStatus: 1,
    failed: payload.failed,
    problem: payload.problem,
    uploading: !!payload.upload,
    showMention: payload.mentionedUsers?.map(Number).includes(userid) ?? false,
    repliedTo: payload.repliedTo,
  };
}

/**
 * Used for the data to resend and for the notification's link, so that both name the same group,
 * creator and tenant. Without options these are the general group and the author's own tenant.
 */
function origin({ room, options }: WrittenText, { user }: Author) {
  return {
    message_group_id: options.messageGroupId || messageListTypes.general,
    createdby: room?.createdBy,
    selectedTenantId: options.selectedTenantId || user.tenantId,
  };
}

/**
 * Takes the message as its own argument because the caller has already made sure that there is
 * one. The room's id appears in several places: as the target, in the active message, and joined
 * to the category to form `pushType`, so that opening the notification leads to this room.
 */
function pushData(written: WrittenText, message: string, author: Author) {
  const { chatroomId, room, options } = written;
  const { user } = author;
  return {
    chatRoomOrToId: chatroomId,
    environment: environment.alias,
    message,
    pushDeepLink: {
      activeMessage: {
        ...origin(written, author),
        baseId: options.baseId || defaultBaseId,
        chatroomid: chatroomId,
        fromName: user.displayName,
        messageType: room?.messageType?.toString(),
        msg_flag: defaultFlagValue,
        prev_msg_flag: defaultFlagValue,
        msg_flag_data_id: null,
        sent: written.time,
        userid: user.userId,
      },
      pushType: AppConstants.pushDeepLinkCategories.chat + chatroomId,
      state: StartConstants.deepLinkingStates.groupChat,
      stateParams: { targetID: chatroomId, targetName },
    },
    pushNotificationUpdated: true,
    userId: user.userId,
  };
}

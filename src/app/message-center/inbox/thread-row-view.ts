/*
 * Turns a thread record into the finished values a row displays, so that the template has no rules
 * of its own to apply. threadRowView settles what depends on the list and on being a reply, then
 * helpers build the lines, the time and the marks. Helpers return something falsy for what does
 * not apply, and filters drop it, keeping the order. Ids, counts and flags go through Number() or
 * String() before they are compared, as they may come as text.
 */
import { AppConstants, MessagePriority } from '../../core/constants/app-constants';
import type { DateInput } from '../../core/helpers/read-date';
import type { TextService } from '../../core/ui/text-service';
import { getIonFlagClass } from '../../shared-ui/search-bar/message-marks';
import { InboxThread } from '../store/inbox.records';
import { unreadOf } from '../store/thread-changes';
import { isOfKind } from './thread-rules';

/** What all rows of a list have in common. */
export interface RowContext {
  isArchived: boolean;
  enableFlagging: boolean;
  /** Whose chat it is, for whoever may have several patients. */
  namesPatients: boolean;
  showsTags: boolean;
  /** The translation key by which the site of a patient discussion group is named. */
  siteLabelPdg: string;
}

export interface RowMark {
  /** Style classes. */
  look: string;
  /** What screen readers say for it. */
  label: string;
  /**
   * Tells two flags of the same colour apart: 'T' for the thread's, 'M' for the message's.
   */
  letter?: string;
}

export interface ThreadRowView {
  isUnread: boolean;
  /** 0 for none. */
  badge: number;
  /** Below the heading. */
  lines: string[];
  showsPreview: boolean;
  isDeleted: boolean;
  /**
   * A deletion time as the record has it, milliseconds for any other row, or undefined if none is
   * known.
   */
  time: DateInput;
  marks: RowMark[];
}

type Texts = Pick<TextService, 'translate'>;

const { flagTypes } = AppConstants;

/**
 * Normal priority has no entry here, and so gets no mark.
 */
const priorityMarks = new Map<number, { icon: string; colour: string; label: string }>([
  [MessagePriority.HIGH, { icon: 'alert', colour: 'danger', label: 'INBOX.HIGH_PRIORITY' }],
  [MessagePriority.LOW, { icon: 'arrowdown', colour: 'primary', label: 'INBOX.LOW_PRIORITY' }],
]);

const flagLevels = new Map<number, string>([
  [flagTypes.high, 'PRIORITIES.HIGH'],
  [flagTypes.medium, 'OPTIONS.MEDIUM'],
  [flagTypes.low, 'PRIORITIES.LOW'],
]);

/** What the row of a thread shows, or with `isReply` that of a reply to a masked message. */
export function threadRowView(
  texts: Texts,
  thread: InboxThread,
  context: RowContext,
  isReply = false,
): ThreadRowView {
  // A reply is judged by its own count, a thread by its flag, which can be set while the count is
  // 0.
  const isUnread = isReply ? Number(thread.unreadCount) > 0 : !!thread.hasUnreadMessages;
  // Replies are never shown as pinned, and neither is anything in the archive.
  const isPinned = thread.pinnedStatus && !isReply && !context.isArchived;
  // The archive hides the flags of threads but not those of replies, provided flagging is enabled.
  const showsFlags = context.enableFlagging && (isReply || !context.isArchived);
  // A missing status becomes NaN, so the row is not taken for deleted.
  const isDeleted = Number(thread.messageStatus) === 0;
  return {
    isUnread,
    badge: isUnread ? Number(unreadOf(thread)) : 0,
    lines: linesOf(texts, thread, context, isReply),
    showsPreview: !isOfKind(thread, 'pdg'),
    isDeleted,
    time: isDeleted ? thread.messageDeletedTime : lastActivityMs(thread, isReply),
    marks: [
      isPinned && { look: 'push-pin', label: texts.translate('INBOX.PINNED') },
      priorityMark(texts, thread),
      mentionMark(texts, thread),
      showsFlags && flagMark(texts, thread.chatroomFlag, 'T', 'INBOX.THREAD_FLAG'),
      showsFlags && flagMark(texts, thread.messageFlag, 'M', 'INBOX.MESSAGE_FLAG'),
    ].filter((mark) => !!mark),
  };
}

function linesOf(texts: Texts, thread: InboxThread, context: RowContext, isReply: boolean) {
  const { chatSubHeading, chatSubject, messageForwarded, siteName } = thread;
  const patient = thread.patientInfo?.patientDisplayName;
  // Replies leave the patient out, as do broadcasts, even where the context asks for names.
  const namesPatient = context.namesPatients && !isReply && !isOfKind(thread, 'broadcast');
  // Each entry is a text or something falsy. A group message with the subject "Nights" but no
  // sub-heading yields a single line, with no blank one above it.
  return [
    chatSubHeading,
    namesPatient && patient && `${texts.translate('GENERAL.PATIENT')} : ${patient}`,
    messageForwarded && `(${messageForwarded})`,
    isOfKind(thread, 'messageGroup', 'pdg') &&
      chatSubject &&
      `${texts.translate('LABELS.SUBJECT')}: ${chatSubject}`,
    isOfKind(thread, 'pdg') && siteName && `${texts.translate(context.siteLabelPdg)} : ${siteName}`,
  ].filter((line): line is string => !!line);
}

function lastActivityMs(thread: InboxThread, isReply: boolean): number | undefined {
  const own = isReply ? thread.sent : thread.messageOrder;
  // An unfolded thread goes by its delivery time if it has one, and otherwise by its usual time.
  const seconds = Number((thread.childExpanded && thread.deliveryTime) || own);
  // A missing time gives NaN and is treated like 0: undefined, rather than a date in 1970. A time
  // of 1583150400 seconds becomes 1583150400000 milliseconds.
  return seconds ? seconds * 1000 : undefined;
}

/** Filled for what is still to be read, an outline for what has been. */
function priorityMark(texts: Texts, thread: InboxThread): RowMark | undefined {
  // Widened to unknown because the value may be a number or text, and the comparison with '0'
  // below needs both.
  const unread: unknown = thread.messagePriorityUnread;
  const isFilled =
    unreadOf(thread) > 0 && Number(unread) !== MessagePriority.NORMAL && unread !== '0';
  // With one unread message of normal priority and a read one of low priority, isFilled is false,
  // so the read priority decides and the arrow is an outline. An unread high priority gives
  // 'alert-fill danger' whatever has been read.
  const mark = priorityMarks.get(Number(isFilled ? unread : thread.messagePriorityRead));
  return (
    mark && {
      look: `${mark.icon}-${isFilled ? 'fill' : 'outline'} ${mark.colour}`,
      label: texts.translate(mark.label),
    }
  );
}

function mentionMark(texts: Texts, thread: InboxThread): RowMark | undefined {
  // An unread mention wins over a read one. Unlike priority, this does not look at the thread's
  // unread count.
  const isFilled = !!Number(thread.messageMentionUnread);
  if (!isFilled && !Number(thread.messageMentionRead)) return undefined;
  const look = isFilled ? 'at-fill danger' : 'at-outline danger';
  return { look, label: texts.translate('INBOX.MENTIONED') };
}

function flagMark(texts: Texts, flag: unknown, letter: string, key: string): RowMark | undefined {
  // A missing flag becomes NaN and finds no level, so it gets no mark, like any value outside the
  // map.
  const level = flagLevels.get(Number(flag));
  if (!level) return undefined;
  // The level is translated first, then set into the sentence that names the kind of flag.
  const label = texts.translate(key, { level: texts.translate(level) });
  return { look: `flag ${getIonFlagClass(Number(flag))}`, letter, label };
}

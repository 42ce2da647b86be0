/*
 * Checks the view built for a row through tables of cases: unread state and badge, text lines,
 * marks and time. Each case names only the fields that matter to it, and view() fills in the rest
 * from an ordinary thread and an active list. Marks are compared by their style classes alone, in
 * the order they are shown.
 */
import { shortDateTime } from '../../shared-ui/pipes/short-date-time';
import { InboxThread } from '../store/inbox.records';
import { RowContext, threadRowView } from './thread-row-view';

/**
 * Returns the key itself, so the expected lines below contain translation keys in place of words.
 */
const texts = { translate: (key?: string | null) => key ?? '' };
const active: RowContext = {
  isArchived: false,
  enableFlagging: true,
  namesPatients: false,
  showsTags: true,
  siteLabelPdg: 'LABELS.SITE',
};

function view(thread: Partial<InboxThread>, context: Partial<RowContext> = {}, isReply = false) {
  // Status 1 keeps the row from counting as deleted, and a case may override any of these
  // defaults.
  const row = { chatroomId: 1, messageType: 0, messageStatus: 1, ...thread };
  return threadRowView(texts, row, { ...active, ...context }, isReply);
}

// Without hasUnreadMessages the badge is 0 even for a count of 3. The last case has replies, so
// its badge is the 4 unread among them and not its own 1.
it.each<[Partial<InboxThread>, boolean, number]>([
  [{ hasUnreadMessages: true, unreadCount: 3 }, true, 3],
  [{ hasUnreadMessages: true, unreadCount: 0 }, true, 0],
  [{ hasUnreadMessages: false, unreadCount: 3 }, false, 0],
  [{ hasUnreadMessages: true, unreadCount: 1, maskedUnreadCount: 4, maskedSubCount: 2 }, true, 4],
])('%j is unread: %s, with badge %i', (thread, isUnread, badge) => {
  expect(view(thread)).toMatchObject({ isUnread, badge });
});

const about = {
  chatSubHeading: 'Nurse',
  chatSubject: 'Nights',
  siteName: 'Eastgate',
  patientInfo: { patientDisplayName: 'Maria' },
};

// Every case has a subject, a site and a patient at hand, so a missing line is the work of the
// rules. Type 1 leaves out the patient, types 3 and 4 add the subject, and type 3 alone adds the
// site and hides the preview.
it.each<[Partial<InboxThread>, Partial<RowContext>, string[], boolean]>([
  [{ messageForwarded: 'To Tom' }, {}, ['Nurse', '(To Tom)'], true],
  [{}, { namesPatients: true }, ['Nurse', 'GENERAL.PATIENT : Maria'], true],
  [{ messageType: 1 }, { namesPatients: true }, ['Nurse'], true],
  [{ messageType: 4 }, {}, ['Nurse', 'LABELS.SUBJECT: Nights'], true],
  [{ messageType: 3 }, {}, ['Nurse', 'LABELS.SUBJECT: Nights', 'LABELS.SITE : Eastgate'], false],
])('the lines of %j for %j', (thread, context, lines, showsPreview) => {
  expect(view({ ...about, ...thread }, context)).toMatchObject({ lines, showsPreview });
});

const marked = { pinnedStatus: true, chatroomFlag: 3, messageFlag: 1 };

// The number 0 and the text '0' differ as unread priority. The number counts as a priority without
// a mark, so nothing shows, while the text falls back to the read priority and gives an outline.
it.each<[Partial<InboxThread>, Partial<RowContext>, boolean, string[]]>([
  [{ unreadCount: 1, messagePriorityUnread: 1 }, {}, false, ['alert-fill danger']],
  [{ unreadCount: 0, messagePriorityUnread: 1 }, {}, false, []],
  [
    { unreadCount: 1, messagePriorityUnread: 2, messagePriorityRead: 3 },
    {},
    false,
    ['arrowdown-outline primary'],
  ],
  [{ unreadCount: 1, messagePriorityUnread: 0, messagePriorityRead: 1 }, {}, false, []],
  [
    { unreadCount: 1, messagePriorityUnread: '0', messagePriorityRead: 1 },
    {},
    false,
    ['alert-outline danger'],
  ],
  [{ messageMentionUnread: 1, messageMentionRead: 1 }, {}, false, ['at-fill danger']],
  [{ messageMentionRead: 1 }, {}, false, ['at-outline danger']],
  [marked, {}, false, ['push-pin', 'flag red', 'flag blue']],
  [marked, { enableFlagging: false }, false, ['push-pin']],
  [marked, { isArchived: true }, false, []],
  [marked, { isArchived: true }, true, ['flag red', 'flag blue']],
])('the marks of %j for %j, as a reply: %s', (thread, context, isReply, looks) => {
  expect(view(thread, context, isReply).marks.map(({ look }) => look)).toEqual(looks);
});

/**
 * Months count from 0, so 2 is March. Noon in local time keeps the day the same in any time zone,
 * and the division gives seconds, the unit of a thread's times.
 */
const march = (day: number) => new Date(2020, 2, day, 12).getTime() / 1000;
const times = { sent: march(1), messageOrder: march(2), deliveryTime: march(3) };

// The three times lie a day apart, so the day shown tells which field was used: a reply goes by
// sent, a thread by messageOrder, an unfolded one by deliveryTime.
it.each<[Partial<InboxThread>, boolean, string]>([
  [{}, false, '02 Mar'],
  [{}, true, '01 Mar'],
  [{ childExpanded: true }, false, '03 Mar'],
  [{ messageStatus: 0, messageDeletedTime: '2020-03-04 12:00:00' }, false, '04 Mar'],
  [{ messageStatus: 0, messageDeletedTime: null }, false, ''],
])('the time of %j, as a reply: %s', (thread, isReply, time) => {
  expect(shortDateTime(view({ ...times, ...thread }, {}, isReply).time)).toBe(time);
});

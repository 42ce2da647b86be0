import { isNumeric } from '../../core/helpers/blank';
import type { BranchHours } from '../../core/push/outgoing-push';

// When a patient may write. Times are milliseconds since the epoch.

const hourMs = 3_600_000;
/** Timers take no longer waits (24.8 days); longer ones would fire at once. */
const maxDelayMs = 2 ** 31 - 1;
const minDelayMs = 1000;

export interface ReplyRules {
  /** Hours after the room's newest message. Without them there is no window, and 0 closes it. */
  messageReplyTimeout: string | undefined;
  /** Working hours count in place of the window. */
  isRestrictToBranchHour: boolean;
  /** Outside working hours, patients are asked whether their message is urgent. */
  asksUrgency: boolean;
}

export type ReplyState = 'open' | 'askUrgency' | 'closed';

export function windowEnd(rules: ReplyRules, newestMessageAt: number): number {
  return rules.isRestrictToBranchHour || !isNumeric(rules.messageReplyTimeout)
    ? Infinity
    : newestMessageAt + Number(rules.messageReplyTimeout) * hourMs;
}

export function replyState(
  rules: ReplyRules,
  newestMessageAt: number,
  now: number,
  isWorkingHours: boolean,
): ReplyState {
  if (rules.isRestrictToBranchHour) return isWorkingHours ? 'open' : 'closed';
  // The server's clock may be ahead of the device's, and must not reopen a window of no length.
  if (now >= windowEnd(rules, Math.min(newestMessageAt, now))) return 'closed';
  return rules.asksUrgency && !isWorkingHours ? 'askUrgency' : 'open';
}

/** The next moment at which the branch may open or close. */
export function nextBranchBoundary(hours: BranchHours, now: number): number {
  const at = (hour = 0, minute = 0) => {
    const date = new Date(now);
    if (date.setHours(hour, minute, 0, 0) > now) return date.getTime();
    date.setTime(now);
    date.setDate(date.getDate() + 1);
    return date.setHours(hour, minute, 0, 0);
  };
  return Math.min(
    at(hours.homeInfusionStartTimeHours, hours.homeInfusionStartTimeMinutes),
    // The minute of closing still counts as open.
    at(hours.homeInfusionEndTimeHours, (hours.homeInfusionEndTimeMinutes ?? 0) + 1),
    // The next day may not be a working day.
    at(0, 0),
  );
}

/** A timer for a distant moment fires early, and is then set again. */
export function delayUntil(moment: number, now: number): number {
  return Math.min(Math.max(moment - now, minDelayMs), maxDelayMs);
}

/** Titles of chats that a patient began read "Chat With NAME, ROLE". */
export function clinicianInTitle(title: string): string {
  return /Chat With ([^,]*),/.exec(title)?.[1] ?? '';
}

/*
 * Finds the members who are away or have left a message, and picks the banner's text for them.
 * absencesOf drops removed rows before it merges the rest, so a user's first active row supplies
 * the details; then it leaves out the reader and whoever has nothing in force to tell. Its result
 * goes to oooMessage, which needs at least one entry.
 */
import { isBlank, isTrueValue } from '../../core/helpers/blank';
import { getOutOfOfficeStatus } from '../../core/people/out-of-office';
import type { ChatParticipant } from '../chat-records';
import { eachOnce, isRemoved } from '../members/member-lists';

/** A member who is out of office now, or has left a word. */
export interface Absence {
  userId: number;
  displayName: string;
  isAway: boolean;
  message: string;
  startDateTime?: string;
  endDateTime?: string;
}

export function absencesOf(participants: readonly ChatParticipant[], reader: number): Absence[] {
  return eachOnce(participants.filter((row) => !isRemoved(row)))
    .filter(
      ({ userId, oooInfo }) => Number(userId) !== reader && getOutOfOfficeStatus(oooInfo).status,
    )
    .map(({ userId, displayName, oooInfo }) => ({
      userId: Number(userId),
      displayName,
      isAway: isTrueValue(oooInfo?.isOutOfOffice),
      message: isBlank(oooInfo?.message) ? '' : oooInfo.message,
      startDateTime: oooInfo?.startDateTime,
      endDateTime: oooInfo?.endDateTime,
    }))
    .filter(({ isAway, message }) => isAway || message);
}

/** The banner's text as a key with its parameters. */
export function oooMessage(absences: readonly Absence[]) {
  // Destructuring the first entry throws on an empty list, so callers check the length first.
  const [{ displayName, message }] = absences;
  if (absences.length === 1) {
    // A message wins over mere absence: someone who is away and left a word is shown with that
    // word.
    const key = message ? 'LABELS.OUT_OF_OFFICE_WORD' : 'LABELS.OUT_OF_OFFICE_SINGLE_USER_MSG';
    return { key, params: { displayName, message } };
  }
  return absences.every(({ isAway }) => isAway)
    ? { key: 'LABELS.OUT_OF_OFFICE_ON_MULTIPLE_USER_MSG' }
    : { key: 'LABELS.OUT_OF_OFFICE_OFF_MULTIPLE_USER_MSG' };
}

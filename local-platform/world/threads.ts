/*
 * Describes a chat thread and its messages, and builds four sample threads. Their conversations
 * are written as short rows, which one helper turns into full messages with ids, times and reader
 * lists. Each call builds new threads, so a change to one result doesn't reach another. People and
 * sites appear only by their ids.
 */
import { ChatThreadTypeNumber } from '../../src/app/core/constants/chat-enumerations';
import { daysAgo } from './clock';

export interface Message {
  id: number;
  fromId: number;
  /** HTML, as people write it. */
  text: string;
  /** Seconds since the epoch, like all times here. */
  sent: number;
  deliveredTo: number[];
  readBy: number[];
}

export interface Thread {
  id: number;
  kind: (typeof ChatThreadTypeNumber)[keyof typeof ChatThreadTypeNumber];
  subject: string;
  siteId: number;
  memberIds: number[];
  /** Oldest first, never empty. */
  messages: Message[];
  archivedBy: number[];
  pinnedBy: number[];
}

const { general, 'patient-staff': fromPatient, 'staff-patient': toPatient } = ChatThreadTypeNumber;

/**
 * Without the last part nobody but the sender has read the message, as with the closing row of
 * thread 1001.
 */
type Line = [fromId: number, daysAgo: number, text: string, readBy?: number[]];

/** Messages in order; a sender has read what they wrote. */
function conversation(firstId: number, lines: Line[]): Message[] {
  // Ids count up from the first, so three rows from 5001 get 5001, 5002 and 5003. A row by 36 with
  // the readers 34 and 61 gets [36, 34, 61] in both lists; naming the sender as a reader too would
  // enter them twice. Nothing is sorted here, so rows must come oldest first, with falling day
  // counts such as 0.2, 0.15, 0.1.
  return lines.map(([fromId, days, text, readBy = []], index) => ({
    id: firstId + index,
    fromId,
    text,
    sent: daysAgo(days),
    deliveredTo: [fromId, ...readBy],
    readBy: [fromId, ...readBy],
  }));
}

/**
 * The first message ids lie 100 apart; a thread with more than 100 messages would run into those
 * of the next.
 */
export function demoThreads(): Thread[] {
  return [
    {
      id: 1001,
      kind: fromPatient,
      subject: 'Pump alarm',
      siteId: 7,
      memberIds: [34, 36, 61],
      messages: conversation(5001, [
        [61, 0.2, 'My pump beeps every few minutes since this morning.', [34, 36]],
        [36, 0.15, 'Does the display show a code, Maria?', [34, 61]],
        [61, 0.1, 'It says <b>AIR IN LINE</b>.'],
      ]),
      archivedBy: [],
      pinnedBy: [34],
    },
    {
      id: 1002,
      kind: general,
      subject: 'Thursday route',
      siteId: 9,
      memberIds: [34, 35],
      messages: conversation(5101, [
        [35, 1.1, 'Can you take the 2 pm visit in Eastgate on Thursday?', [34]],
        [34, 1, 'Yes, if the 11 am one stays where it is.', [35]],
        [35, 0.4, 'It does. Thank you!'],
      ]),
      archivedBy: [],
      pinnedBy: [],
    },
    {
      id: 1003,
      kind: toPatient,
      subject: 'Delivery on Friday',
      siteId: 9,
      memberIds: [36, 62, 71],
      messages: conversation(5201, [
        [36, 2, 'Your supplies arrive on Friday between 9 and 12.', [71]],
        [71, 1.8, 'We will be home. Please ring twice, George hears badly.'],
      ]),
      archivedBy: [],
      pinnedBy: [],
    },
    {
      id: 1004,
      kind: general,
      subject: 'Night cover in December',
      siteId: 7,
      memberIds: [34, 35, 81],
      messages: conversation(5301, [
        [81, 6, 'We can send a nurse for the nights of the 23rd and 24th.', [34, 35]],
      ]),
      archivedBy: [34],
      pinnedBy: [],
    },
  ];
}

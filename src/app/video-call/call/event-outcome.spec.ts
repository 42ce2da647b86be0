/*
 * Checks `outcomeOf` with a table: each row gives an event, the situation of the device and the
 * outcome expected from the two. As the function has no side effects, no socket, call or mock is
 * needed.
 */
import { type CallEvent, type Outcome, type Situation, outcomeOf } from './event-outcome';

/**
 * The three situations share user 1 and differ in whether room 7 is that of a call, of a ring, or
 * of neither.
 */
const idle = { ownId: 1 };
const inCall = { ownId: 1, callRoomId: '7' };
const rung = { ownId: 1, ringRoomId: '7' };
/**
 * By default user 2 rejects in room 7. The id is text while `ownId` is a number, so the rows also
 * cover comparison across types.
 */
const reject = (action: string, roomId = '7', rejectUser = '2') => ({
  name: 'videoChatRejectFromUser',
  data: { action, roomId, rejectUser },
});
const left = (participents: number) => ({
  name: 'userLeftRoom',
  data: { userId: 2, participents },
});
/**
 * Compares the text key alone; names and `warns` may differ without failing a row.
 */
const toast = (key: string) => expect.objectContaining({ text: `VIDEO_MESSAGES.${key}` });

it.each<[string, object, Situation, Outcome]>([
  [
    'the end of this call',
    reject('endcall'),
    inCall,
    { endedRoomId: '7', hangUp: 'endedByInitiator', toast: toast('USER_END_CALL') },
  ],
  ['the end of another call', reject('endcall', '8'), inCall, { endedRoomId: '8' }],
  ['the caller leaving', reject('initiator'), inCall, { endedRoomId: '7', hangUp: 'closed' }],
  ['this ring withdrawn', reject('initiator'), rung, { endedRoomId: '7', ring: 'end' }],
  ['another ring withdrawn', reject('initiator', '8'), rung, { endedRoomId: '8' }],
  ['a reject', reject('user'), inCall, { toast: toast('REJECT_CALL') }],
  ['no answer', reject('notAccept'), inCall, { toast: toast('NOT_ATTEND') }],
  ["one's own missed ring", reject('notAccept', '7', '1'), inCall, {}],
  ['no answer after the hang-up', { name: 'allUsersNotAccept', data: {} }, idle, {}],
  [
    'any status of nobody accepting',
    { name: 'allUsersNotAccept', data: { callStatus: 'away' } },
    inCall,
    { alone: { title: 'VIDEO_MESSAGES.NO_USER_ONLINE', tone: 'nobodyOnline' } },
  ],
  ['one of several leaving', left(1), inCall, { toast: toast('USER_LEFT_CALL') }],
  [
    'the last one leaving',
    left(0),
    inCall,
    { toast: toast('USER_LEFT_CALL'), alone: { title: 'VIDEO_MESSAGES.ALL_USER_LEFT' } },
  ],
  ["one's own joining", { name: 'userJoinedToRoom', data: { joineeId: '1' } }, inCall, {}],
  [
    'an answer on another device',
    { name: 'userJoinedToVideoChat', data: { joineeId: '1', roomId: 7 } },
    rung,
    { ring: 'silence' },
  ],
  ['the exit of guests', { name: 'exitVideoChat', data: {} }, inCall, { hangUp: 'closed' }],
])('takes %s', (_what, event, situation, outcome) => {
  // The whole outcome is compared, so an additional effect, such as a hang-up for another room's
  // event, fails the row.
  expect(outcomeOf(event as CallEvent, situation)).toEqual(outcome);
});

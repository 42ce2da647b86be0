/*
 * Drives the real sender and queue through a fake socket and checks what goes out, in which order,
 * and what stays queued. A test queues messages, confirms the connection, answers the join and
 * then delivers receipts; the sender does nothing on the wire ahead of the step it waits for. Most
 * expectations read the emitted events as short text lines, each reported once. Timers are faked,
 * so the server's silence and the sender's own delays pass only when a test advances the clock.
 * The last groups cover the final attempt before a session ends and the service that builds the
 * messages.
 */
import { TestBed } from '@angular/core/testing';
import { FakeSocket } from '../../../testing/fake-socket';
import { openLiveSession } from '../../../testing/live-session';
import { AppConstants } from '../../core/constants/app-constants';
import { ConfigKeys } from '../../core/constants/config-keys';
import { SocketService } from '../../core/socket/socket-service';
import { BusyOverlay } from '../../core/state/busy-overlay';
import { SharedService } from '../../core/state/shared-service';
import { SessionLosses } from '../../core/unsent/session-losses';
import { MessageCenterService } from './message-center-service';
import { MessageQueue } from './message-queue';
import { MessageSender } from './message-sender';
import { ChatMessagePayload, JoinRecord } from './message.records';
import { answerTimeoutMs } from './room-connection';

describe('MessageSender', () => {
  let socket: FakeSocket;
  let sender: MessageSender;
  let completed: boolean[];
  // How many entries of `socket.emitted` have been reported by `wire`, so that each look starts
  // where the last one ended.
  let seen: number;

  // Advancing by nothing still lets pending promises run, which the sender's loop over the rooms
  // needs to take its next step.
  const settle = () => vi.advanceTimersByTimeAsync(0);
  // Covers every room, and includes entries that were set aside as failed, not only those that
  // still wait to go out.
  const queued = () => Object.values(TestBed.inject(MessageQueue).failedMessagesAll()).flat();
  const send = (id: string, room: number, isFirst = false) =>
    sender.send(
      { id, uniqueId: id, data: id, chatroomId: String(room), userId: 34 } as ChatMessagePayload,
      { isFirst },
    );

  /** What went out since the last look. */
  function wire(): string[] {
    // Events other than these four, such as the connection check, map to an empty array and vanish
    // from the result.
    const lines = socket.emitted.slice(seen).flatMap(({ name, args: [first] }) => {
      if (name === 'joinToChatroom') return `join ${(first as JoinRecord).room}`;
      if (name === 'leaveChatRoom') return `leave ${first}`;
      if (name === 'typing') return `typing ${first}`;
      return name === 'userMessagetoServer' ? (first as ChatMessagePayload).data : [];
    });
    seen = socket.emitted.length;
    return lines;
  }

  function connect() {
    // The order matters: the answer makes the socket count as connected, and only then can
    // `socketConnected` get a connection to resend on.
    socket.answer('isConnected');
    sender.socketConnected();
    return settle();
  }

  function answerJoin(room: number, answer = 'true') {
    // A room can be joined again on a later connection, so the latest join is the one to answer.
    // Without any join to that room this throws.
    const { args } = socket.emitted.findLast(
      ({ name, args }) => name === 'joinToChatroom' && (args[0] as JoinRecord).room === `${room}`,
    )!;
    (args[1] as (answer: string) => void)(answer);
    return settle();
  }

  function acknowledge(chatroomId: number, ...ids: string[]) {
    // The receipts arrive back to back, before the sender's loop can run on. Having no `status`,
    // they are matched by `unique`.
    ids.forEach((unique) => socket.receive('updateUserMessage', { chatroomId, unique, id: 9 }));
    return settle();
  }

  beforeEach(async () => {
    socket = await openLiveSession();
    vi.useFakeTimers();
    sender = TestBed.inject(MessageSender);
    seen = 0;
    completed = [];
    // A plain subject does not replay, so the subscription must exist before the first connection.
    sender.FailedMessageResendCompleted.subscribe((done) => completed.push(done));
  });
  afterEach(() => vi.useRealTimers());

  // Message `a` is queued offline and `b` while the join is unanswered. Both wait for the same
  // join, then leave in the order they were written.
  it('emits nothing before the connection is confirmed and the room joined', async () => {
    sender.enterRoom(1);
    send('a', 1, true);
    expect(wire()).toEqual([]);
    await connect();
    send('b', 1);
    expect(wire()).toEqual(['join 1']);
    await answerJoin(1);
    expect(wire()).toEqual(['a', 'b']);
    const [first] = socket.emitted.filter(({ name }) => name === 'userMessagetoServer');
    expect(first.args[0]).toMatchObject({ firstUserMessageFromChatroom: true });
    // The flag is added to a copy at the moment of emission. The stored entry lacks it, so a
    // repeat is not announced as the first message again.
    expect(queued()[0]).not.toHaveProperty('firstUserMessageFromChatroom');
  });

  it('joins no room before the areas listen, which would miss a running call', async () => {
    socket.answer('isConnected');
    sender.enterRoom(1);
    expect(wire()).toEqual([]);
    // The join is emitted synchronously here, so no settling is needed before looking.
    sender.socketConnected();
    expect(wire()).toEqual(['join 1']);
  });

  it('resends room after room, past a refused one, and joins the open room last', async () => {
    send('a', 1);
    send('b', 2);
    send('c', 3);
    send('d', 3);
    sender.enterRoom(9);
    await connect();
    await answerJoin(1);
    // Room 9 is in view, but room 1 was joined last, so the typing text is dropped instead of
    // showing up in room 1.
    sender.sendTyping('Typing');
    expect(wire()).toEqual(['join 9', 'join 1', 'a']);
    await acknowledge(1, 'a');
    await answerJoin(2, 'false');
    await answerJoin(3);
    expect(completed).toEqual([]);
    await acknowledge(3, 'c', 'd');
    // Leaving 1 waits for the receipt of `a`. The refused room 2 is neither sent to nor left, and
    // 9 is joined again because 3 was joined after it.
    expect(wire()).toEqual(['leave 1', 'join 2', 'join 3', 'c', 'd', 'leave 3', 'join 9']);
    expect(completed).toEqual([true]);
    // A refused join only passes the room over: `b` stays queued for a later connection or
    // message.
    expect(queued().map(({ id }) => id)).toEqual(['b']);
  });

  it('ends a run with its connection, and sends the rest on the next one', async () => {
    sender.enterRoom(1);
    await connect();
    await answerJoin(1);
    send('a', 1);
    send('b', 1);
    await acknowledge(1, 'a');
    socket.receive('disconnect');
    send('c', 1);
    await connect();
    socket.receive('disconnect');
    await settle();
    // The first connection found nothing to send, hence false. True means that the second had
    // entries waiting, not that they arrived: it was cut before its join was answered.
    expect(completed).toEqual([false, true]);
    wire();

    await connect();
    await answerJoin(1);
    // `b` had gone out on an earlier connection, so the end of typing is sent first. `c` was never
    // emitted and alone would not cause that.
    expect(wire()).toEqual(['join 1', 'typing false', 'b', 'c']);
  });

  it.each([
    [{}, 0],
    [{ status: 403 }, 1],
  ])('after the answer %j to a resend, %s entries are left', async (answer, left) => {
    vi.spyOn(console, 'error').mockImplementation(() => undefined);
    const entry = { id: 'a', data: 'a', chatroomId: '1', userId: 34 };
    // An entry from storage was not written by this page, so it counts as a repeat. For a repeat,
    // an answer without a status is enough to remove it; an answer with one sets it aside.
    localStorage.setItem('failedMessages', JSON.stringify({ 1: [entry] }));
    await connect();
    await answerJoin(1);
    socket.answer('userMessagetoServer', answer);
    await settle();
    expect([queued().length, completed]).toEqual([left, [true]]);
  });

  it('sends a refused message again only when its writer says so', async () => {
    const log = vi.spyOn(console, 'error').mockImplementation(() => undefined);
    const changes: string[] = [];
    sender.queueChanged$.subscribe(({ uniqueId, state }) => changes.push(`${uniqueId} ${state}`));
    sender.enterRoom(1);
    await connect();
    await answerJoin(1);
    send('a', 1);
    socket.answer('userMessagetoServer', { status: 403, message: 'Only the sender writes here.' });
    expect(String(log.mock.calls)).toContain('Only the sender writes here.');
    send('b', 1);
    await acknowledge(1, 'b');
    socket.receive('disconnect');
    await connect();
    await answerJoin(1);
    // The second connection finds nothing to resend and reports false, because an entry that was
    // set aside no longer counts as waiting.
    expect([wire(), completed]).toEqual([
      ['join 1', 'a', 'b', 'join 1'],
      [false, false],
    ]);

    sender.tryAgain(1, 'a');
    expect(wire()).toEqual(['typing false', 'a']);
    sender.discard(1, 'a');
    expect([queued(), changes]).toEqual([[], ['a notSent', 'a sending', 'a deleted']]);
  });

  it('sets aside the long message that cut the connection twice, and no short one', async () => {
    vi.spyOn(console, 'error').mockImplementation(() => undefined);
    const long = 'x'.repeat(200_000);
    const entry = { id: 'long', data: long, chatroomId: '1', userId: 34 };
    localStorage.setItem('failedMessages', JSON.stringify({ 1: [entry] }));
    send('urgent', 1);
    // At 200,000 characters the stored text exceeds the limit of 100,000. The first cut counts 1,
    // the second counts 2 and sets it aside, so the third round carries only `urgent`.
    for (let cut = 0; cut < 3; cut++) {
      await connect();
      await answerJoin(1);
      socket.receive('disconnect');
    }
    expect(queued()).toMatchObject([{ id: 'long', failed: true }, { id: 'urgent' }]);
    expect(wire().map((line) => line.slice(0, 8))).toEqual([
      ...['join 1', 'typing f', 'xxxxxxxx', 'urgent'],
      ...['join 1', 'typing f', 'xxxxxxxx', 'urgent'],
      ...['join 1', 'typing f', 'urgent'],
    ]);
  });

  // The local id comes from `clientId` for a duplicate; otherwise `unsendId` wins over `unique`,
  // as the second row shows.
  it.each([
    [{ unique: 'a' }, false],
    [{ unique: 'other', unsendId: 'a' }, false],
    [{ status: 'duplicate', clientId: 'a' }, true],
  ])('takes the receipt %j also after the room was left', async (receipt, isDuplicate) => {
    const told = vi.fn();
    sender.acknowledged$.subscribe(told);
    sender.enterRoom(1);
    await connect();
    send('a', 1);
    // The run is still busy with room 1, so leaving is put off until its message has been sent and
    // acknowledged.
    sender.leaveRoom(1);
    await answerJoin(1);
    socket.receive('updateUserMessage', { chatroomId: '1', id: 70, sent: 5, ...receipt });
    await settle();
    expect(told.mock.calls).toEqual([
      [{ chatroomId: 1, uniqueId: 'a', id: 70, sent: 5, isDuplicate }],
    ]);
    expect(queued()).toEqual([]);
    expect(wire()).toEqual(['join 1', 'a', 'leave 1']);
  });

  it('tells the inbox once of what a room has sent after it was left', async () => {
    const told = vi.fn();
    TestBed.inject(SharedService).messageListUpdated.subscribe(told);
    sender.enterRoom(1);
    await connect();
    await answerJoin(1);
    send('a', 1);
    await acknowledge(1, 'a');
    send('b', 1);
    send('c', 1);
    sender.leaveRoom(1);
    await acknowledge(1, 'b', 'c');
    // The receipt of `a` is silent because the room is open, and that of `b` because `c` still
    // waits. Only the receipt of `c` empties the room and tells the inbox.
    expect(told.mock.calls).toEqual([[AppConstants.update]]);
  });

  it('covers the app only briefly while the server is silent', async () => {
    const overlay = TestBed.inject(BusyOverlay);
    send('a', 1);
    await connect();
    expect(overlay.isShown()).toBe(true);
    // Long enough for the overlay's limit to pass, yet short enough that the join is still pending
    // and can be answered below.
    await vi.advanceTimersByTimeAsync(answerTimeoutMs / 5);
    expect(overlay.isShown()).toBe(false);
    await answerJoin(1);
    expect(wire()).toContain('a');
  });

  it('gives up on a silent room, and sends its message again ahead of the next', async () => {
    send('a', 1);
    send('b', 2);
    await connect();
    await answerJoin(1);
    await vi.advanceTimersByTimeAsync(answerTimeoutMs);
    await answerJoin(2);
    await acknowledge(2, 'b');
    expect(wire()).toEqual(['join 1', 'a', 'leave 1', 'join 2', 'b', 'leave 2']);
    send('c', 1);
    await answerJoin(1);
    // The timeout made the connection forget that it had emitted `a`, so `a` goes out again on the
    // same connection. Writing `c` lifts the pass on room 1, and queue order puts `a` first.
    expect(wire()).toEqual(['join 1', 'typing false', 'a', 'c']);
  });

  it('drops an entry that is filed under another room than its own', async () => {
    const misfiled = { id: 'a', data: 'a', chatroomId: '2', userId: 34 };
    localStorage.setItem('failedMessages', JSON.stringify({ 1: [misfiled] }));
    await connect();
    await answerJoin(1);
    // The entry is removed before anything is emitted for it, so it reaches neither room. The
    // typing line precedes that check.
    expect([wire(), queued(), completed]).toEqual([
      ['join 1', 'typing false', 'leave 1'],
      [],
      [true],
    ]);
  });

  describe('before its session ends', () => {
    const sendLast = () => {
      const { outbox } = TestBed.inject(SessionLosses);
      let isOver = false;
      // Not awaited, so that a test can look at the state while the last attempt is still running.
      void outbox.sendLast().then(() => (isOver = true));
      return async () => {
        await settle();
        return { isOver, left: outbox.count() };
      };
    };

    it('sends once more, and waits for the answer', async () => {
      send('a', 1);
      const state = sendLast();
      await settle();
      await connect();
      await answerJoin(1);
      expect(await state()).toEqual({ isOver: false, left: 1 });
      await acknowledge(1, 'a');
      // The entry leaves the queue before the acknowledgement is announced, so this receipt is
      // what ends the wait.
      expect(await state()).toEqual({ isOver: true, left: 0 });
    });

    it.each([
      ['the server refuses the token', () => TestBed.inject(SocketService).tokenRefused.next()],
      ['there is no answer for five seconds', () => vi.advanceTimersByTime(5000)],
    ])('gives up when %s', async (_, happen) => {
      send('a', 1);
      const state = sendLast();
      expect(await state()).toEqual({ isOver: false, left: 1 });
      happen();
      // Giving up does not discard anything: the message is still counted as left.
      expect(await state()).toEqual({ isOver: true, left: 1 });
    });
  });

  describe('behind MessageCenterService', () => {
    it('files a message without a room id under the open room, and sends no blank one', () => {
      const service = TestBed.inject(MessageCenterService);
      TestBed.inject(SharedService).roomID.set(12);
      const rows = [{ id: 1, userid: 0 }];
      // Blank text returns the very same array, not a copy with equal content.
      expect(service.sendMessage(' \n', 12, 2, {}, rows)).toBe(rows);
      const [, row] = service.sendMessage('Hello', undefined, 1, {}, rows, {}, ['34']);
      expect(row).toMatchObject({ id: expect.stringMatching(/^002-12-34-/), showMention: true });
      expect(service.getFailedMessages(12)).toMatchObject([
        { id: row.id, chatroomId: '12', message: 'Hello', userid: 34, messageStatus: 1 },
      ]);
    });

    it.each([
      ['2', true],
      ['3', false],
    ])('after hours, a message of group %s asks for a push: %s', (group, hasPush) => {
      const config = { [ConfigKeys.branchWorkingDays]: '9' };
      TestBed.inject(SharedService).userData.update((user) => ({ ...user!, group, config }));
      TestBed.inject(MessageCenterService).sendMessage('Hello', 12, 2, {}, []);
      expect('pushData' in queued()[0]).toBe(hasPush);
    });

    it('says that typing has ended two seconds after the last key', async () => {
      const service = TestBed.inject(MessageCenterService);
      sender.enterRoom(1);
      await connect();
      service.userTyping();
      vi.advanceTimersByTime(500);
      service.userTyping();
      // This is 2,499 ms after the first key but 1,999 after the second, so it fails if a key does
      // not restart the delay.
      vi.advanceTimersByTime(1999);
      expect(wire()).not.toContain('typing false');
      vi.advanceTimersByTime(1);
      expect(wire()).toEqual(['typing false']);
    });
  });
});

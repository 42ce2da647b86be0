/*
 * Runs the upload service against a fake socket, a fake IndexedDB and Angular's HTTP test backend,
 * with the clock under the test's control. A typical test connects, sends a photo with a comment,
 * answers or fails the upload request by hand, and then looks at the queue changes, the stored
 * files and what the socket emitted. The helpers share `socket`, `changes` and `stored`, which are
 * set anew before each test. Nothing moves on by itself: after each step `settle` has to run the
 * pending promises and timers.
 */
import { provideHttpClient, withInterceptors } from '@angular/common/http';
import { HttpTestingController, provideHttpClientTesting } from '@angular/common/http/testing';
import { TestBed } from '@angular/core/testing';
import { fakeIndexedDb } from '../../../testing/fake-indexed-db';
import { FakeSocket } from '../../../testing/fake-socket';
import { openLiveSession } from '../../../testing/live-session';
import { appHttpInterceptor } from '../../core/interceptors/app-http-interceptor';
import { LostMembership } from '../../core/inbox/lost-membership';
import { ChatPush } from '../../core/push/chat-push';
import { SharedService } from '../../core/state/shared-service';
import { UserData } from '../../core/state/user-data';
import { SessionLosses } from '../../core/unsent/session-losses';
import { UnsavedInput } from '../../core/unsent/unsaved-input';
import { removeUnsent } from '../../core/unsent/unsent-messages';
import { MessageCenterService } from './message-center-service';
import { MessageSender } from './message-sender';
import { MessageUploads } from './message-uploads';
import { QueueChange } from './message.records';

describe('MessageUploads', () => {
  let socket: FakeSocket;
  // The states that `queueChanged$` has reported since the test began, in order. An empty list
  // means that the writer was told nothing.
  let changes: QueueChange['state'][];
  let stored: ReadonlyMap<unknown, unknown>;

  // With 0 it only lets pending promises and timers that are due run; with a number it also plays
  // that much time, such as the 10 seconds between two tries.
  const settle = (ms = 0) => vi.advanceTimersByTimeAsync(ms);
  // `match` takes the requests it finds out of the backend's list, so a second call returns only
  // those made since. That is why an empty result after `fail` proves that there was no new try.
  const requests = () =>
    TestBed.inject(HttpTestingController).match(({ url }) => url.endsWith('chatfile-upload.php'));
  const photo = { id: 'file-1', file: new File(['A photo'], 'leg.png', { type: 'image/png' }) };
  const waiting = () => TestBed.inject(SessionLosses).outbox.count();

  // The socket must have its answer before the services are told, because an upload stops at once
  // while `socket.status` is false. The sender comes first, then the uploads.
  function connect() {
    socket.answer('isConnected');
    TestBed.inject(MessageSender).socketConnected();
    TestBed.inject(MessageUploads).socketConnected();
    return settle();
  }

  function send(comment: string) {
    const notification = { chatRoomOrToId: 1, userId: '0', pushMessage: 'New' };
    TestBed.inject(MessageCenterService).sendFiles(
      { chatroomId: 1, files: [photo], comment, push: [{ roomId: 1 }, {}, notification] },
      {},
      [],
    );
    return settle();
  }

  // Takes the one open upload and breaks it off with a network error, which counts as a try that
  // may be repeated, not as a refusal. A second open request fails the test here.
  async function fail() {
    const [request, ...others] = requests();
    expect(others).toEqual([]);
    request.error(new ProgressEvent('error'));
    await settle();
  }

  function deleteFirst() {
    const [{ id }] = TestBed.inject(MessageCenterService).getFailedMessages(1);
    TestBed.inject(MessageSender).discard(1, String(id));
  }

  // Files are removed without anybody awaiting it, so the count is polled until it fits instead of
  // being read once.
  const untilStored = (count: number) => vi.waitFor(() => expect(stored.size).toBe(count));

  /** What is offered to somebody who has been taken out of the chat. */
  async function unsent() {
    const [holder] = TestBed.inject(LostMembership).holders;
    // `files` is a promise beside the text, so it is awaited separately before the names can be
    // read.
    const [{ text, files }] = holder.unsentIn(1);
    return [text, ...(await files).map(({ name }) => name)];
  }

  // The fake database has to be in place before the session opens. The clock is only replaced once
  // the session is open, so that opening it runs on real time.
  beforeEach(async () => {
    stored = fakeIndexedDb();
    socket = await openLiveSession([
      provideHttpClient(withInterceptors([appHttpInterceptor])),
      provideHttpClientTesting(),
    ]);
    vi.useFakeTimers();
    changes = [];
    TestBed.inject(MessageSender).queueChanged$.subscribe(({ state }) => changes.push(state));
  });
  afterEach(() => vi.useRealTimers());

  it('waits for a connection, and for the next one when it is lost', async () => {
    await send('Leg');
    expect(requests()).toEqual([]);
    await connect();
    socket.receive('disconnect');
    // The failure comes while the socket is down, so it doesn't lead to giving up, however often
    // it happens. The minute that follows outlasts the 10 second pause: the timer fires, finds no
    // connection and sends no request.
    await fail();
    await settle(60_000);
    expect(requests()).toEqual([]);
    await connect();
    expect(requests()).toHaveLength(1);
    expect([waiting(), changes]).toEqual([1, []]);
  });

  it('gives up what never gets through, until its writer tries again', async () => {
    await connect();
    await send('Leg');
    // The first two failures are silent, and each is followed by the full pause so that the next
    // request exists when `fail` looks for it. The third reaches the limit and reports `notSent`.
    for (const tries of [1, 2]) {
      await fail();
      expect(changes, `after ${tries}`).toEqual([]);
      await settle(10_000);
    }
    await fail();
    expect(changes).toEqual(['notSent']);
    await settle(60_000);
    // A new connection clears the count of tries and goes through the waiting uploads again, yet a
    // message that was set aside must stay out of that round until its writer acts.
    await connect();
    expect(requests()).toEqual([]);

    const [{ id }] = TestBed.inject(MessageCenterService).getFailedMessages(1);
    // Trying again reports the state `sending`, and it is this report that makes the upload
    // service start over.
    TestBed.inject(MessageSender).tryAgain(1, String(id));
    await settle();
    expect(requests()).toHaveLength(1);
  });

  it('has the last try of a session wait for the files and their message', async () => {
    await connect();
    await send('Leg');
    const over = vi.fn();
    void TestBed.inject(SessionLosses).outbox.sendLast().then(over);
    await settle();
    requests()[0].flush([{ success: true, msg: 'leg.png', view: 'image' }]);
    await settle();
    const join = socket.emitted.findLast(({ name }) => name === 'joinToChatroom')!;
    // The second argument of the join event is the callback for the server's answer. The message
    // is held back until the room is joined, so without this call there would be no
    // `userMessagetoServer` to find.
    (join.args[1] as (answer: string) => void)('true');
    await settle();
    const sent = socket.emitted.find(({ name }) => name === 'userMessagetoServer')!;
    expect(sent.args[0]).toMatchObject({ data: expect.stringMatching(/leg\.png.*> Leg </s) });
    expect(sent.args[0]).not.toHaveProperty('upload');
    // Emitting is not enough: until the server confirms the message, the last try stays open and
    // both text and photo are still on offer to the writer.
    expect(over).not.toHaveBeenCalled();
    expect(await unsent()).toEqual(['Leg', 'leg.png']);
    const { id } = sent.args[0] as { id: string };
    // The confirmation names the message by its local id in `unique`. It settles the last try,
    // empties the outbox and lets the stored photo go.
    socket.receive('updateUserMessage', { chatroomId: 1, unique: id, id: 9 });
    await settle();
    expect([over.mock.calls.length, waiting()]).toEqual([1, 0]);
    await untilStored(0);
  });

  it('sends nothing under the name of the next user', async () => {
    await connect();
    await send('Leg');
    const [request] = requests();
    TestBed.inject(SharedService).forgetSession();
    // A cancelled request can't be flushed, so the answer is only given if ending the session left
    // the request open. Either way nothing may go out afterwards.
    if (!request.cancelled) request.flush([{ success: true, msg: 'leg.png', view: 'image' }]);
    await settle(60_000);
    expect(socket.names).not.toContain('userMessagetoServer');
    expect(requests()).toEqual([]);
  });

  it('announces no photo whose message was deleted during the upload', async () => {
    const announce = vi.spyOn(TestBed.inject(ChatPush), 'inviteAndForwardPushNotification');
    await connect();
    // The deleted message goes first, so the count must still be 0 after it. The second round then
    // brings it to 1, which shows that the spy does notice an ordinary upload.
    for (const isDeleted of [true, false]) {
      await send('Leg');
      if (isDeleted) deleteFirst();
      requests()[0].flush([{ success: true, msg: 'leg.png', view: 'image' }]);
      await settle();
      expect(announce).toHaveBeenCalledTimes(isDeleted ? 0 : 1);
    }
  });

  const endings = {
    'its message is deleted': deleteFirst,
    'its writer signs out': () => {
      removeUnsent(34);
      TestBed.inject(SharedService).forgetSession();
    },
  };
  it.each(Object.entries(endings))('keeps no photo once %s', async (_, end) => {
    await send('Leg');
    expect(stored.size).toBe(1);
    end();
    await untilStored(0);

    // The same while the photo is being stored.
    TestBed.inject(SharedService).userData.set({ userId: 34 } as UserData);
    // It is deliberately not awaited: the message is in the queue as soon as `send` returns, while
    // the photo is still on its way into the database when `end` runs.
    void send('Arm');
    end();
    await untilStored(0);
  });

  it('clears up after a page that was closed too early, and leaves what still waits', async () => {
    await send('Leg');
    await send('Arm');
    const rooms = JSON.parse(localStorage.getItem('failedMessages')!);
    // Leaves only the second message in the saved queue, as if the first had gone without its
    // photo being removed. The next session start must then drop one file of the two and keep the
    // one whose id is still listed.
    localStorage.setItem('failedMessages', JSON.stringify({ 1: [rooms[1][1]] }));
    expect(stored.size).toBe(2);
    TestBed.inject(MessageUploads).sessionStarted();
    await untilStored(1);
    expect([...stored.keys()]).toEqual([rooms[1][1].id]);
  });

  it('has a reload ask where a photo cannot be stored', async () => {
    vi.stubGlobal('indexedDB', undefined);
    TestBed.inject(UnsavedInput).follow();
    // `dispatchEvent` returns false when a listener has called `preventDefault`, which is how a
    // page asks before it is left. Negated, true means that the reload would ask.
    const asks = () => !dispatchEvent(new Event('beforeunload', { cancelable: true }));
    expect(asks()).toBe(false);
    await send('Leg');
    // The saved queue stays empty because the message can't be restored without its photo, so the
    // question is all that protects it.
    expect([asks(), localStorage.getItem('failedMessages')]).toEqual([true, '{}']);
  });
});

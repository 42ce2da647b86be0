/*
 * Runs `MessageQueue` against the browser's real storage, covering entries shared with other tabs
 * and users, virtual sessions, unreadable content and full stores.
 */
import { TestBed } from '@angular/core/testing';
import { SharedService } from '../../core/state/shared-service';
import { UserData } from '../../core/state/user-data';
import { MessageQueue } from './message-queue';
import { ChatMessagePayload } from './message.records';

/**
 * The number 34 matches the session's '34' because the queue compares user ids as strings.
 */
const entry = (id: string, userId = 34) => ({ id, userId }) as ChatMessagePayload;
const stored = (store: Storage) => JSON.parse(store.getItem('failedMessages') ?? 'null');

describe('MessageQueue', () => {
  let queue: MessageQueue;
  const ids = () => queue.entriesOf(7).map(({ id }) => id);

  beforeEach(() => {
    TestBed.inject(SharedService).userData.set({ userId: '34' } as UserData);
    queue = TestBed.inject(MessageQueue);
  });
  afterEach(() => {
    // Mocks go first, then the stores, whose content would otherwise reach the next test.
    vi.restoreAllMocks();
    localStorage.clear();
    sessionStorage.clear();
  });

  it('leaves the entries of other tabs and other users where they are', () => {
    queue.addToFailedMessages([entry('a')], 7);
    const ofAllTabs = { 7: [entry('a'), entry('other tab'), entry('other user', 35)] };
    // Overwrites the local store behind the queue's back, as another tab would.
    localStorage.setItem('failedMessages', JSON.stringify(ofAllTabs));
    queue.addToFailedMessages([entry('b')], 7);
    expect(ids()).toEqual(['a', 'other tab', 'b']);

    queue.removeFailedMessage(7, 'a');
    queue.removeFailedMessage(7, 'b');
    // Only the two removed entries are gone. The session store holds {} because a room is dropped
    // with its last entry.
    expect(stored(localStorage)).toEqual({ 7: ofAllTabs[7].slice(1) });
    expect(stored(sessionStorage)).toEqual({});
  });

  it('keeps a virtual session out of the local store', () => {
    localStorage.setItem('failedMessages', JSON.stringify({ 7: [entry('local')] }));
    sessionStorage.setItem('isVirtual', 'true');
    queue.addToFailedMessages([entry('a')], 7);
    expect(ids()).toEqual(['a']);
    expect(stored(localStorage)).toEqual({ 7: [entry('local')] });
  });

  // In turn: broken JSON, an array, a room that is no list, and a list holding null.
  it.each(['{', '[1]', '{"7":5}', '{"7":[null]}'])('takes %s for an empty queue', (text) => {
    localStorage.setItem('failedMessages', text);
    queue.addToFailedMessages([entry('a')], 7);
    expect(ids()).toEqual(['a']);
  });

  it('loses neither a message nor the order while the stores are full', () => {
    const setItem = vi.spyOn(Storage.prototype, 'setItem').mockImplementation(() => {
      throw new DOMException('full', 'QuotaExceededError');
    });
    queue.addToFailedMessages([entry('a')], 7);
    setItem.mockRestore();
    // The stores work again, but 'b' must join 'a' in the page: stored entries are read first,
    // which would give b, a.
    queue.addToFailedMessages([entry('b')], 7);
    expect(ids()).toEqual(['a', 'b']);
    queue.removeFailedMessage(7, 'a');
    expect(ids()).toEqual(['b']);
  });
});

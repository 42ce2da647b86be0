/*
 * Checks which of the two browser stores the helpers read and write, and when an expiring item
 * ends. The tests share the global stores, so both are emptied before each one: a leftover virtual
 * flag would cut the next test off from the local store. Real timers come back after each test,
 * because the expiry test fakes the clock.
 */
import { storageKeys } from '../constants/storage-keys';
import { getExpiringItem, getStorageItem, setExpiringItem, setStorageItem } from './web-storage';

const token = storageKeys.authToken;
const day = 86_400_000;

describe('web storage', () => {
  beforeEach(() => {
    localStorage.clear();
    sessionStorage.clear();
  });
  afterEach(() => vi.useRealTimers());

  it.each([null, 'null', 'undefined', '  '])(
    'brings a signed-in user back when the tab holds %j',
    (held) => {
      if (held !== null) {
        sessionStorage.setItem(token, held);
      }
      localStorage.setItem(token, 'T1');

      expect(getStorageItem(token)).toBe('T1');
      expect(sessionStorage.getItem(token)).toBe('T1');
      // A key that neither store has reads as an empty string, and no copy of it is written to the
      // session store.
      expect(getStorageItem('absent')).toBe('');
      expect(sessionStorage.getItem('absent')).toBeNull();
    },
  );

  it("keeps a virtual session and the device owner's apart", () => {
    localStorage.setItem(token, 'owner');
    sessionStorage.setItem(storageKeys.isVirtual, 'true');

    expect(getStorageItem(token)).toBe('');
    setStorageItem({ key: token, value: 'guest' });

    expect(getStorageItem(token)).toBe('guest');
    expect(localStorage.getItem(token)).toBe('owner');
  });

  it('writes a regular session to both stores', () => {
    setStorageItem({ key: token, value: 'T2' });
    expect([sessionStorage.getItem(token), localStorage.getItem(token)]).toEqual(['T2', 'T2']);
  });

  it('holds an item for its days, then drops it', () => {
    vi.useFakeTimers({ now: Date.UTC(2026, 2, 1) });
    setExpiringItem('seen', { id: 7 }, 3);

    // The last moment still counts: 3 × 86,400,000 = 259,200,000 ms after saving, the item is
    // readable.
    vi.advanceTimersByTime(3 * day);
    expect(getExpiringItem('seen')).toEqual({ id: 7 });

    vi.advanceTimersByTime(1);
    // The unchecked read has to come first, since the checked one removes the expired item.
    expect(getExpiringItem('seen', false)).toEqual({ id: 7 });
    expect(getExpiringItem('seen')).toBe('');
    expect(localStorage.getItem('seen')).toBeNull();
  });

  it('counts an item without expiry, and an unreadable one, as expired', () => {
    // The expiry is stored as '', which Number turns into 0, so the current time is past it.
    setExpiringItem('open', 'x', 0, false);
    expect(getExpiringItem('open', false)).toBe('x');
    expect(getExpiringItem('open')).toBe('');

    for (const text of ['{half', 'null', '5']) {
      localStorage.setItem('broken', text);
      expect(getExpiringItem('broken', false)).toBe('');
      expect(getExpiringItem('broken')).toBe('');
      expect(localStorage.getItem('broken')).toBeNull();
    }
  });
});

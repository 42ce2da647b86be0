/*
 * Checks the map of remembered entries that `PersistentService` keeps in web storage; the phone's
 * database stays out of it. The tests write to `localStorage` and `sessionStorage` directly to
 * play another tab, a virtual session or a damaged entry, and then look at the result through the
 * service. Both storages outlive a test, so each test starts by clearing them.
 */
import { TestBed } from '@angular/core/testing';
import { storageKeys } from '../constants/storage-keys';
import { PersistentService } from './persistent-service';

const { persistentData: mapKey, searchMyDocPending, searchMyDocArchived } = storageKeys;

describe('PersistentService', () => {
  let service: PersistentService;

  beforeEach(() => {
    localStorage.clear();
    sessionStorage.clear();
    service = TestBed.inject(PersistentService);
  });

  it('remembers each list apart and forgets one at a time', () => {
    service.setPersistentData(searchMyDocPending, { searchText: 'ann' });
    service.setPersistentData(searchMyDocArchived, { searchText: 'lee' });
    service.removePersistentData(searchMyDocPending);

    expect(service.getPersistentData(searchMyDocPending)).toBeNull();
    expect(service.getPersistentData(searchMyDocArchived)).toEqual({ searchText: 'lee' });
  });

  it('keeps what another tab remembered meanwhile', () => {
    service.setPersistentData(searchMyDocPending, 'ann');
    // Plays the other tab: the device's map gains `other` without this service knowing. The next
    // change has to start from that map, or it would write `other` away.
    localStorage.setItem(mapKey, JSON.stringify({ [searchMyDocPending]: 'ann', other: 'lee' }));
    service.setPersistentData(searchMyDocArchived, 'bo');

    expect(service.getPersistentData('other')).toBe('lee');
    expect(service.getPersistentData(searchMyDocPending)).toBe('ann');

    // The same for a removal, which also writes the whole map back.
    localStorage.setItem(mapKey, JSON.stringify({ [searchMyDocPending]: 'ann', newest: 'kim' }));
    service.removePersistentData(searchMyDocPending);
    expect(service.getPersistentData('newest')).toBe('kim');
  });

  it('keeps every entry of a virtual session without touching the device', () => {
    localStorage.setItem(mapKey, '{"owner":"x"}');
    // From here on changes start from the session's own map, so `owner` is neither seen nor
    // overwritten.
    sessionStorage.setItem(storageKeys.isVirtual, 'true');

    service.setPersistentData('first', 1);
    service.setPersistentData('second', 2);

    expect(service.getPersistentData('first')).toBe(1);
    expect(service.getPersistentData('owner')).toBeNull();
    expect(localStorage.getItem(mapKey)).toBe('{"owner":"x"}');
  });

  it('starts anew from a damaged entry and reads one that was wrapped twice', () => {
    // Not valid JSON, so it reads as an empty map and the next write replaces it.
    localStorage.setItem(mapKey, '{half');
    expect(service.getPersistentData('a')).toBeNull();
    service.setPersistentData('a', 'b');
    expect(service.getPersistentData('a')).toBe('b');

    // The device still holds `b` for this key, so reading `c` also shows that the session's copy
    // comes first.
    sessionStorage.setItem(mapKey, JSON.stringify(JSON.stringify({ a: 'c' })));
    expect(service.getPersistentData('a')).toBe('c');
  });
});

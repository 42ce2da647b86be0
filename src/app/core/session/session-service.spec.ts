/*
 * Checks `SessionService` against the browser's real stores and a fake HTTP backend: what survives
 * the end of a session, what the request for the session carries, and how the chosen sites are
 * remembered. Both stores are emptied after each test, as they would otherwise carry over into the
 * next.
 */
import { provideHttpClient } from '@angular/common/http';
import { HttpTestingController, provideHttpClientTesting } from '@angular/common/http/testing';
import { TestBed } from '@angular/core/testing';
import { RELOADED_FOR } from '../helpers/build-info';
import { SessionService } from './session-service';

describe('SessionService', () => {
  let service: SessionService;

  beforeEach(() => {
    TestBed.configureTestingModule({
      providers: [provideHttpClient(), provideHttpClientTesting()],
    });
    service = TestBed.inject(SessionService);
  });
  afterEach(() => {
    localStorage.clear();
    sessionStorage.clear();
  });

  it.each([
    { session: 'an own', isVirtual: 'false', token: null },
    { session: 'a virtual', isVirtual: 'true', token: 'of the owner' },
  ])('clears the stores after $session session', ({ isVirtual, token }) => {
    // The same key lies in both stores with different values, so the test can tell the owner's
    // token from that of the session in this tab.
    localStorage.setItem('authToken', 'of the owner');
    localStorage.setItem('rememberUsername', 'ann@clinic.test');
    localStorage.setItem('disabledDeviceLocationMesssage', '');
    // This flag sits in the store that is cleared too, so it must be read before the clearing
    // starts.
    sessionStorage.setItem('isVirtual', isVirtual);
    sessionStorage.setItem('authToken', 'T1');
    sessionStorage.setItem(RELOADED_FOR, 'a1b2');

    service.resetLocalStorage();
    expect(localStorage.getItem('authToken')).toBe(token);
    expect(localStorage.getItem('rememberUsername')).toBe('ann@clinic.test');
    expect({ ...sessionStorage }).toEqual({ [RELOADED_FOR]: 'a1b2' });
  });

  it('asks the server for the session, telling the time on the clock', async () => {
    const reply = service.getSessionData(true);
    // The request is already out here, without waiting for `reply`, because `firstValueFrom`
    // subscribes at once.
    const request = TestBed.inject(HttpTestingController).expectOne(({ url }) =>
      url.endsWith('/v4/get-user-session-data-by-token.php'),
    );
    const { params } = request.request;
    expect(params.get('applessAuthentication')).toBe('true');
    expect(params.get('dayNumber')).toMatch(/^[0-6]$/);
    expect(params.get('currentTime')).toMatch(/^\d\d:\d\d$/);
    // The 505 is in the body of a successful HTTP response, so it takes the ordinary path and not
    // the one for errors.
    request.flush({ status: 505 });
    expect(await reply).toEqual({ status: 505 });
  });

  it('keeps the chosen sites when there are none to choose', () => {
    service.setDefaultSelectedIds([{ id: 7 }, { id: 9 }]);
    // An empty list returns before anything is written, which leaves `[7,9]` in place.
    service.setDefaultSelectedIds([]);
    expect(localStorage.getItem('selectedSites')).toBe('[7,9]');
  });
});

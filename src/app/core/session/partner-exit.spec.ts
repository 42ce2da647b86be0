/*
 * Checks how a session opened from a partner system is left. With a usable callback address the
 * browser has to go there and the session has to be gone; with any of the other values listed, the
 * window has to close after the given delay. SharedService is the real one, so its signals show
 * what remains.
 */
import { provideHttpClient } from '@angular/common/http';
import { TestBed } from '@angular/core/testing';
import { SocketService } from '../socket/socket-service';
import { SharedService } from '../state/shared-service';
import { UserData } from '../state/user-data';
import { NavController } from '../ui/nav-controller';
import { PartnerExit } from './partner-exit';

describe('PartnerExit', () => {
  const close = vi.spyOn(window, 'close');
  const socket = { closeSocket: vi.fn() };
  let exit: PartnerExit;
  let shared: SharedService;

  beforeEach(() => {
    vi.useFakeTimers();
    // All test files share the window.
    close.mockReset().mockReturnValue();
    TestBed.configureTestingModule({
      providers: [
        provideHttpClient(),
        { provide: NavController, useValue: {} },
        { provide: SocketService, useValue: socket },
      ],
    });
    exit = TestBed.inject(PartnerExit);
    shared = TestBed.inject(SharedService);
    sessionStorage.setItem('authToken', 'T1');
    shared.userData.set({ userId: 34, authenticationToken: 'T1' } as UserData);
    shared.harbrookUserData.set(shared.userData());
    shared.userPermissions.set(['SignMessage']);
  });
  afterEach(() => {
    vi.useRealTimers();
    location.hash = '';
  });

  it('returns to the partner with nothing left of the session', () => {
    // The callback differs from the present address only in its fragment, so going there changes
    // the hash without loading a page, which would break off the test.
    const [page] = location.href.split('#');
    shared.automaticLinkedItems.set({ type: 2, callbackUrl: `${page}#partner` });
    exit.harbrookAppExit();
    expect(location.hash).toBe('#partner');
    expect(sessionStorage.getItem('authToken')).toBeNull();
    expect(shared.userPermissions()).toEqual([]);
    expect([shared.userData(), shared.harbrookUserData(), shared.automaticLinkedItems()]).toEqual(
      Array(3).fill(undefined),
    );
    expect(socket.closeSocket).toHaveBeenCalled();
    // Running out the timers proves that no delayed close is pending after the navigation.
    vi.runAllTimers();
    expect(close).not.toHaveBeenCalled();
  });

  // URL parsing drops the leading space and the line break, so the third address counts as a
  // script although its text doesn't start with that scheme.
  it.each([
    ['no address', undefined],
    ['an empty one', ''],
    ['a script', ' java\nscript:globalThis.isHarmed=true'],
    ['a file of the device', 'file:///etc/passwd'],
  ])('closes the window when the partner gave %s', (_, callbackUrl) => {
    const before = location.href;
    shared.automaticLinkedItems.set({ callbackUrl });
    exit.harbrookAppExit(1000, 'MESSAGES.HARBROOK_ATTEMPTING_CLOSE');
    expect(shared.loaderMessage()).toBe('MESSAGES.HARBROOK_ATTEMPTING_CLOSE');
    vi.advanceTimersByTime(999);
    expect(close).not.toHaveBeenCalled();
    vi.advanceTimersByTime(1);
    expect(close).toHaveBeenCalledTimes(1);
    expect(shared.loaderMessage()).toBe('');
    expect(location.href).toBe(before);
    // The script in the table would have set this property if it had run.
    expect(globalThis).not.toHaveProperty('isHarmed');
  });
});

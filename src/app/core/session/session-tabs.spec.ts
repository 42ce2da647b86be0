/*
 * Lets one `SessionTabs` play both the tab that signs out and the one that hears of it. Browsers
 * send no storage event to the tab that made the change, so the test catches the note that
 * `signOut` writes and hands it to the registered listener itself. The reload is a mock, which
 * keeps the page alive to be examined.
 */
import { DOCUMENT } from '@angular/core';
import { TestBed } from '@angular/core/testing';
import { SharedService } from '../state/shared-service';
import { UserData } from '../state/user-data';
import { UnsavedInput } from '../unsent/unsaved-input';
import { takeLogoutMessage } from './logout-message';
import { SessionService } from './session-service';
import { SessionTabs } from './session-tabs';

const expired = { message: 'MESSAGES.SESSION_EXPIRED', unsent: 1 };
const signedOut = 'MESSAGES.SIGNED_OUT_IN_TAB';

// A notice without a text gets the general message but keeps its count, as the second row shows
// with `unsent: 2`. One with a text passes unchanged.
it.each([
  ['the menu', undefined, { message: signedOut }],
  ['the countdown', { message: '', unsent: 2 }, { message: signedOut, unsent: 2 }],
  ['a time-out', expired, expired],
])('tells the other tabs of a sign-out by %s', (_way, notice, told) => {
  const window = { addEventListener: vi.fn(), location: { reload: vi.fn() } };
  TestBed.configureTestingModule({
    providers: [
      { provide: DOCUMENT, useValue: { defaultView: window } },
      { provide: SessionService, useValue: { resetSessionStorage: vi.fn() } },
      { provide: UnsavedInput, useValue: { holdsInput: () => true, release: vi.fn() } },
    ],
  });
  // The note carries this id. The listener ignores notes of any other user, so it has to be set
  // before the sign-out.
  TestBed.inject(SharedService).userData.set({ userId: 34 } as UserData);
  const tabs = TestBed.inject(SessionTabs);
  tabs.follow();
  const write = vi.spyOn(Storage.prototype, 'setItem');
  tabs.signOut(notice);
  const [[key, oldValue]] = write.mock.calls;
  write.mockRestore();

  const [[, hear]] = window.addEventListener.mock.calls;
  // The removal is what the listener acts on: `newValue` is null, and the notice is read from the
  // old value.
  hear({ key, oldValue, newValue: null });
  expect(window.location.reload).toHaveBeenCalledOnce();
  expect(takeLogoutMessage()).toEqual({ ...told, hasLostInput: true });
  // The user is gone even though the mocked reload did nothing, so late refusals find no session
  // to end.
  expect(TestBed.inject(SharedService).userData()).toBeUndefined();
});

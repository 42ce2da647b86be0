/*
 * Checks what a passed identity check leaves in the browser's two stores. The remembered identity
 * is kept in either kind of session, the mark in the session store only in a virtual one.
 * IdentityCheck itself is real; two of its dependencies are stubs.
 */
import { TestBed } from '@angular/core/testing';
import { storageKeys } from '../../core/constants/storage-keys';
import { LinkActivities } from '../link/link-activities';
import { OpenedLink } from '../link/opened-link';
import { IdentityCheck } from './identity-check';
import { readRemembered } from './remembered-verification';

describe('a passed identity check', () => {
  // The stores outlive a test: the mark of the first case would still be there for the second,
  // which expects null.
  afterEach(() => {
    localStorage.clear();
    sessionStorage.clear();
  });

  it.each([
    { session: "a link's own session", isVirtual: 'true', mark: 'ann@clinic.test' },
    { session: 'the usual session of an account', isVirtual: 'false', mark: null },
  ])('leaves $session with the mark $mark for the document page', ({ isVirtual, mark }) => {
    TestBed.configureTestingModule({
      providers: [
        IdentityCheck,
        { provide: LinkActivities, useValue: { trackStep: vi.fn() } },
        { provide: OpenedLink, useValue: { withdrawMessage: () => undefined } },
      ],
    });
    sessionStorage.setItem(storageKeys.isVirtual, isVirtual);

    // No entrance was set up before, so access counts as not granted, and the method takes the
    // path of a user who was asked.
    TestBed.inject(IdentityCheck).setTokenVerifiedData('ann@clinic.test');

    expect(sessionStorage.getItem(storageKeys.applessDocTokenVerified)).toBe(mark);
    expect(readRemembered().identity).toBe('ann@clinic.test');
  });
});

/*
 * Follows `SessionFeatures` through signing in, a changed record and a second session, with one
 * loader that rejects beside one that delivers `Feature`. The count of `sessionStarted` calls
 * shows when a session is taken for a new one.
 */
import { ErrorHandler, Service } from '@angular/core';
import { TestBed } from '@angular/core/testing';
import { SESSION_FEATURES } from '../../core/areas/session-feature';
import { SharedService } from '../../core/state/shared-service';
import { UserData } from '../../core/state/user-data';
import { SessionFeatures } from './session-features';

@Service()
class Feature {
  readonly sessionStarted = vi.fn();
}

it('starts a feature once a session, also beside one whose code is lost', async () => {
  const load = vi.fn().mockResolvedValue(Feature);
  TestBed.configureTestingModule({
    providers: [
      { provide: SESSION_FEATURES, useValue: [() => Promise.reject(new Error('lost')), load] },
      { provide: ErrorHandler, useValue: { handleError: vi.fn() } },
    ],
  });
  const shared = TestBed.inject(SharedService);
  const features = TestBed.inject(SessionFeatures);
  const { sessionStarted } = TestBed.inject(Feature);
  const signIn = () => shared.userData.set({ userId: 34 } as UserData);
  features.follow();
  TestBed.tick();
  // Without a user there is no session key, so the effect has run without loading anything.
  expect(load).not.toHaveBeenCalled();

  signIn();
  await vi.waitFor(() => expect(sessionStarted).toHaveBeenCalledOnce());
  signIn(); // The record is replaced whenever a setting changes.
  await features.start();
  expect(sessionStarted).toHaveBeenCalledOnce();

  // The effect doesn't run between these two calls. With user 34 again, only `endedSessions` can
  // make the key differ.
  shared.forgetSession();
  signIn();
  await vi.waitFor(() => expect(sessionStarted).toHaveBeenCalledTimes(2));
});

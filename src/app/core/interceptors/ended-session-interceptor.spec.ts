/*
 * Checks who still hears of a request once the session it was sent in is over. Each test sends
 * first, then changes the session, and only then lets the server answer, because the interceptor
 * notes the count of ended sessions when a request leaves. The shared state is real, so signing
 * out moves that count as it does in the app.
 */
import { HttpClient, provideHttpClient, withInterceptors } from '@angular/common/http';
import { HttpTestingController, provideHttpClientTesting } from '@angular/common/http/testing';
import { TestBed } from '@angular/core/testing';
import { SharedService } from '../state/shared-service';
import { UserData } from '../state/user-data';
import { endedSessionInterceptor } from './ended-session-interceptor';

describe('endedSessionInterceptor', () => {
  const ofSession = { headers: { 'Authentication-Token': 'T1' } };
  const refused = { status: 500, statusText: 'Error' };
  let http: HttpClient;
  let server: HttpTestingController;
  let shared: SharedService;

  beforeEach(() => {
    TestBed.configureTestingModule({
      providers: [
        provideHttpClient(withInterceptors([endedSessionInterceptor])),
        provideHttpClientTesting(),
      ],
    });
    http = TestBed.inject(HttpClient);
    server = TestBed.inject(HttpTestingController);
    shared = TestBed.inject(SharedService);
  });

  // Replaces the token but ends no session, so requests sent with T1 must still be heard.
  const renewToken = () => shared.userData.set({ authenticationToken: 'T2' } as UserData);
  const signOut = () => shared.forgetSession();
  const both = ['answer', 'failure'];

  it.each([
    { asked: ofSession, then: renewToken, what: 'the token was renewed', heard: both },
    { asked: ofSession, then: signOut, what: 'the user signed out', heard: [] },
    { asked: {}, then: signOut, what: 'nobody had to be signed in for it', heard: both },
  ])('lets the app hear $heard when $what', ({ asked, then, heard }) => {
    const events: string[] = [];
    // Counts completed streams. While the app still listens, only the answered request completes
    // and the refused one errors, which makes 1. After the sign-out both end empty, which makes 2.
    const ended = vi.fn();
    for (const url of ['/answered', '/refused']) {
      http.get(url, asked).subscribe({
        next: () => events.push('answer'),
        error: () => events.push('failure'),
        complete: ended,
      });
    }
    then();
    server.expectOne('/answered').flush({});
    server.expectOne('/refused').flush('', refused);
    expect(events).toEqual(heard);
    // Nobody is left waiting.
    expect(ended).toHaveBeenCalledTimes(heard.length ? 1 : 2);
  });

  it('tells who signed out that the server did not hear of it', () => {
    const failure = vi.fn();
    // The address ends like the logout endpoint, and for that one a failure gets through although
    // the session is already over.
    http.post('/v4/chat-window-logout.php', {}, ofSession).subscribe({ error: failure });
    signOut();
    server.expectOne(() => true).flush('', refused);
    expect(failure).toHaveBeenCalledOnce();
  });
});

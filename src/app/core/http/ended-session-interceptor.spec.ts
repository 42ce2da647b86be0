/*
 * Runs the interceptor on Angular's testing backend and checks who still hears of a request once
 * the signed-in user has changed. The order of calls matters: user, request, next user, then the
 * flush, because the interceptor notes the token when the request starts and compares it when the
 * answer comes.
 */
import { HttpClient, provideHttpClient, withInterceptors } from '@angular/common/http';
import { HttpTestingController, provideHttpClientTesting } from '@angular/common/http/testing';
import { TestBed } from '@angular/core/testing';
import { SharedService } from '../state/shared-service';
import { UserData } from '../state/user-data';
import { endedSessionInterceptor } from './ended-session-interceptor';

describe('endedSessionInterceptor', () => {
  // The interceptor reads nothing of a user but the token, so the cast record carries no other
  // field.
  const user = (authenticationToken: string) => ({ authenticationToken }) as UserData;
  const [ann, bo] = [user('T1'), user('T2')];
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

  it.each([
    { what: 'the same user', asker: ann, hearer: ann, hears: ['answer', 'failure'] },
    { what: 'the next user', asker: ann, hearer: bo, hears: [] },
    { what: 'the login page', asker: ann, hearer: undefined, hears: [] },
    { what: 'who signed in by it', asker: undefined, hearer: ann, hears: ['answer', 'failure'] },
  ])('lets $what hear $hears', ({ asker, hearer, hears }) => {
    const heard: string[] = [];
    // A delivered answer completes and a delivered failure does not, which makes 1 for a hearer.
    // With nobody to hear, `takeWhile` ends the first request and `EMPTY` the second, which makes
    // 2.
    const ended = vi.fn();
    shared.userData.set(asker);
    for (const url of ['/answered', '/refused']) {
      http.get(url).subscribe({
        next: () => heard.push('answer'),
        error: () => heard.push('failure'),
        complete: ended,
      });
    }
    shared.userData.set(hearer);
    server.expectOne('/answered').flush({});
    server.expectOne('/refused').flush('', refused);
    expect(heard).toEqual(hears);
    // Nobody is left waiting.
    expect(ended).toHaveBeenCalledTimes(hears.length ? 1 : 2);
  });

  it('tells who signed out that the server did not hear of it', () => {
    const failure = vi.fn();
    shared.userData.set(ann);
    http.post('/v4/chat-window-logout.php', {}).subscribe({ error: failure });
    // The session is over before the failure comes. The failure passes only because the address
    // ends in `ApiEndpoints.logout`.
    shared.userData.set(undefined);
    server.expectOne(() => true).flush('', refused);
    expect(failure).toHaveBeenCalledOnce();
  });
});

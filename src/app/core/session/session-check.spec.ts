/*
 * Plays a socket server that refuses the token several times in a row, and counts how often
 * `SessionCheck` asks for the session and whether it signs out. The two subjects stand for the
 * socket's events, and `answers` is the queue from which each question takes its reply. `follow`
 * has to run before the first refusal, since a plain `Subject` doesn't repeat what was missed.
 */
import { TestBed } from '@angular/core/testing';
import { Subject } from 'rxjs';
import { SocketService } from '../socket/socket-service';
import { SharedService } from '../state/shared-service';
import { UserData } from '../state/user-data';
import { LogoutService } from './logout-service';
import { SessionCheck } from './session-check';
import { SessionDataReply, SessionService } from './session-service';

describe('SessionCheck', () => {
  const alive = { status: 200, response: {} as UserData };
  let answers: (SessionDataReply | 'failure')[];
  const getSessionData = vi.fn(async () => {
    const answer = answers.shift();
    // An empty queue fails as well, so a question too many shows in the count of calls.
    if (!answer || answer === 'failure') throw new Error('502');
    return answer;
  });
  const endGoneSession = vi.fn();
  let socket: { tokenRefused: Subject<void>; socketStatusUpdated: Subject<void> };
  const refuse = async (times: number) => {
    for (let each = 0; each < times; each++) {
      socket.tokenRefused.next();
      // Lets the question settle before the next refusal; otherwise a failure would not have
      // reopened the way for another try.
      await new Promise((resolve) => setTimeout(resolve));
    }
  };

  beforeEach(() => {
    vi.clearAllMocks();
    socket = { tokenRefused: new Subject(), socketStatusUpdated: new Subject() };
    TestBed.configureTestingModule({
      providers: [
        { provide: LogoutService, useValue: { endGoneSession } },
        { provide: SessionService, useValue: { getSessionData } },
        { provide: SocketService, useValue: socket },
      ],
    });
    TestBed.inject(SharedService).userData.set({
      appLessSession: true,
      authenticationToken: 'T1',
    } as UserData);
    TestBed.inject(SessionCheck).follow();
  });

  // In the third row the failure lets the second refusal ask again at once. Its 505 signs out, and
  // refusals three and four fall within the minute, which makes two questions and one sign-out.
  it.each([
    ['asks once while the session lasts', [alive], 1, 0],
    ['asks again after a failure', ['failure', 'failure', alive], 3, 0],
    ['signs out when the session is gone', ['failure', { status: 505 }], 2, 1],
    ['takes an answer that says nothing for no end', [{ status: 0 }], 1, 0],
  ] as const)('%s', async (_, given, asked, signOuts) => {
    answers = [...given];
    await refuse(4);
    expect(getSessionData).toHaveBeenCalledTimes(asked);
    expect(endGoneSession).toHaveBeenCalledTimes(signOuts);
  });

  it.each([
    ['a later connection is refused', () => socket.socketStatusUpdated.next()],
    ['a minute has passed', () => vi.spyOn(Date, 'now').mockReturnValue(Date.now() + 60_000)],
  ])('asks anew when %s', async (_, happen) => {
    answers = [alive, alive];
    await refuse(2);
    happen();
    // The first pair of refusals used one answer and closed the interval. Only the event in
    // between lets this pair use the second.
    await refuse(2);
    vi.restoreAllMocks();
    expect(getSessionData).toHaveBeenCalledTimes(2);
  });
});

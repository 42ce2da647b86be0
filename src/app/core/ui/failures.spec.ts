/*
 * Feeds `Failures.answerOf` requests that fail or answer nothing, and records what reaches a
 * replaced `CommonService`. The table covers outcomes settled at once. The last test moves a fake
 * clock and a signal to follow a lost answer from silence to a message and its withdrawal.
 */
import { signal } from '@angular/core';
import { TestBed } from '@angular/core/testing';
import { EMPTY, Observable, of, throwError } from 'rxjs';
import { CommonService } from './common-service';
import { Failures } from './failures';

const general = 'ERROR_MESSAGES.SOMETHING_WENT_WRONG';

// `EMPTY` makes `firstValueFrom` reject, so it takes the path of errors, not that of the `null`
// answer. A bare string is shown only if `untoldFailures` has a text for it.
it.each<[string, Observable<null>, string[]]>([
  ['a refusal in its own words', throwError(() => ({ message: 'No room' })), ['No room']],
  ['an empty answer', of(null), [general]],
  ['nothing that the interceptor has shown', throwError(() => 'No room'), []],
  ['the next user nothing of a request that outlived its session', EMPTY, []],
])('tells %s', async (_, request, expected) => {
  const shown: string[] = [];
  const showMessage = (message: string) => shown.push(message);
  TestBed.configureTestingModule({
    providers: [{ provide: CommonService, useValue: { showMessage } }],
  });
  expect(await TestBed.inject(Failures).answerOf(request)).toBeUndefined();
  expect(shown).toEqual(expected);
});

it('tells of a lost answer until the page knows that it has worked', async () => {
  vi.useFakeTimers();
  const common = { showMessage: vi.fn(), dismissPopover: vi.fn() };
  TestBed.configureTestingModule({ providers: [{ provide: CommonService, useValue: common }] });
  const isDone = signal(false);
  const lost = throwError(() => 'Error Code: 0,  Message: Unknown Error');
  await TestBed.inject(Failures).answerOf(lost, isDone);
  // Half of the 2000 ms that the page gets to find out; the next step completes them.
  vi.advanceTimersByTime(1000);
  expect(common.showMessage).not.toHaveBeenCalled();
  vi.advanceTimersByTime(1000);
  const [message, { id }] = common.showMessage.mock.lastCall!;
  expect(message).toBe('ERROR_MESSAGES.MAY_HAVE_WORKED');
  isDone.set(true);
  // Effects run only when flushed, so without this tick the changed signal would dismiss nothing.
  TestBed.tick();
  expect(common.dismissPopover).toHaveBeenCalledWith(id);
  vi.useRealTimers();
});

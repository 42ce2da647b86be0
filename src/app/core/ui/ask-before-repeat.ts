import { inject } from '@angular/core';
import { oneAtATime } from '../helpers/one-at-a-time';
import { Questions } from './questions';

const id = 'ask-before-repeat';

/**
 * For a button that sends what would arrive twice. Who has gone on without the answer and presses it
 * again is asked first, since what was sent before may still arrive.
 */
export function askBeforeRepeat<Given extends unknown[]>(
  send: (...given: Given) => Promise<void>,
): (...given: Given) => Promise<void> {
  const questions = inject(Questions);
  let unanswered = 0;
  const isMeant = () =>
    questions.ask({ id, message: 'MESSAGES.LAST_TRY_UNANSWERED', deed: 'BUTTONS.CONTINUE' });
  return oneAtATime(async (...given) => {
    // The answer may also come just as the user taps.
    if (unanswered > 0 && !((await isMeant()) && unanswered > 0)) return;
    unanswered++;
    await send(...given).finally(() => {
      unanswered--;
      // What the question says isn't true any more, and the user may want to send after all.
      if (unanswered === 0) questions.withdraw(id);
    });
  });
}

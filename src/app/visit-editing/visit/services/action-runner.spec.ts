/*
 * Checks with a faked Questions service that ActionRunner runs one action at a time and drops an
 * answer given after the page was left.
 */
import { TestBed } from '@angular/core/testing';
import { Questions } from '../../../core/ui/questions';
import { ActionRunner } from './action-runner';

it('does what the user agrees to, though the button was tapped twice before the question came', async () => {
  const answers: ((isMeant: boolean) => void)[] = [];
  const ask = () => new Promise<boolean>((answer) => answers.push(answer));
  TestBed.configureTestingModule({
    providers: [ActionRunner, { provide: Questions, useValue: { ask } }],
  });
  const runner = TestBed.inject(ActionRunner);
  const visit = new AbortController();
  runner.enter(visit.signal);
  const deleteVisit = vi.fn();
  const tap = () =>
    runner.run(async () => {
      if (await runner.ask({ message: 'Delete it?', deed: 'Delete' })) deleteVisit();
    });
  // The first tap makes the runner busy before it waits, so the second returns without asking and
  // one answer is pending.
  const taps = [tap(), tap()];
  answers.forEach((answer, tapped) => answer(tapped === 0));
  await Promise.all(taps);
  expect(deleteVisit).toHaveBeenCalledOnce();

  // Who has left the page has given up what was asked there.
  const given = tap();
  // The answer is yes, but ask gives false once the signal is aborted, so the count stays at one.
  visit.abort();
  answers.at(-1)?.(true);
  await given;
  expect(deleteVisit).toHaveBeenCalledOnce();
});

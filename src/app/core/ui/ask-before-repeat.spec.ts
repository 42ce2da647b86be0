/*
 * Plays one user's presses through a whole sequence, so each step builds on the sends that the
 * earlier ones left unanswered. Deliveries stay pending until the test resolves them, and the
 * question's replies are set one press at a time. The counts at the end show that four presses
 * asked and four delivered.
 */
import { TestBed } from '@angular/core/testing';
import { BusyOverlay } from '../state/busy-overlay';
import { askBeforeRepeat } from './ask-before-repeat';
import { Questions } from './questions';

it('sends again only what is meant to go out again, as long as the first has no answer', async () => {
  const ask = vi.fn<() => Promise<boolean>>();
  const withdraw = vi.fn();
  TestBed.configureTestingModule({
    providers: [{ provide: Questions, useValue: { ask, withdraw } }],
  });
  const goOn = () => TestBed.inject(BusyOverlay).giveUp();
  const answers: (() => void)[] = [];
  const deliver = vi.fn(() => new Promise<void>((answer) => answers.push(answer)));
  const send = TestBed.runInInjectionContext(() => askBeforeRepeat(deliver));

  void send();
  void send();
  goOn();
  ask.mockResolvedValueOnce(false);
  await send();
  expect(deliver).toHaveBeenCalledTimes(1);

  ask.mockResolvedValueOnce(true);
  void send();
  await vi.waitFor(() => expect(deliver).toHaveBeenCalledTimes(2));
  goOn();
  // Both open deliveries are answered while the question is up. The timeout lets their `finally`
  // steps run first, so the count is back at 0 and the yes sends nothing.
  ask.mockImplementationOnce(async () => {
    answers.forEach((answer) => answer());
    await new Promise((read) => setTimeout(read));
    return true;
  });
  await send();
  expect(deliver).toHaveBeenCalledTimes(2);

  void send();
  expect(deliver).toHaveBeenCalledTimes(3);

  // Who still reads the question when the answer comes can send at once.
  goOn();
  // Here the last answer withdraws the question, which closes it with a no; the next press then
  // delivers without asking.
  ask.mockImplementationOnce(() => {
    const no = new Promise<boolean>((close) => withdraw.mockImplementationOnce(() => close(false)));
    answers.forEach((answer) => answer());
    return no;
  });
  await send();
  void send();
  expect(deliver).toHaveBeenCalledTimes(4);
  expect(ask).toHaveBeenCalledTimes(4);
});

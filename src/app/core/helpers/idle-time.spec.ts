/*
 * Runs the wait for a quiet moment on fake timers: the user's events or a replaced idle callback
 * come first, then the clock moves on and the finished waits are counted.
 */
import { TestBed } from '@angular/core/testing';
import { IdleTime } from './idle-time';

beforeEach(() => vi.useFakeTimers());
afterEach(() => vi.useRealTimers());

it.each([
  { move: 'a drag holds work back until it ends', buttons: 1, runsMeanwhile: false },
  { move: 'a mouse that only passes holds nothing back', buttons: 0, runsMeanwhile: true },
])('$move', async ({ buttons, runsMeanwhile }) => {
  const work = vi.fn();
  const idle = TestBed.inject(IdleTime);
  document.body.dispatchEvent(new MouseEvent('pointerdown'));
  void idle.next().then(work);

  // Far longer than the pause for the press itself.
  for (let step = 0; step < 30; step++) {
    // With a button held, each move starts the 700 ms pause again, so steps of 100 ms never
    // outlast it.
    document.body.dispatchEvent(new MouseEvent('pointermove', { buttons }));
    await vi.advanceTimersByTimeAsync(100);
  }
  expect(work).toHaveBeenCalledTimes(runsMeanwhile ? 1 : 0);

  await vi.advanceTimersByTimeAsync(1000);
  expect(work).toHaveBeenCalledOnce();
});

it('does not wait for ever in a browser that calls no moment idle', async () => {
  // Calls back only through the timeout, so a request made without one would never be answered.
  const onlyInTime = (call: () => void, { timeout }: IdleRequestOptions = {}) =>
    timeout && setTimeout(call, timeout);
  vi.stubGlobal('requestIdleCallback', onlyInTime);
  onTestFinished(() => void vi.unstubAllGlobals());
  const work = vi.fn();
  void TestBed.inject(IdleTime).next().then(work);
  await vi.advanceTimersByTimeAsync(5000);
  expect(work).toHaveBeenCalledOnce();
});

/*
 * Drives the preloading queue by fake time with two routes, and notes in `asked` the order in
 * which their code is requested.
 */
import { TestBed } from '@angular/core/testing';
import { NEVER } from 'rxjs';
import { SESSION_FEATURES } from '../core/areas/session-feature';
import { PreloadWhenIdle } from './preload-when-idle';

beforeEach(() => {
  vi.useFakeTimers();
  TestBed.configureTestingModule({ providers: [{ provide: SESSION_FEATURES, useValue: [] }] });
});
afterEach(() => vi.useRealTimers());

it('loads nothing while the user types, then one route at a time, also past a failure', async () => {
  const strategy = TestBed.inject(PreloadWhenIdle);
  const asked: string[] = [];
  let fail = () => {};
  const lost = new Promise<never>((_arrive, reject) => (fail = reject));
  for (const path of ['first', 'second']) {
    // `push` returns the new length, so the first request gets the promise that fails later, the
    // second an empty list.
    const loadChildren = () => (asked.push(path) === 1 ? lost : []);
    // The router's own loading does not end before the routes below it have had their turn.
    strategy.preload({ path, loadChildren }, () => NEVER).subscribe();
  }

  // Twenty keys 300 ms apart take 6 seconds, twice the start delay, so by the end only the typing
  // holds the queue.
  for (let key = 0; key < 20; key++) {
    document.dispatchEvent(new KeyboardEvent('keydown'));
    await vi.advanceTimersByTimeAsync(300);
  }
  expect(asked).toEqual([]);

  await vi.advanceTimersByTimeAsync(5000);
  expect(asked).toEqual(['first']);
  fail();
  await vi.advanceTimersByTimeAsync(100);
  expect(asked).toEqual(['first', 'second']);
});

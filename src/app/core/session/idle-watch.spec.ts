/*
 * Runs the watch on fake timers and a fake clock, and collects warnings, returns and time-outs in
 * one list, so that their order is checked as well as their number.
 */
import { TestBed } from '@angular/core/testing';
import { IdleWatch } from './idle-watch';

describe('IdleWatch', () => {
  let watch: IdleWatch;
  let events: unknown[];

  const pass = (seconds: number) => vi.advanceTimersByTime(seconds * 1000);
  /** The computer sleeps: the clock goes on, the timers do not. */
  const sleep = (seconds: number) => vi.setSystemTime(Date.now() + seconds * 1000);
  const press = () => document.dispatchEvent(new Event('keydown'));

  beforeEach(() => {
    vi.useFakeTimers();
    watch = TestBed.inject(IdleWatch);
    events = [];
    watch.warning.subscribe((left) => events.push(left));
    watch.idleEnd.subscribe(() => events.push('back'));
    watch.timeout.subscribe(() => events.push('timeout'));
  });
  afterEach(() => {
    // Before the real timers return, since the watch holds fake ones. Its listeners sit on the
    // document, which the tests share.
    watch.stop();
    vi.useRealTimers();
  });

  it('counts the last seconds down and then times out once', () => {
    watch.watch(60, 3);
    pass(59);
    expect(events).toEqual([]);
    pass(100);
    expect(events).toEqual([3, 2, 1, 'timeout']);
  });

  it('begins the countdown at once without a quiet time', () => {
    watch.watch(-20, 2);
    pass(0);
    expect(events).toEqual([2]);
  });

  it('gives the whole time again after activity, also during the countdown', () => {
    watch.watch(60, 3);
    pass(50);
    // At 50 s the end moves from 63 s to 113 s, so the countdown starts at 110 s and 109 s is
    // still quiet.
    press();
    pass(59);
    expect(events).toEqual([]);
    pass(2);
    press();
    expect(events).toEqual([3, 2, 'back']);
    pass(59);
    expect(events).toHaveLength(3);
    pass(1);
    expect(events.at(-1)).toBe(3);
  });

  it('lets nothing but a new watch put the end off once interrupts are cleared', () => {
    watch.watch(60, 3);
    watch.clearInterrupts();
    pass(61);
    press();
    pass(2);
    expect(events).toEqual([3, 2, 1, 'timeout']);
  });

  it('counts keys and taps in a frame, but not that it has the focus', () => {
    const userActivation = { isActive: true };
    vi.stubGlobal('navigator', { userActivation });
    const frame = document.body.appendChild(document.createElement('iframe'));
    frame.focus();
    watch.watch(60, 3);
    // The frame keeps its focus throughout. The look at second 600 is the last to find activity,
    // so the end comes at 663 s.
    pass(600);
    expect(events).toEqual([]);
    userActivation.isActive = false;
    pass(63);
    expect(events).toEqual([3, 2, 1, 'timeout']);
    frame.remove();
    vi.unstubAllGlobals();
  });

  it.each([
    ['at the first sign of a user', press],
    ['within seconds', () => pass(5)],
  ])('times out %s after the computer slept too long', (_when, wakeUp) => {
    watch.watch(570, 30);
    pass(1);
    // The clock jumps but the pending timer keeps its remaining 4 s. Either the key press finds
    // the deadline passed, or that timer does, as no delay exceeds 5 s.
    sleep(8 * 3600);
    wakeUp();
    expect(events).toEqual(['timeout']);
    pass(600);
    expect(events).toHaveLength(1);
  });

  it('says nothing more after it was stopped, even by a listener', () => {
    // The timer for the next second is set before the warning goes out, so a stop from within a
    // listener still clears it.
    watch.warning.subscribe((left) => {
      if (left === 2) watch.stop();
    });
    watch.watch(60, 3);
    pass(1000);
    expect(events).toEqual([3, 2]);
  });
});

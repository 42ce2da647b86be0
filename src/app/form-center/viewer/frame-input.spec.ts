/*
 * Tests how FrameInput judges unsaved and submitted input, with a fake clock, a focused iframe and
 * a replaced navigator.userActivation.
 */
import { TestBed } from '@angular/core/testing';
import { activityMemoryMs } from '../../core/helpers/frame-activity';
import { FrameInput } from './frame-input';

describe('FrameInput', () => {
  const activation = { isActive: false };

  beforeEach(() => {
    // Has to come before the service is created, so that the interval of its constructor runs on
    // the fake clock.
    vi.useFakeTimers();
    Object.assign(navigator, { userActivation: activation });
    TestBed.configureTestingModule({ providers: [FrameInput] });
    document.body.append(document.createElement('iframe'));
    document.querySelector('iframe')!.focus();
  });

  afterEach(() => {
    document.body.replaceChildren();
    vi.useRealTimers();
  });

  function pass(ms: number, isActive: boolean): void {
    // Set before the clock moves, so that the looks, one every 500 ms, already see it: 1000 ms
    // make two.
    activation.isActive = isActive;
    vi.advanceTimersByTime(ms);
  }

  it('takes the tap that saved for no new input, but later typing for some', () => {
    const input = TestBed.inject(FrameInput);
    pass(1000, false);
    expect(input.isUnsaved()).toBe(false);
    pass(1000, true);
    expect(input.isUnsaved()).toBe(true);

    input.markSaved();
    // These looks find activity, but less than activityMemoryMs has passed since the save, so it
    // is put down to the saving tap.
    pass(activityMemoryMs - 1000, true);
    expect(input.isUnsaved()).toBe(false);
    pass(10_000, false);
    expect(input.isUnsaved()).toBe(false);
    pass(1000, true);
    pass(10_000, false);
    expect(input.isUnsaved()).toBe(true);
  });

  it('counts a page as submitted that is touched while its answer is awaited, and not later', () => {
    const input = TestBed.inject(FrameInput);
    input.markSubmitting(true);
    pass(20_000, true);
    expect(input.isSubmitted()).toBe(true);
    input.markSubmitting(false);
    pass(20_000, true);
    expect(input.isSubmitted()).toBe(false);
    expect(input.wasSubmitted()).toBe(true);
  });

  it('notices a first tap at once', async () => {
    const input = TestBed.inject(FrameInput);
    activation.isActive = false;
    window.dispatchEvent(new Event('blur'));
    // No look of the interval falls into 0 ms, so the result comes from the blur alone.
    vi.advanceTimersByTime(0);
    expect(input.isUnsaved()).toBe(true);
  });
});

/*
 * Checks when the veil goes up and down, using the overlay that `TestBed` creates anew for each
 * test. The tests keep the functions that end a piece of work and call them late, twice or out of
 * order, reading the signals in between. Work and starts are held in separate lists, and either
 * keeps the veil up.
 */
import { EnvironmentInjector, createEnvironmentInjector } from '@angular/core';
import { TestBed } from '@angular/core/testing';
import { BusyOverlay, injectBusyWork } from './busy-overlay';
import { SharedService } from './shared-service';

let overlay: BusyOverlay;
beforeEach(() => (overlay = TestBed.inject(BusyOverlay)));
afterEach(() => vi.useRealTimers());

it('is up until the last piece of work has ended, in whatever way', async () => {
  const failing = overlay.during(Promise.reject(new Error('No network')));
  const end = overlay.begin();

  await expect(failing).rejects.toThrow('No network');
  end();
  // The second call finds its work already gone and changes nothing.
  end();
  expect(overlay.isShown()).toBe(false);
});

it('tells what the newest work says, and goes on with the one before', () => {
  const endFirst = overlay.begin({ message: 'Downloading' });
  const endSecond = overlay.begin({ message: 'Sending' });
  // Work without a message is passed over, so the text stays that of the second. At the end it
  // alone keeps the veil up, with an empty text.
  overlay.begin();
  expect(overlay.message()).toBe('Sending');
  endSecond();
  expect(overlay.message()).toBe('Downloading');
  endFirst();
  expect(overlay.message()).toBe('');
  expect(overlay.isShown()).toBe(true);
});

it.each([
  ['a page that was left', () => overlay.pageLeft()],
  ['a session that has ended', () => TestBed.inject(SharedService).forgetSession()],
])('forgets the work of %s, whose late end lowers nothing', (_, leave) => {
  const endOld = overlay.begin({ message: 'Downloading' });
  leave();
  expect(overlay.isShown()).toBe(false);
  expect(overlay.message()).toBe('');
  const endNew = overlay.begin();
  // Work is removed by identity, not counted down, so a late end cannot take the new work with it.
  endOld();
  expect(overlay.isShown()).toBe(true);
  endNew();
  expect(overlay.isShown()).toBe(false);
});

it('leads from page to page at a start, until the last one or the sign-out ends it', () => {
  overlay.beginStart('partner');
  overlay.beginStart('session');
  // Clears running work only; starts survive the change of page.
  overlay.pageLeft();
  overlay.endStart('session');
  expect(overlay.isShown()).toBe(true);
  overlay.endStart('partner');
  expect(overlay.isShown()).toBe(false);
  overlay.beginStart('partner');
  TestBed.inject(SharedService).forgetSession();
  expect(overlay.isShown()).toBe(false);
});

it('gives the app back when work never ends, and leaves an open request to the user', () => {
  vi.useFakeTimers();
  overlay.begin();
  // Runs the time limit out. Work with `giveUp` sets no such timer and is still there after the
  // next run.
  vi.runAllTimers();
  expect(overlay.isShown()).toBe(false);

  const giveUp = vi.fn();
  overlay.begin({ giveUp });
  vi.runAllTimers();
  expect(overlay.isShown()).toBe(true);
  overlay.giveUp();
  expect(overlay.isShown()).toBe(false);
  expect(giveUp).toHaveBeenCalledOnce();
});

it('ends all work with nothing when the user goes on without waiting, and none of a left page', async () => {
  const left = overlay.during(Promise.resolve('done'));
  // Takes the first work off the list before the user gives up, so its promise still delivers its
  // own result.
  overlay.pageLeft();
  const hanging = overlay.during(new Promise<string>(() => {}));
  overlay.giveUp();
  expect(await hanging).toBeUndefined();
  expect(await left).toBe('done');
});

it('ends work that begins anew once, and with its owner', () => {
  const owner = createEnvironmentInjector([], TestBed.inject(EnvironmentInjector));
  const work = owner.runInContext(() => injectBusyWork());
  work.begin();
  // Ends the first piece before adding its own, so one `end` is enough.
  work.begin();
  work.end();
  expect(overlay.isShown()).toBe(false);
  work.begin();
  owner.destroy();
  expect(overlay.isShown()).toBe(false);
});

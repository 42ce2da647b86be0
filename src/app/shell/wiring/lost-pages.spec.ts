/*
 * Runs `LostPages` where the app's own messages fail to load, so that only the browser's dialogs
 * remain, and checks their words and whether the page is opened afresh. Losses are dispatched by
 * hand on an `EventTarget` in the window's place, and `settle` lets pending promises finish before
 * the calls are read. A click parts the two rounds of each case.
 */
import { DOCUMENT, Injector } from '@angular/core';
import { NavigationError, Router } from '@angular/router';
import { Subject } from 'rxjs';
import { IdleTime } from '../../core/helpers/idle-time';
import { UpdatePrompt } from '../../core/session/update-prompt';
import { BusyOverlay } from '../../core/state/busy-overlay';
import { CommonService } from '../../core/ui/common-service';
import { Questions } from '../../core/ui/questions';
import { TextService } from '../../core/ui/text-service';
import { LostPages } from './lost-pages';

/**
 * Only a `TypeError` whose message has the word `module` counts as a lost download.
 */
const lost = new TypeError('Failed to fetch dynamically imported module: /chunk.js');

afterEach(() => {
  document.head.innerHTML = '';
  vi.unstubAllGlobals();
});

it.each([
  { what: 'a button', alerts: ['ERROR_MESSAGES.SOMETHING_WENT_WRONG'] },
  {
    what: 'a button of an older build',
    newest: 'b',
    alerts: ['MESSAGES.NEW_VERSION_AVAILABLE\nMESSAGES.UPDATE_AVAILABLE'],
  },
  { what: 'the page that is opening', opens: '/home', alerts: [] },
])('without the code for messages, the loss of $what alerts $alerts', async (loss) => {
  const { opens, alerts, newest = 'a' } = loss;
  // The running build is `a`: the answer `a` leads to the plain alert, `b` to the question about a
  // new version.
  document.head.innerHTML = '<meta name="build" content="a">';
  vi.stubGlobal('fetch', async () => Response.json({ hash: newest }));
  vi.stubGlobal('navigator', { onLine: true, userActivation: { hasBeenActive: true } });
  const alert = vi.fn();
  const events = new Subject<unknown>();
  // One spy serves both dialogs, so `alerts` covers either. It returns undefined, which `confirm`
  // passes on as a no, and nothing reloads.
  const defaultView = Object.assign(new EventTarget(), {
    alert,
    confirm: alert,
    location: { assign: vi.fn() },
  });
  // The page fails during the wait before the alert, so `isStartingAnew` is set in time to drop
  // it.
  const next = vi.fn(() => {
    if (opens) events.next(new NavigationError(1, opens, lost));
    return Promise.resolve();
  });
  const common = {
    preloadOverlays: () => Promise.reject(lost),
  };
  Injector.create({
    providers: [
      LostPages,
      { provide: BusyOverlay, useValue: {} },
      { provide: CommonService, useValue: common },
      { provide: DOCUMENT, useValue: { defaultView } },
      { provide: IdleTime, useValue: { next } },
      { provide: Questions, useValue: {} },
      { provide: Router, useValue: { events, navigated: true } },
      { provide: TextService, useValue: { translate: String } },
      {
        provide: UpdatePrompt,
        useValue: { showUpdateNotification: () => Promise.reject(lost) },
      },
    ],
  })
    .get(LostPages)
    .follow();

  const lose = () =>
    defaultView.dispatchEvent(Object.assign(new Event('unhandledrejection'), { reason: lost }));
  const settle = () => new Promise((settled) => setTimeout(settled));
  // The first loss sets `isTelling`, at which the second returns.
  lose();
  lose();
  await settle();
  // The page hears of this one only once the alert has closed.
  lose();
  await settle();
  expect(alert.mock.calls.flat()).toEqual(alerts);
  expect(defaultView.location.assign.mock.calls.flat()).toEqual(opens ? [opens] : []);

  // The click clears `isTold`, so the same loss is told once more.
  defaultView.dispatchEvent(new Event('click'));
  lose();
  await settle();
  expect(alert.mock.calls.flat()).toEqual([...alerts, ...alerts]);
});

import { DOCUMENT, Injector } from '@angular/core';
import { NavigationError, Router } from '@angular/router';
import { Subject } from 'rxjs';
import { IdleTime } from '../../core/helpers/idle-time';
import { BusyOverlay } from '../../core/state/busy-overlay';
import { CommonService } from '../../core/ui/common-service';
import { Questions } from '../../core/ui/questions';
import { TextService } from '../../core/ui/text-service';
import { LostPages } from './lost-pages';

const lost = new TypeError('Failed to fetch dynamically imported module: /chunk.js');

afterEach(() => vi.unstubAllGlobals());

it.each([
  { what: 'a button', opens: undefined, alerts: ['ERROR_MESSAGES.SOMETHING_WENT_WRONG'] },
  { what: 'the page that is opening', opens: '/home', alerts: [] },
])('without the code for messages, the loss of $what alerts $alerts', async ({ opens, alerts }) => {
  vi.stubGlobal('navigator', { onLine: true, userActivation: { hasBeenActive: true } });
  const events = new Subject<unknown>();
  const defaultView = Object.assign(new EventTarget(), {
    alert: vi.fn(),
    location: { assign: vi.fn() },
  });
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
    ],
  })
    .get(LostPages)
    .follow();

  const lose = () =>
    defaultView.dispatchEvent(Object.assign(new Event('unhandledrejection'), { reason: lost }));
  const settle = () => new Promise((settled) => setTimeout(settled));
  lose();
  lose();
  await settle();
  // The page hears of this one only once the alert has closed.
  lose();
  await settle();
  expect(defaultView.alert.mock.calls.flat()).toEqual(alerts);
  expect(defaultView.location.assign.mock.calls.flat()).toEqual(opens ? [opens] : []);

  defaultView.dispatchEvent(new Event('click'));
  lose();
  await settle();
  expect(defaultView.alert.mock.calls.flat()).toEqual([...alerts, ...alerts]);
});

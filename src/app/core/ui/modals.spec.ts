/*
 * Holds back a chooser's component while the router moves on or stays, then checks whether
 * `Modals` presents it. A plain div plays both modal and popover. Each case must answer
 * `undefined`, whether the chooser was closed without a result or never opened.
 */
import { Component } from '@angular/core';
import { TestBed } from '@angular/core/testing';
import { Router, provideRouter } from '@angular/router';
import { Modals } from './modals';
import { OverlayKit } from './overlay-kit';

@Component({ template: '' })
class AnyPage {}

it.each([
  ['opens on its page', 'askUntilClosed', '/inbox', true],
  ['does not open over the next page', 'askUntilClosed', '/home', false],
  ['does not open over the next page', 'askInMenu', '/home', false],
] as const)('a chooser whose code is on its way %s (%s)', async (_case, ask, goesTo, opens) => {
  const present = vi.fn(() => Promise.resolve());
  // This serves the menu as well, because `Modals` dispatches the dismissal events of both kinds
  // when it gives up an overlay.
  const onDidDismiss = () =>
    new Promise((resolve) =>
      modal.addEventListener('ionModalDidDismiss', (event) =>
        resolve((event as CustomEvent).detail),
      ),
    );
  const modal = Object.assign(document.createElement('div'), { present, onDidDismiss });
  const create = () => Promise.resolve(modal);
  TestBed.configureTestingModule({
    providers: [
      provideRouter([{ path: '**', component: AnyPage }]),
      { provide: OverlayKit, useValue: { modal: create, popover: create } },
    ],
  });
  const router = TestBed.inject(Router);
  await router.navigateByUrl('/inbox');
  let arrive: (component: typeof AnyPage) => void;
  const component = new Promise<typeof AnyPage>((resolve) => (arrive = resolve));
  // Not awaited: the call notes the current navigation at once, and the answer can't come before
  // the component does.
  const answer = TestBed.inject(Modals)[ask]({ component, label: 'Tags' });

  await router.navigateByUrl(goesTo);
  arrive!(AnyPage);
  await vi.waitFor(() => expect(present).toHaveBeenCalledTimes(opens ? 1 : 0));
  if (opens) modal.dispatchEvent(new CustomEvent('ionModalDidDismiss', { detail: {} }));
  expect(await answer).toBeUndefined();
  // Where nothing may open, the wait above passes at its first look, so only this count, taken
  // after the answer, proves it.
  expect(present).toHaveBeenCalledTimes(opens ? 1 : 0);
});

/*
 * Checks when the list of forms is fetched again as its page is entered a second time. The router
 * is a stub: a Subject plays its events, and its current navigation hands out one extras object
 * whose state the test swaps between two entries. The first entry fetches in each case, so a count
 * of 1 means that the second one kept the list.
 */
import { TestBed } from '@angular/core/testing';
import { NavigationEnd, Router } from '@angular/router';
import { Subject, of } from 'rxjs';
import { RoutePaths } from '../../core/constants/route-paths';
import { NavController } from '../../core/ui/nav-controller';
import { FormStart } from './form-start';
import { SendFormsPage } from './send-forms-page';
import { SendableForms } from './sendable-forms';

describe('the list of forms, entered again while it is on the stack', () => {
  const fromPending = { formType: 'pending-forms', forceRefresh: true };

  it.each([
    { way: 'back without a state', state: undefined, loads: 1 },
    { way: 'back through the history', state: fromPending, loads: 1 },
    { way: 'another worklist', state: { ...fromPending, formType: 'offline-forms' }, loads: 2 },
    { way: 'the tiles', state: { forceRefresh: true }, loads: 2 },
  ])('by $way, has loaded $loads times', ({ state, loads }) => {
    const url = RoutePaths.sendForms;
    const events = new Subject<NavigationEnd>();
    const extras: { state?: object } = { state: fromPending };
    const list = vi.fn(() => of([]));
    TestBed.configureTestingModule({
      providers: [
        { provide: Router, useValue: { url, events, currentNavigation: () => ({ extras }) } },
        { provide: NavController, useValue: {} },
        { provide: FormStart, useValue: {} },
        { provide: SendableForms, useValue: { list } },
      ],
    });
    // Built without its template, because the constructor alone sets up the reaction to page
    // entries.
    TestBed.runInInjectionContext(() => new SendFormsPage());
    events.next(new NavigationEnd(1, url, url));

    // Has to change before the event, since the page reads the state while it handles the entry.
    extras.state = state;
    events.next(new NavigationEnd(2, url, url));

    expect(list).toHaveBeenCalledTimes(loads);
  });
});

/*
 * Runs the site selector as a page would, with a user in the shared state and a recorder on both
 * outputs. `draw` prepares all of this and returns helpers that change inputs, tap buttons and
 * read what is on the screen. The cases follow a choice from its start through closing the list
 * and resetting it to the special rules for one site and for home sites.
 */
import { TestBed } from '@angular/core/testing';
import { SharedService } from '../../core/state/shared-service';
import { UserData } from '../../core/state/user-data';
import { SitesComponent } from './sites-component';

const mySites = [
  { id: 7, name: 'Harbour Street' },
  { id: 9, name: 'Eastgate' },
  { id: 12, name: 'Millbrook' },
];

async function draw(inputs: Record<string, unknown>, user: Partial<UserData> = {}) {
  const userData = { config: { enable_multisite: '1' }, mySites, ...user } as UserData;
  // The component reads the user once, while it is being created, so the user must be in place
  // before that.
  TestBed.inject(SharedService).userData.set(userData);
  const fixture = TestBed.createComponent(SitesComponent);
  const loaded: unknown[] = [];
  const chosen: (readonly number[])[] = [];
  // `ngOnInit` emits within the first `set`, so a later subscription would miss what the page
  // starts with.
  fixture.componentInstance.onLoadSites.subscribe((ids) => loaded.push(ids));
  fixture.componentInstance.filterSites.subscribe((ids) => chosen.push(ids));
  // Values given in one call reach the component in the same `ngOnChanges`.
  const set = async (values: Record<string, unknown>): Promise<void> => {
    Object.entries(values).forEach(([name, value]) => fixture.componentRef.setInput(name, value));
    await fixture.whenStable();
  };
  await set(inputs);
  const page = fixture.nativeElement as HTMLElement;
  const buttons = () => [...page.querySelectorAll('button')];
  const tap = async (text: string): Promise<void> => {
    buttons()
      .find((button) => button.textContent.includes(text))!
      .click();
    await fixture.whenStable();
  };
  const field = () => page.querySelector('.chosen')?.textContent.trim();
  const offered = () => [...page.querySelectorAll('[role=checkbox]')].map((row) => row.textContent);
  return { set, tap, field, offered, loaded, chosen };
}

afterEach(() => localStorage.clear());

// The stored [9,7] is the usual choice and keeps its order in the field. With single selection it
// is passed over: all three ids are emitted, yet the choice stays empty and the placeholder shows.
// Cross sites emit a second time, with their own ids.
it.each<[string, Record<string, unknown>, Partial<UserData>, unknown[], string | undefined]>([
  ['as usual', {}, {}, [[9, 7]], 'Eastgate, Harbour Street'],
  ['with a choice', { selectedSiteIds: [12] }, {}, [[9, 7]], 'Millbrook'],
  ['for one site', { singleSiteSelection: true }, {}, [[7, 9, 12]], 'LABELS.SELECT_SITES'],
  [
    'across organisations',
    { crossSiteCommunication: true },
    { enabledCrosssites: [{ id: 31, name: 'Aldermoor' }] },
    [[9, 7], [31]],
    'Aldermoor',
  ],
  ['where there is one site', {}, { config: {} }, [[9, 7]], undefined],
])('starts %s', async (_, inputs, user, loaded, field) => {
  localStorage.setItem('selectedSites', '[9,7]');
  const sites = await draw(inputs, user);
  expect(sites.loaded).toEqual(loaded);
  expect(sites.field()).toBe(field);
});

it('tells the page of a choice when the list closes, each time in a list of its own', async () => {
  const { set, tap, field, chosen } = await draw({ selectedSiteIds: [7] });
  // The field shows the chosen name, so this tap opens the list; if it took the site away, [9]
  // would be emitted instead of [7, 9].
  await tap('Harbour');
  await tap('Eastgate');
  await tap('BUTTONS.DONE');
  await tap('Eastgate');
  await tap('Millbrook');
  // Adding Millbrook has emitted nothing yet, because the list is still open.
  expect(chosen).toEqual([[7, 9]]);
  await tap('SITES');
  expect(chosen).toEqual([
    [7, 9],
    [7, 9, 12],
  ]);

  await set({ isReset: true });
  expect(field()).toBe('LABELS.SELECT_SITES');
});

it('chooses one site with one tap, and never all when other sites are offered', async () => {
  const { set, tap, field, chosen } = await draw({ singleSiteSelection: true });
  await set({ availableSites: [{ id: 12, name: 'Millbrook' }] });
  expect(field()).toBe('LABELS.SELECT_SITES');
  await tap('SELECT_SITES');
  await tap('Millbrook');
  expect(chosen).toEqual([[12]]);
});

// In this mode `selectedSiteIds` does not set the choice: its change makes the component read
// `listHomeSiteIds` anew. That is why both inputs are set together.
it('offers as home the sites that the page names, and gives up one that is no longer there', async () => {
  const home = { isHomeSiteEnabled: true, singleSiteSelection: true };
  const { set, tap, field, offered } = await draw({ ...home, selectedSiteIds: [] });
  await tap('SELECT_HOME_SITE');
  expect(offered()).toEqual([]);

  await set({ listHomeSiteIds: [7, 9], selectedSiteIds: [7, 9] });
  expect(offered()).toHaveLength(2);
  await tap('Eastgate');
  expect(field()).toBe('Eastgate');
  // The choice is 9 and only 7 is offered now, so it is cleared.
  await set({ listHomeSiteIds: [7], selectedSiteIds: [7] });
  expect(field()).toBe('LABELS.SELECT_HOME_SITE');
});

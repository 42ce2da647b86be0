/*
 * Renders the search bar with stubbed toasts and a stubbed date chooser, and checks what it
 * reports. One helper opens the bar for every test and merges three of its outputs into a single
 * list, so that their order shows too. The stubs are shared by all tests, so they are reset before
 * each one.
 */
import { TestBed } from '@angular/core/testing';
import { AppConstants } from '../../core/constants/app-constants';
import { Page, Pages } from '../../core/helpers/pages';
import { SharedService } from '../../core/state/shared-service';
import { CommonService } from '../../core/ui/common-service';
import { DateFilterChooser } from '../date-filter-popup/date-filter-chooser';
import { SearchBarComponent } from './search-bar-component';

const { all, custom, lastMonth, lastSixMonth } = AppConstants.filterSelectedOptions;
const june = { from: '06/01/2026', to: '06/30/2026' };
const may = { from: '05/01/2026', to: '05/31/2026' };

const chooser = { chooseOption: vi.fn(), chooseRange: vi.fn() };
const showToast = vi.fn();

/** The bar with those inputs, and all that it emits. */
async function open(inputs: Record<string, unknown>) {
  TestBed.configureTestingModule({
    providers: [
      { provide: CommonService, useValue: { showToast, notifySearchFilterApplied: vi.fn() } },
      { provide: DateFilterChooser, useValue: chooser },
    ],
  });
  const fixture = TestBed.createComponent(SearchBarComponent);
  const bar = fixture.componentInstance;
  const events: unknown[] = [];
  bar.seachAction.subscribe((search) => events.push(search));
  bar.closeSearch.subscribe(() => events.push('closed'));
  bar.closeDateFilter.subscribe((dates) => events.push(dates));
  // Inputs set in one call reach `ngOnChanges` together, so a call counts as one change by the
  // page.
  const set = async (values: Record<string, unknown>) => {
    Object.entries(values).forEach(([name, value]) => fixture.componentRef.setInput(name, value));
    await fixture.whenStable();
  };
  await set(inputs);
  const host = fixture.nativeElement as HTMLElement;
  const tap = async (selector: string) => {
    host.querySelector<HTMLElement>(selector)!.click();
    await fixture.whenStable();
  };
  return { events, host, set, tap };
}

beforeEach(() => vi.resetAllMocks());

it('searches for the text as it stands, with the days that the page gave since the last search', async () => {
  const { events, host, set, tap } = await open({});
  await tap('.opener');
  expect(events).toEqual([]);

  const field = host.querySelector('input')!;
  field.value = ' pump ';
  field.dispatchEvent(new Event('input'));
  field.dispatchEvent(new KeyboardEvent('keydown', { keyCode: AppConstants.enterKeyCode }));
  // New days emit nothing by themselves; they go out with the next tap, which here only submits,
  // as the field is already open.
  await set({ dateRange: june });
  await tap('.opener');
  expect(events.splice(0)).toEqual([
    { text: ' pump ', date: '' },
    { text: ' pump ', date: june },
  ]);

  // Closing forgets the text and the searched days, though the `dateRange` input still holds June.
  // The next tap thus opens an empty field and has nothing to emit.
  await tap('.icon:not(.opener)');
  await tap('.opener');
  expect(events).toEqual(['closed']);
  expect(host.querySelector('input')?.value).toBe('');
});

it.each([
  ['no option', undefined, undefined, [], may],
  ['the option that holds', lastSixMonth, undefined, [], may],
  ['another option', lastMonth, undefined, [{ text: lastMonth }], { from: '', to: '' }],
  ['no range', custom, undefined, [], may],
  ['a range', custom, june, [{ text: custom, dates: june }], june],
])('reports %s from the date chooser', async (_, option, range, expected, kept) => {
  // A copy, because the bar writes into the record and `may` serves several rows.
  const dateRange = { ...may };
  const { events, host, tap } = await open({
    isDateFilter: true,
    selectedDateOptions: lastSixMonth,
    dateRange,
  });
  // With `lastMonth` or `lastThreeMonth` here, the bar would offer the chooser a new empty range,
  // and June would never reach the page's record.
  TestBed.inject(SharedService).selectedDateOptions.set(lastSixMonth);
  const before = host.querySelector('.dates')!.textContent;
  chooser.chooseOption.mockResolvedValue(option);
  chooser.chooseRange.mockResolvedValue(range);
  await tap('.dates');
  const last = option === custom ? chooser.chooseRange : chooser.chooseOption;
  await vi.waitFor(() => expect(last).toHaveBeenCalledOnce());
  // The chooser's call is only the start: a turn of the timer lets the steps behind its promise
  // finish before the events are read.
  await new Promise((resolve) => setTimeout(resolve));
  expect(events).toEqual(expected);
  // Pages rely on the record that they gave.
  expect(dateRange).toEqual(kept);
  expect(host.querySelector('.dates')!.textContent === before).toBe(expected.length === 0);
});

it('opens no chooser over the next page', async () => {
  const { host } = await open({ isDateFilter: true });
  const pages = TestBed.inject(Pages);
  // Clicked directly, as `tap` would wait, and the page has to change while the chooser is still
  // loading.
  host.querySelector<HTMLElement>('.dates')!.click();
  pages.enter(new Page(pages));
  // Without this wait the check would pass merely because the chooser had not loaded yet.
  await import('../date-filter-popup/date-filter-chooser');
  await new Promise((resolve) => setTimeout(resolve));
  expect(chooser.chooseOption).not.toHaveBeenCalled();
});

it('warns of long periods each time the page loads its list anew', async () => {
  const { set } = await open({ selectedDateOptions: lastMonth });
  expect(showToast).not.toHaveBeenCalled();
  await set({ selectedDateOptions: all });
  await set({ searchText: 'pump' });
  // One for the change to `all`, one for the search text alone: the period stayed the same, but
  // any change of inputs counts.
  expect(showToast).toHaveBeenCalledTimes(2);
});

/*
 * Checks when FilterNotice speaks up, with a page whose boxes are set by hand. The list always has
 * more on other days and no search text, so the outcome depends on the kind of work, the chosen
 * days and where the line stands.
 */
import { ElementRef, signal } from '@angular/core';
import { TestBed } from '@angular/core/testing';
import { AppConstants } from '../../core/constants/app-constants';
import { CommonService } from '../../core/ui/common-service';
import { FilterNotice } from './filter-notice';
import { ListFilter } from './list-filter';

const { lastMonth, lastThreeMonth } = AppConstants.filterSelectedOptions;

/**
 * With 16 pixels to the rem the notice takes 104, from 596 down to 700. A line at 620 has its
 * middle at 654 and its bottom at 688, so it would be covered; at 400 it ends above, and at 900
 * its middle is below the foot.
 */
function boxAt(top: number, bottom: number) {
  return () => ({ top, bottom }) as DOMRect;
}

/** The foot of the page's content is at 700, and its text has the usual size. */
it.each([
  ['open work is hidden', true, true, lastMonth, 400],
  ['the line that says so is far below', true, true, lastMonth, 900],
  ['the notice would lie over that line', false, true, lastMonth, 620],
  ['only what was finished long ago is hidden', false, false, lastMonth, 400],
  ['finished work is hidden by days that were chosen', true, false, lastThreeMonth, 400],
])('when %s, a notice comes: %s', (_, isTold, isOfOpenWork, days, lineTop) => {
  // Never attached to the document, so it has no layout of its own to measure.
  const page = document.createElement('div');
  page.innerHTML = '<ion-content><app-other-days></app-other-days></ion-content>';
  page.querySelector('ion-content')!.getBoundingClientRect = boxAt(100, 700);
  page.querySelector('app-other-days')!.getBoundingClientRect = boxAt(lineTop, lineTop + 68);
  const notifySearchFilterApplied = vi.fn();
  TestBed.configureTestingModule({
    providers: [
      { provide: CommonService, useValue: { notifySearchFilterApplied } },
      { provide: ElementRef, useValue: new ElementRef(page) },
    ],
  });
  // Both classes call `inject` while they are constructed.
  TestBed.runInInjectionContext(() => {
    const filter = new ListFilter({ selectedDateOptions: 'days', dateRange: 'range' });
    filter.setDates({ text: days });
    new FilterNotice(filter, signal(true), isOfOpenWork).enter();
  });
  // The notice is decided in a render effect, which has not run before this.
  TestBed.tick();
  expect(notifySearchFilterApplied).toHaveBeenLastCalledWith(isTold);
});

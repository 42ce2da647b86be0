/*
 * Checks how visited pages are collected by address and how the last two are worded for the log.
 * Histories run from oldest to newest, so the last entry is the current page.
 */
import { ActivityNames } from '../constants/activity-names';
import { VisitedPage, describeLastPages, withPage } from './page-history';

const page = (title: string, url: string): VisitedPage => ({ data: { title }, url });
const home = page('Home', '/home');
const forms = page('Forms', '/forms');

describe('page history', () => {
  it.each([
    ['nothing', [], ['', '']],
    ['the first page', [home], [ActivityNames.start, 'Home (/home)']],
    ['the last two pages', [page('A', '/a'), home, forms], ['Home (/home)', 'Forms (/forms)']],
  ])('describes %s', (_, history, [previousPage, currentPage]) => {
    expect(describeLastPages(history)).toEqual({ previousPage, currentPage });
  });

  it('keeps the place of a page that comes again, with its newer data', () => {
    // Same address, other title: the entry at index 0 is replaced and the list stays at two pages.
    const again = page('Start', '/home');
    expect(withPage(withPage(withPage([], home), forms), again)).toEqual([again, forms]);
  });
});

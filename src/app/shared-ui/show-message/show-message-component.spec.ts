/*
 * Renders the notice for an empty list and compares its paragraphs with short texts of the test's
 * own. Each row gives the list's data, the user's group and the expected paragraphs; group 3 gets
 * the line about chats as well.
 */
import { TestBed } from '@angular/core/testing';
import { SharedService } from '../../core/state/shared-service';
import type { UserData } from '../../core/state/user-data';
import { TextService } from '../../core/ui/text-service';
import { ShowMessageComponent } from './show-message-component';

// Empty strings count as no search, and a failure outranks the text that was searched for.
it.each([
  [{}, '2', ['empty']],
  [{ search: { text: '', date: '' } }, '3', ['empty', 'chat']],
  [{ search: { text: 'pain' } }, '2', ['no pain']],
  [{ search: { text: '', date: 'today' } }, '2', ['not today']],
  [{ search: { text: 'pain', date: 'today' } }, '3', ['no pain today', 'chat']],
  [{ isFailed: true, search: { text: 'pain' } }, '2', ['failed']],
])('says of the list %o to group %s: %o', async (list, group, expected) => {
  // The placeholders show that the text and the date reach the translation, not just that the
  // right key was picked.
  TestBed.inject(TextService).use({
    MESSAGES: {
      NO_LIST_DATA: 'empty',
      NO_LIST_DATA_SEARCH: 'no {{searchText}}',
      NO_LIST_DATA_SEARCH_DATE: 'not {{searchDate}}',
      NO_LIST_DATA_SEARCH_CRITIRIA: 'no {{searchText}} {{searchDate}}',
      NO_LIST_DATA_START_CHAT: 'chat',
      LIST_NOT_LOADED: 'failed',
    },
  });
  TestBed.inject(SharedService).userData.set({ group } as UserData);
  const fixture = TestBed.createComponent(ShowMessageComponent);
  fixture.componentRef.setInput('messageData', { type: 'forms', ...list });
  await fixture.whenStable();
  const texts = [...(fixture.nativeElement as HTMLElement).querySelectorAll('p')];
  expect(texts.map(({ textContent }) => textContent)).toEqual(expected);
});

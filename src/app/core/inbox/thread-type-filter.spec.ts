/*
 * One table drives the only test: each row gives an address, the stored kinds and the kind of a
 * message, and says whether the message concerns the inbox. Plain objects stand in for the router
 * and the storage.
 */
import { TestBed } from '@angular/core/testing';
import { Router } from '@angular/router';
import { PersistentService } from '../storage/persistent-service';
import { ThreadTypeFilter } from './thread-type-filter';

const inbox = '/message-center/messages/active';

it.each([
  ['the chosen kind', inbox, [2], 'masked', true],
  ['another kind', inbox, [2], 'general', false],
  ['another kind, with an address that has a query', `${inbox}?timestamp=1`, [2], 'general', false],
  ['another kind, on another page', `${inbox}/chat/1001`, [2], 'general', true],
  ['colleagues under their long name', inbox, ['7'], 'staff-staff', true],
  ['colleagues under their short name', inbox, ['7'], 'staff', true],
  ['news of no kind', inbox, [2], undefined, true],
  ['everything without a filter', inbox, [], 'general', true],
  ['everything before the first filter', inbox, undefined, 'general', true],
])('lets through %s', (_, url, chatThreadTypes, chatThreadType, expected) => {
  // A row without kinds makes the storage answer null, as before the first filter; an empty list
  // is stored as it is. The filter has to let everything through in both cases.
  const stored = chatThreadTypes ? { chatThreadTypes } : null;
  TestBed.configureTestingModule({
    providers: [
      { provide: Router, useValue: { url } },
      { provide: PersistentService, useValue: { getPersistentData: () => stored } },
    ],
  });
  const filter = TestBed.inject(ThreadTypeFilter);
  expect(filter.updateInboxOnThreadTypeFilter({ chatThreadType })).toBe(expected);
});

/*
 * Tests `HomeCards` with a stubbed `HomeClient` and with other services cut down to what each case
 * touches. The first case answers requests by hand and follows the list's status through
 * overlapping loads; the second uses requests that never answer, as it looks only at the filter
 * and at what gets stored.
 */
import { TestBed } from '@angular/core/testing';
import { NEVER, Subject } from 'rxjs';
import { AppConstants } from '../../core/constants/app-constants';
import { PersistentService } from '../../core/storage/persistent-service';
import { CommonService } from '../../core/ui/common-service';
import { ThreadStore } from '../../message-center';
import { HomeCards } from './home-cards';
import { HomeClient } from './home-client';
import { mapFormData, type ApplessHomeItem } from './home-items';

it('keeps rows through a silent reload, but shows no empty card before the first answer', async () => {
  const replies: Subject<ApplessHomeItem[]>[] = [];
  // `push` returns the new length, so the first call hands out `replies[0]` and the second
  // `replies[1]`.
  const getDownloadItemData = () => replies[replies.push(new Subject()) - 1];
  TestBed.configureTestingModule({
    providers: [
      HomeCards,
      { provide: HomeClient, useValue: { getDownloadItemData } },
      { provide: CommonService, useValue: {} },
      { provide: PersistentService, useValue: {} },
      { provide: ThreadStore, useValue: {} },
    ],
  });
  const cards = TestBed.inject(HomeCards);
  const list = cards.lists.downloadItems;
  void cards.loadData('downloadItems');
  // Silent, but the first request is still open, so it has to run as a full load and leave the
  // status at 'loading'.
  const silent = cards.loadData('downloadItems', true);
  expect(list.status()).toBe('loading');

  replies[1].next([mapFormData({ formName: 'Weekly check' }, 'downloadForm', 0)]);
  await silent;
  // One answer is in by now, so this silent call may keep the row while it waits.
  void cards.loadData('downloadItems', true);
  expect([list.status(), list.rows().length]).toEqual(['refreshing', 1]);
});

it('shows all that is to do, and leaves the dates of the archived messages alone', () => {
  const client = { getWorklistItems: () => NEVER, getDownloadItemData: () => NEVER };
  const setPersistentData = vi.fn();
  TestBed.configureTestingModule({
    providers: [
      HomeCards,
      { provide: HomeClient, useValue: client },
      { provide: CommonService, useValue: {} },
      { provide: PersistentService, useValue: { setPersistentData } },
      { provide: ThreadStore, useValue: { fetchAllMessages: () => NEVER } },
    ],
  });
  const cards = TestBed.inject(HomeCards);
  cards.showAllDays();
  expect(cards.filter().selectedDateOptions).toBe(AppConstants.filterSelectedOptions.all);
  // `loadFilterData` is the method that writes these dates; `showAllDays` must not go through it.
  expect(setPersistentData).not.toHaveBeenCalled();
});

/*
 * Checks that refreshes which come during a request are merged into a single further request, sent
 * once the awaited answer is in. Each call of the stubbed `getVisits` leaves a subject behind that
 * the test answers by hand, so it controls the order of requests and answers.
 */
import { TestBed } from '@angular/core/testing';
import { Subject } from 'rxjs';
import { TimeZones } from '../../core/server-config/time-zones';
import { SharedService } from '../../core/state/shared-service';
import { TenantSettings } from '../../core/state/tenant-settings';
import { PersistentService } from '../../core/storage/persistent-service';
import { CommonService } from '../../core/ui/common-service';
import { Failures } from '../../core/ui/failures';
import { VisitScheduleService } from '../visit-schedule-service';
import { VisitList } from './visit-list';

it('asks again for news that came while an answer was on its way', async () => {
  const answers: Subject<unknown>[] = [];
  const getVisits = () => {
    const answer = new Subject<unknown>();
    answers.push(answer);
    return answer;
  };
  TestBed.configureTestingModule({
    providers: [
      VisitList,
      { provide: CommonService, useValue: { notifySearchFilterApplied: vi.fn() } },
      { provide: Failures, useValue: {} },
      { provide: PersistentService, useValue: { getPersistentData: () => null } },
      { provide: SharedService, useValue: { userData: () => ({}) } },
      { provide: TenantSettings, useValue: { getConfigValue: vi.fn(), getSites: () => [] } },
      {
        provide: TimeZones,
        useValue: { timeZones: () => [], getAllTimeZones: () => new Subject() },
      },
      { provide: VisitScheduleService, useValue: { getVisits } },
    ],
  });
  const list = TestBed.inject(VisitList);
  // Answers the latest request. Completing it matters as much as the data: only a closed
  // subscription lets the list send the request that it held back.
  const answer = (id: string) => {
    const [last] = answers.slice(-1);
    last.next({ success: true, data: [{ id }] });
    last.complete();
  };
  const shown = () => list.items()?.map(({ eventId }) => eventId);
  const days = { startIntervalTime: '2027-03-01', endIntervalTime: '2027-03-31' };
  // Sends the first request. Before it, `refresh` would return at once, as nothing has been asked
  // for yet.
  await list.showDays(days as Parameters<typeof list.showDays>[0]);

  list.refresh();
  answer('older');
  expect(answers).toHaveLength(2);
  // Two refreshes during the second request lead to one more, so three in all.
  list.refresh();
  list.refresh();
  answer('old');
  answer('new');
  expect(shown()).toEqual(['new']);
  expect(answers).toHaveLength(3);
});

/*
 * Plays a start during which the visit moves to the next day while the question is open. The
 * services around `VisitClock` are stubs, and the store stub hands out the variable that the
 * question changes. The start may be recorded only after the question for the new day was answered
 * too.
 */
import { TestBed } from '@angular/core/testing';
import { of } from 'rxjs';
import { SharedService } from '../../../core/state/shared-service';
import { DeviceLocation } from '../../../core/state/device-location';
import { TextService } from '../../../core/ui/text-service';
import { VisitScheduleService } from '../../../schedule-center';
import { opened } from '../rules/testing';
import { ActionRunner } from './action-runner';
import { SectionScroller } from './section-scroller';
import { VisitClock } from './visit-clock';
import { VisitLoader } from './visit-loader';
import { VisitRefresh } from './visit-refresh';
import { VisitStore } from './visit-store';

it('asks again before a start if the visit was moved while the question was open', async () => {
  const on = (day: string) => opened({ startAt: day, endAt: day }).stored;
  let stored = on('2027-03-18');
  const asked: string[] = [];
  const startStopVisit = vi.fn(() => of({ success: true }));
  // The signal is never aborted, so the start isn't given up as if somebody had left the page.
  const runner = {
    stay: new AbortController().signal,
    run: (action: () => Promise<void>) => action(),
    withOverlay: (work: Promise<unknown>) => work,
    tell: vi.fn(),
    ask: ({ message }: { message: string }) => {
      asked.push(message);
      // Fails if a start was sent before the question was answered.
      expect(startStopVisit).not.toHaveBeenCalled();
      // Each answer sets the same day, which ends the repetition: the first question names the
      // 18th, the second the 19th, and the third look finds the text just confirmed and goes on.
      stored = on('2027-03-19');
      return Promise.resolve(true);
    },
  };
  TestBed.configureTestingModule({
    providers: [
      VisitClock,
      { provide: ActionRunner, useValue: runner },
      { provide: DeviceLocation, useValue: { getLatLong: () => Promise.reject(new Error()) } },
      { provide: SectionScroller, useValue: {} },
      { provide: SharedService, useValue: { userData: () => ({ userId: '34' }) } },
      {
        provide: TextService,
        useValue: { translate: (key: string, values?: { date: string }) => values?.date ?? key },
      },
      { provide: VisitLoader, useValue: { getVisitDetails: vi.fn() } },
      { provide: VisitRefresh, useValue: { catchUp: () => Promise.resolve([]) } },
      { provide: VisitScheduleService, useValue: { startStopVisit } },
      {
        provide: VisitStore,
        useValue: { stored: () => stored, rights: () => ({ canEditOperationalFields: true }) },
      },
    ],
  });
  await TestBed.inject(VisitClock).startVisit();
  // The translation stub returns just the date, so the list shows which day each question named.
  expect(asked).toEqual(['03/18/2027', '03/19/2027']);
  // The position is refused in this test, yet the time is recorded, and once despite two answers.
  expect(startStopVisit).toHaveBeenCalledOnce();
});

import { Service, inject } from '@angular/core';
import { Failures } from '../core/ui/failures';
import { injectLatestRecord } from './latest-record';
import { dayQuery } from './rules/visit-days';
import { wallOf } from './rules/visit-time';
import { repeats } from './view/view-rules';
import { VisitScheduleService } from './visit-schedule-service';
import type { VisitListItem, VisitRecord } from './visit.records';

/** One visit of a series, by its times in its own zone. */
interface SeriesDay {
  startDate: string;
  endDate: string;
  /** It may have got a record of its own, as long as it has kept its times. */
  mayBeDetached?: boolean;
}

/** Asks the server what a visit is like now, for whoever is about to change it. */
@Service()
export class LatestVisit {
  private readonly failures = inject(Failures);
  private readonly readBeforeSave = injectLatestRecord('ERROR_MESSAGES.VISIT_NOT_CHECKED');
  private readonly readAfterSave = injectLatestRecord();
  private readonly service = inject(VisitScheduleService);

  /**
   * The record as it is now. 'gone' if the visit was deleted or isn't the user's any more, and nothing
   * if the server can't be asked; the user has been told of both.
   */
  async fetch(visitKey: string, day?: SeriesDay): Promise<VisitRecord | 'gone' | undefined> {
    const found = await this.find(visitKey, day, this.readBeforeSave);
    if (found !== 'gone' && found !== 'moved') return found;
    const text = found === 'gone' ? 'MESSAGES.VISIT_IS_GONE' : 'MESSAGES.VISIT_DAY_HAS_CHANGED';
    this.failures.show(text);
    return 'gone';
  }

  /** The same for whoever has saved it. What has become of the visit is theirs to tell. */
  async find(
    visitKey: string,
    day: SeriesDay | undefined,
    read = this.readAfterSave,
  ): Promise<VisitRecord | 'gone' | 'moved' | undefined> {
    const record = await read(this.service.getVisits({}, visitKey));
    if (!record || record === 'gone' || !day || !repeats(record)) return record;
    const visits = await this.failures.answerOf(
      this.service.getVisits(dayQuery(record, day.startDate)),
    );
    if (!visits) return undefined;
    const isSameDay = (visit: VisitListItem) =>
      wallOf(visit.startDate) === wallOf(day.startDate) &&
      wallOf(visit.endDate) === wallOf(day.endDate) &&
      (visit.visitKey === visitKey || !!day.mayBeDetached);
    // Without a list nothing speaks against the day.
    return !Array.isArray(visits.data) || visits.data.some(isSameDay) ? record : 'moved';
  }
}

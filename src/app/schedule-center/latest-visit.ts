import { Service, inject } from '@angular/core';
import { isSameId } from '../core/helpers/ids';
import { Failures } from '../core/ui/failures';
import { injectLatestRecord } from './latest-record';
import { dayQuery } from './rules/visit-days';
import { wallOf, wallText } from './rules/visit-time';
import { daysToCome, repeats } from './view/view-rules';
import { VisitScheduleService } from './visit-schedule-service';
import type { VisitRecord } from './visit.records';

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
    return record && record !== 'gone' && day ? this.onDay({ ...record, visitKey }, day) : record;
  }

  /** What the server has of one day of a series: by its first change, that gets a record of its own. */
  async onDay(series: VisitRecord, day: SeriesDay): Promise<VisitRecord | 'moved' | undefined> {
    if (!repeats(series)) return series;
    const visits = await this.failures.answerOf(
      this.service.getVisits(dayQuery(series, day.startDate)),
    );
    // Without a list nothing speaks against the day.
    if (!visits || !Array.isArray(visits.data)) return visits && series;
    const sameDay = visits.data.filter(
      (visit) =>
        wallOf(visit.startDate) === wallOf(day.startDate) &&
        wallOf(visit.endDate) === wallOf(day.endDate),
    );
    if (sameDay.some(({ visitKey }) => visitKey === series.visitKey)) return series;
    for (const { visitKey } of day.mayBeDetached ? sameDay : []) {
      const own = await this.readAfterSave(this.service.getVisits({}, visitKey));
      const isSame = own && own !== 'gone' && isSameId(own.patientId, series.patientId);
      if (isSame && !repeats(own)) return { ...own, visitKey };
    }
    return 'moved';
  }

  /** The starts of the visits to come of a series, as wall times. The rule doesn't know what was deleted. */
  async daysToCome(series: VisitRecord): Promise<number[]> {
    const byRule = daysToCome(series);
    if (!byRule.length) return [];
    const [first, last] = [byRule[0], byRule[byRule.length - 1]].map(wallText);
    const visits = await this.failures.answerOf(
      this.service.getVisits(dayQuery(series, first, last)),
    );
    if (!Array.isArray(visits?.data)) return byRule;
    return visits.data
      .filter(({ visitKey }) => visitKey === series.visitKey)
      .map(({ startDate }) => wallOf(startDate))
      .filter((start) => start >= byRule[0]);
  }
}

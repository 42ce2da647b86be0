import { Injectable, inject } from '@angular/core';
import { changedFields } from '../../../core/helpers/merge-record';
import { isSameRecord } from '../../../core/helpers/objects';
import { ConcurrentChanges } from '../../../core/ui/concurrent-changes';
import { TextService } from '../../../core/ui/text-service';
import {
  LatestVisit,
  type VisitRecord,
  isReviewCompleted,
  staffStatusOf,
  visitNews,
} from '../../../schedule-center';
import { fieldNames } from '../rules/field-names';
import type { Intent } from '../rules/outcome';
import { recordToForm } from '../rules/record-to-form';
import { isEditSeriesMode } from '../rules/series';
import type { StoredVisit, VisitForm } from '../rules/visit-form';
import { wireSpan } from '../rules/visit-info';
import { ActionRunner } from './action-runner';
import { VisitLoader } from './visit-loader';
import { VisitStore } from './visit-store';

/** Keeps the page from undoing what others have done to the visit since it was loaded. */
@Injectable()
export class VisitRefresh {
  private readonly concurrent = inject(ConcurrentChanges);
  private readonly latest = inject(LatestVisit);
  private readonly loader = inject(VisitLoader);
  private readonly runner = inject(ActionRunner);
  private readonly store = inject(VisitStore);
  private readonly texts = inject(TextService);

  /**
   * Brings the page up to date, but for the user's own input, and answers with what has happened to the
   * visit. Nothing if nothing can be sent; the user has been told why.
   * @param day up to which the series must still go on. If others have ended it before, its visits from
   * then on may have a series of their own, and this one would get them back.
   */
  async catchUp(day = ''): Promise<readonly string[] | undefined> {
    const before = this.store.stored();
    if (!before) return [];
    const { stay } = this.runner;
    const { visitKey } = before.record;
    const found =
      (await this.ownDay(before)) ?? (await this.latest.fetch(visitKey, openedDay(before)));
    if (!found || stay.aborted) return undefined;
    const isCutOff =
      found !== 'gone' && day <= before.form.seriesEndDate && day > endOf(found, before);
    if (isCutOff) this.runner.tell('MESSAGES.VISIT_DAY_HAS_CHANGED');
    if (found === 'gone' || isCutOff) {
      // What has been typed can still be copied.
      if (!this.store.hasChanges()) await this.runner.backToCalendar();
      return undefined;
    }
    const record = { ...found, visitKey: found.visitKey || visitKey };
    if (isSameRecord(record, before.record)) return [];
    this.loader.take(record);
    return visitNews(before.record, record, (key, params) => this.texts.translate(key, params));
  }

  /** A day that has left its series because an earlier try got through, though no answer came. */
  private async ownDay(stored: StoredVisit): Promise<VisitRecord | undefined> {
    const { record } = stored;
    const [{ sent }, day] = [this.store, openedDay(stored)];
    if (!sent || !day || (await this.latest.find(record.visitKey, day)) !== 'moved')
      return undefined;
    const asSent = {
      ...record,
      siteId: String(sent.siteName),
      patientId: sent.patientID,
      visitType: sent.visitationType,
      eventVisitTitle: sent.visitTitle,
      locationTimeZone: sent.timeZone,
    };
    const { startAt: startDate, endAt: endDate } = wireSpan(sent);
    const found = await this.latest.onDay(asSent, { startDate, endDate, mayBeDetached: true });
    return found === 'moved' ? undefined : found;
  }

  /**
   * Whether the server has done it before, and the answer was lost: it refuses to delete or to complete
   * a visit once more.
   */
  async isDone(intent: Intent, sent?: VisitForm): Promise<boolean> {
    const stored = this.store.stored();
    if (!stored) return false;
    const found = await this.latest.find(stored.record.visitKey, openedDay(stored));
    // By its first change, a day of a series gets a record of its own.
    if (found === 'moved') return true;
    if (found === 'gone') return intent === 'delete';
    if (!found || intent === 'delete') return false;
    if (intent === 'review') return isReviewCompleted(found);
    const status = sent?.staffPartnerVisitStatus;
    return status !== stored.form.staffPartnerVisitStatus && status === staffStatusOf(found);
  }

  /** True if the form may be sent, over what others have done where the user says so. */
  async maySave(): Promise<boolean> {
    const news = await this.catchUp(this.store.form().revised?.startDate);
    if (!news) return false;
    if (news.length && !this.store.rights().shouldAllowVisitEditing) {
      this.runner.tell(...news);
      return false;
    }
    const lines = [...news, ...this.describe(this.store.undone(), news)];
    if (lines.length && !(await this.concurrent.maySave(lines))) return false;
    this.store.overrule();
    return true;
  }

  /** What the visit has now where others have changed it, for a decision about the whole. */
  changedLines(before: StoredVisit, news: readonly string[]): string[] {
    const latest = this.store.stored() ?? before;
    return this.describe(changedFields(before.form, latest.form), news);
  }

  private describe(fields: readonly (keyof VisitForm)[], news: readonly string[]): string[] {
    const latest = this.store.stored()?.form;
    if (!latest) return [];
    const told = fields.filter((field) => !news.length || field !== 'staffPartnerVisitStatus');
    return this.concurrent.describe(told, latest, fieldNames);
  }
}

function endOf(record: VisitRecord, { opened, editType }: StoredVisit): string {
  return recordToForm(record, opened, editType).seriesEndDate;
}

/** One day of a series may have got a record of its own, of which that of the series doesn't tell. */
function openedDay(stored: StoredVisit) {
  const { opened, form } = stored;
  return form.recurrence && !isEditSeriesMode(stored) ? opened : undefined;
}

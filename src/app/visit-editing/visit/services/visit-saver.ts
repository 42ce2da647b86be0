import { Injectable, inject } from '@angular/core';
import { AppConstants } from '../../../core/constants/app-constants';
import { VisitScheduleConstants } from '../../../core/constants/visit-schedule-constants';
import { isPresent } from '../../../core/helpers/blank';
import { SharedService } from '../../../core/state/shared-service';
import { Failures } from '../../../core/ui/failures';
import { shownDate } from '../../../core/helpers/day-and-time';
import { TextService } from '../../../core/ui/text-service';
import { type SavedVisit, VisitScheduleService, siteZone } from '../../../schedule-center';
import type { Outcome } from '../rules/outcome';
import { checkInZone } from '../rules/overlap';
import type { SavePlan, VisitAvailabilityCheck } from '../rules/save-plan';
import type { VisitInfo } from '../rules/visit-info';
import { answerOrNothing } from '../../answer-or-nothing';
import { ActionRunner } from './action-runner';
import { type PendingFiles, uploadFor } from './visit-attachments';
import { VisitStore } from './visit-store';

type Plan<Kind> = Extract<SavePlan, { kind: Kind }>;

const outcomeOf = (reply: SavedVisit | undefined): Outcome => ({
  success: !!reply?.success,
  details: [reply?.data?.error?.message],
});

/** Sends what a plan says, then the files. It never rejects. */
@Injectable()
export class VisitSaver {
  private readonly failures = inject(Failures);
  private readonly runner = inject(ActionRunner);
  private readonly service = inject(VisitScheduleService);
  private readonly shared = inject(SharedService);
  private readonly store = inject(VisitStore);
  private readonly texts = inject(TextService);

  /** The new half of a split whose old half could not be ended. A retry must not create it again. */
  private newSeries?: { reply: SavedVisit; sent: string };

  get hasUnfinishedSplit(): boolean {
    return !!this.newSeries;
  }

  /** The checks that found another visit; nothing when one of them failed. */
  async findOverlaps(checks: readonly VisitAvailabilityCheck[]) {
    const { timeZone } = this.store.form();
    const firstZone = this.store.stored()?.form.timeZone ?? siteZone(this.shared.userData());
    const replies = await Promise.all(
      checks
        .map((check) => checkInZone(check, timeZone, firstZone))
        .map((check) => this.failures.answerOf(this.service.checkVisitAvailability(check))),
    );
    if (replies.includes(undefined)) return undefined;
    return checks.flatMap((check, place) => {
      const reply = replies[place];
      const [visitKey] = [reply?.data?.visit_key].flat();
      const saysSo = reply?.status?.message === VisitScheduleConstants.scheduleExist;
      return reply?.success && (saysSo || isPresent(visitKey)) ? [{ check, visitKey }] : [];
    });
  }

  /** @param files as they are now: when the answer comes, the page may show another visit's. */
  manageVisit(plan: SavePlan, files: PendingFiles): Promise<Outcome> {
    switch (plan.kind) {
      case 'create':
        return this.create(plan, files);
      case 'update':
        return this.put(plan.info).then((reply) =>
          this.withUploads(outcomeOf(reply), [reply], files),
        );
      case 'split':
        return this.split(plan, files);
    }
  }

  /** A change of the stored visit that takes no files along. */
  async send(body: object): Promise<Outcome> {
    return outcomeOf(await this.put(body));
  }

  private async create({ visits }: Plan<'create'>, files: PendingFiles): Promise<Outcome> {
    const { stay } = this.runner;
    const replies = await Promise.all(
      visits.map(({ info }) => answerOrNothing(this.service.manageVisit(info))),
    );
    const failedDates = visits.filter((_, at) => !replies[at]?.success).map(({ date }) => date);
    const outcome = outcomeOf(replies.find((reply) => !reply?.success));
    if (!failedDates.length) return this.withUploads({ success: true }, replies, files);
    if (failedDates.length === visits.length) return outcome;

    // Trying again must not create the others twice. By now the page may be about another visit.
    const isSaved = (date: string) =>
      visits.some((visit) => visit.date === date) && !failedDates.includes(date);
    const datesLeft = stay.aborted
      ? failedDates
      : this.store.form().multipleDates.filter((date) => !isSaved(date));
    if (!stay.aborted) this.store.set({ multipleDates: datesLeft });
    const dates = datesLeft.map(shownDate).join(', ');
    const left = this.texts.translate('ERROR_MESSAGES.VISIT_DATES_LEFT', { dates });
    const details = [...(outcome.details ?? []), left];
    return this.withUploads({ ...outcome, details }, replies, files);
  }

  /** The new series first: if that fails, the old one still holds all future visits. */
  private async split(
    { newSeries, oldSeries }: Plan<'split'>,
    files: PendingFiles,
  ): Promise<Outcome> {
    const created = await this.saveNewSeries(newSeries);
    if (!created?.success) return outcomeOf(created);

    const ended = await this.put(oldSeries);
    if (!ended?.success) {
      const reason = ended?.data?.error?.message;
      return { success: false, details: [reason, 'ERROR_MESSAGES.VISIT_OLD_SERIES_NOT_ENDED'] };
    }
    // The old series hands its files on to the new one, but never to another patient's.
    const holder = newSeries.patientId === oldSeries.patientId ? ended : this.newSeries?.reply;
    const outcome = await this.withUploads({ success: true }, [holder], files);
    const newSeriesId = this.newSeries?.reply.data?.visitId;
    if (isPresent(newSeriesId)) {
      const oldSeriesId = Number(this.store.stored()?.record.id);
      const link = { newSeriesId, oldSeriesEndDate: oldSeries.until, oldSeriesId };
      await answerOrNothing(this.service.oldToNewSeries(link));
    }
    return outcome;
  }

  private async saveNewSeries(info: VisitInfo): Promise<SavedVisit | undefined> {
    const sent = JSON.stringify(info);
    const before = this.newSeries;
    if (before?.sent === sent) return before.reply;
    const key = before?.reply.data?.visitKey;
    const reply = await answerOrNothing(
      key
        ? this.service.manageVisitData(key, { ...info, editType: AppConstants.editType.series })
        : this.service.manageVisit(info),
    );
    if (reply?.success) this.newSeries = { reply: before?.reply ?? reply, sent };
    return reply;
  }

  private put(body: object): Promise<SavedVisit | undefined> {
    const visitKey = this.store.stored()?.record.visitKey ?? '';
    return answerOrNothing(this.service.manageVisitData(visitKey, body));
  }

  /** One upload for each visit that was saved. */
  private async withUploads(
    outcome: Outcome,
    saves: readonly (SavedVisit | undefined)[],
    pending: PendingFiles,
  ): Promise<Outcome> {
    const uploads = saves.flatMap((reply) => {
      const visitKey = reply?.success && reply.data?.visitKey;
      return (visitKey && uploadFor(visitKey, pending)) || [];
    });
    const replies = await Promise.all(
      uploads.map((upload) => answerOrNothing(this.service.fileAttach(upload))),
    );
    if (replies.some((reply) => !reply?.success)) return { ...outcome, upload: 'failed' };
    const hasSentFiles = replies.length > 0 && pending.files.length > 0;
    return hasSentFiles ? { ...outcome, upload: 'sent' } : outcome;
  }
}

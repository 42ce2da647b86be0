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
import { answerOrNothing, lostAnswer, replyTo } from '../../answer-or-nothing';
import { NewVisits } from './new-visits';
import { type PendingFiles, uploadFor } from './visit-attachments';
import { VisitStore } from './visit-store';

type Plan<Kind> = Extract<SavePlan, { kind: Kind }>;

const outcomeOf = (reply: SavedVisit | undefined): Outcome => ({
  success: !!reply?.success,
  isUnknown: reply === lostAnswer,
  details: [reply?.data?.error?.message],
});

/** Sends what a plan says, then the files. It never rejects. */
@Injectable()
export class VisitSaver {
  private readonly failures = inject(Failures);
  private readonly newVisits = inject(NewVisits);
  private readonly service = inject(VisitScheduleService);
  private readonly shared = inject(SharedService);
  private readonly store = inject(VisitStore);
  private readonly texts = inject(TextService);

  /** The new half of a split exists, but the old half has not been ended. */
  get hasUnfinishedSplit(): boolean {
    return !!this.store.stored() && this.newVisits.areBegun;
  }

  /** The checks that found another visit; nothing when one of them failed. */
  async findOverlaps(checks: readonly VisitAvailabilityCheck[]) {
    const { timeZone } = this.store.form();
    const firstZone = this.store.stored()?.form.timeZone ?? siteZone(this.shared.userData());
    const earlier = this.newVisits.earlierOf(checks);
    const replies = await Promise.all(
      checks.map((check, place) => {
        const { sent, saved } = earlier[place] ?? {};
        const visitKey = saved?.data?.visitKey ?? check.visitKey;
        const zone = sent?.locationTimezone ?? firstZone;
        const body = { ...checkInZone(check, timeZone, zone), visitKey };
        return this.failures.answerOf(this.service.checkVisitAvailability(body));
      }),
    );
    if (replies.includes(undefined)) return undefined;
    return checks.flatMap((check, place) => {
      const reply = replies[place];
      const [visitKey] = [reply?.data?.visit_key].flat();
      const saysSo = reply?.status?.message === VisitScheduleConstants.scheduleExist;
      return reply?.success && (saysSo || isPresent(visitKey)) ? [{ check, visitKey }] : [];
    });
  }

  manageVisit(plan: SavePlan, files: PendingFiles): Promise<Outcome> {
    switch (plan.kind) {
      case 'create':
        return this.create(plan, files);
      case 'update':
        return this.update(plan, files);
      case 'split':
        return this.split(plan, files);
    }
  }

  /** A change of the stored visit that takes no files along. */
  async send(body: object): Promise<Outcome> {
    return outcomeOf(await this.put(body));
  }

  private async create({ visits }: Plan<'create'>, files: PendingFiles): Promise<Outcome> {
    const replies = await this.newVisits.save(visits.map(({ info }) => info));
    const failures = replies.filter((reply) => !reply?.success);
    if (!failures.length) return this.withUploads({ success: true }, replies, files);
    const outcome = outcomeOf(failures.includes(lostAnswer) ? lostAnswer : failures[0]);
    if (failures.length === visits.length) return outcome;

    // Only the others are left to save.
    this.newVisits.forget(({ saved }) => !!saved && replies.includes(saved));
    const failedDates = visits.filter((_, at) => !replies[at]?.success).map(({ date }) => date);
    this.store.set({ multipleDates: failedDates });
    const dates = failedDates.map(shownDate).join(', ');
    const left = this.texts.translate('ERROR_MESSAGES.VISIT_DATES_LEFT', { dates });
    const details = [...(outcome.details ?? []), left];
    return this.withUploads({ ...outcome, details }, replies, files);
  }

  private async update({ info }: Plan<'update'>, files: PendingFiles): Promise<Outcome> {
    const reply = await this.put(info);
    const isDay = info.editType === AppConstants.editType.single;
    if (isDay && reply === lostAnswer) this.newVisits.lostDay = info;
    return this.withUploads(outcomeOf(reply), [reply], files);
  }

  /** The new series first: if that fails, the old one still holds all future visits. */
  private async split(
    { newSeries, oldSeries }: Plan<'split'>,
    files: PendingFiles,
  ): Promise<Outcome> {
    const [created] = await this.newVisits.save([newSeries]);
    if (!created?.success) return outcomeOf(created);

    const ended = await this.put(oldSeries);
    if (!ended?.success) {
      const reason = ended?.data?.error?.message;
      return { success: false, details: [reason, 'ERROR_MESSAGES.VISIT_OLD_SERIES_NOT_ENDED'] };
    }
    // The old series hands its files on to the new one, but never to another patient's.
    const holder = newSeries.patientId === oldSeries.patientId ? ended : created;
    const outcome = await this.withUploads({ success: true }, [holder], files);
    const newSeriesId = created.data?.visitId;
    if (isPresent(newSeriesId)) {
      const oldSeriesId = Number(this.store.stored()?.record.id);
      const link = { newSeriesId, oldSeriesEndDate: oldSeries.until, oldSeriesId };
      await answerOrNothing(this.service.oldToNewSeries(link));
    }
    return outcome;
  }

  private put(body: object): Promise<SavedVisit | undefined> {
    const visitKey = this.store.stored()?.record.visitKey ?? '';
    return replyTo(this.service.manageVisitData(visitKey, body));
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

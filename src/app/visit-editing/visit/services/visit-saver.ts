import { Injectable, inject } from '@angular/core';
import { AppConstants } from '../../../core/constants/app-constants';
import { VisitScheduleConstants } from '../../../core/constants/visit-schedule-constants';
import { isPresent } from '../../../core/helpers/blank';
import { isSameId } from '../../../core/helpers/ids';
import { haveSameMembers, splitList } from '../../../core/helpers/lists';
import { isSameRecord } from '../../../core/helpers/objects';
import { SharedService } from '../../../core/state/shared-service';
import { Failures } from '../../../core/ui/failures';
import { shownDate } from '../../../core/helpers/day-and-time';
import { TextService } from '../../../core/ui/text-service';
import {
  type SavedVisit,
  type VisitRecord,
  VisitScheduleService,
  dayQuery,
  injectLatestRecord,
  siteZone,
  wallOf,
} from '../../../schedule-center';
import type { Outcome } from '../rules/outcome';
import { checkInZone } from '../rules/overlap';
import { type SavePlan, type VisitAvailabilityCheck, checkOf } from '../rules/save-plan';
import type { VisitInfo } from '../rules/visit-info';
import { answerOrNothing, lostAnswer, replyTo } from '../../answer-or-nothing';
import { type PendingFiles, filesLeft, uploadFor } from './visit-attachments';
import { VisitStore } from './visit-store';

interface NewHalf {
  readonly sent: VisitInfo;
  /** None while nobody knows whether the server has it. */
  readonly saved?: SavedVisit;
  /** Of one that was looked for: its people may have answered meanwhile. */
  readonly record?: VisitRecord;
  /** Its last change got no answer: the server may have that in place of `sent`. */
  readonly isInDoubt?: boolean;
}

type Plan<Kind> = Extract<SavePlan, { kind: Kind }>;

const outcomeOf = (reply: SavedVisit | undefined): Outcome => ({
  success: !!reply?.success,
  isUnknown: reply === lostAnswer,
  details: [reply?.data?.error?.message],
});

/** Whether this is the series that was sent, and not another one at the same time. */
function isAsSent(record: VisitRecord, sent: VisitInfo): boolean {
  const { startAt, startTime, endAt, endTime } = record;
  return (
    isSameId(record.patientId, sent.patientId) &&
    wallOf(startAt, startTime) === wallOf(sent.startAt) &&
    wallOf(endAt, endTime) === wallOf(sent.endAt) &&
    haveSameMembers(splitList(record.staffId), sent.assignedTo)
  );
}

/** Whoever has confirmed it meanwhile isn't asked again, unless the user says otherwise. */
function answersTo({ record, sent }: NewHalf, info: VisitInfo) {
  const isUntouched =
    info.staffConfirmation === sent.staffConfirmation &&
    info.patientConfirmation === sent.patientConfirmation;
  const isSameStaff = haveSameMembers(info.assignedTo, sent.assignedTo);
  return (
    record &&
    isUntouched && {
      ...(isSameStaff && { staffConfirmation: String(record.staffVisitStatusId) }),
      patientConfirmation: String(record.patientVisitStatusId),
    }
  );
}

/** Sends what a plan says, then the files. It never rejects. */
@Injectable()
export class VisitSaver {
  private readonly failures = inject(Failures);
  private readonly readLatest = injectLatestRecord('ERROR_MESSAGES.VISIT_NOT_CHECKED');
  private readonly service = inject(VisitScheduleService);
  private readonly shared = inject(SharedService);
  private readonly store = inject(VisitStore);
  private readonly texts = inject(TextService);

  /** The new half of a split, until the old half has ended. */
  private newHalf?: NewHalf;
  /** The new visits that may be there, though the user hasn't heard of it. */
  private untold: readonly VisitInfo[] = [];

  /**
   * The first day of a new half whose old half may not have ended. Of the patient in the form: for
   * somebody else the series is split anew.
   */
  get unfinishedSplit(): string | undefined {
    const { saved, sent } = this.newHalf ?? {};
    const isOfPatient = sent?.patientId === this.store.form().patientID;
    return saved && isOfPatient ? sent?.startAt.slice(0, 10) : undefined;
  }

  forget(): void {
    this.newHalf = undefined;
    this.untold = [];
  }

  /**
   * Looks for a new half whose answer was lost, so that the next save goes on with it. False if the
   * server can't be asked; the user has been told.
   */
  async findNewHalf(): Promise<boolean> {
    const { sent, saved } = this.newHalf ?? {};
    if (!sent || saved || sent.patientId !== this.store.form().patientID) return true;
    // Its first day may have got a record of its own by now.
    const listed = await this.listLike(sent, sent.until);
    const ofSeries = listed?.filter(({ repeatType }) => repeatType === sent.repeatType) ?? [];
    const keys = new Set(ofSeries.map(({ visitKey }) => visitKey));
    keys.delete(this.store.stored()?.record.visitKey ?? '');
    for (const visitKey of keys) {
      const record = await this.readLatest(this.service.getVisits({}, visitKey));
      if (!record) return false;
      if (record === 'gone' || !isAsSent(record, sent)) continue;
      this.newHalf = {
        sent,
        saved: { success: true, data: { visitKey, visitId: record.id } },
        record,
      };
      break;
    }
    return !!listed;
  }

  /** The patient's visits like this one, on its first day or up to another one. */
  private async listLike(info: VisitInfo, lastDay?: string) {
    const { locationTimezone: locationTimeZone, visitTitle: eventVisitTitle } = info;
    const { patientId, siteId, startAt, visitType } = info;
    const like = { locationTimeZone, siteId, visitType, eventVisitTitle };
    const query = { ...dayQuery(like, startAt, lastDay), patientId };
    const answer = await this.failures.answerOf(this.service.getVisits(query));
    return answer && (answer.data ?? []);
  }

  /**
   * The checks that found another visit, with the patient's visits of earlier tries. Nothing when one of
   * them failed.
   */
  async findOverlaps(checks: readonly VisitAvailabilityCheck[]) {
    const { timeZone } = this.store.form();
    const firstZone = this.store.stored()?.form.timeZone ?? siteZone(this.shared.userData());
    const replies = await Promise.all(
      checks.map((check) => {
        const body = checkInZone(check, timeZone, firstZone);
        return this.failures.answerOf(this.service.checkVisitAvailability(body));
      }),
    );
    const earlier = await this.findUntold();
    if (replies.includes(undefined) || !earlier) return undefined;
    const found = checks.flatMap((check, place) => {
      const reply = replies[place];
      const [visitKey] = [reply?.data?.visit_key].flat();
      const saysSo = reply?.status?.message === VisitScheduleConstants.scheduleExist;
      return reply?.success && (saysSo || isPresent(visitKey)) ? [{ check, visitKey }] : [];
    });
    const keys = earlier.map(({ visitKey }) => visitKey);
    return [...earlier, ...found.filter(({ visitKey = '' }) => !keys.includes(visitKey))];
  }

  /** A check names only one visit, and none at the times of an earlier try. */
  private async findUntold() {
    const { patientID } = this.store.form();
    const own = this.untold.filter(({ patientId }) => patientId === patientID);
    const lists = await Promise.all(
      own.map(async (info) => {
        const listed = await this.listLike(info);
        return listed
          ?.filter(({ startDate }) => wallOf(startDate) === wallOf(info.startAt))
          .map(({ visitKey }) => ({ check: checkOf(info), visitKey, isOwn: true }));
      }),
    );
    if (lists.includes(undefined)) return undefined;
    const found = lists.flatMap((list) => list ?? []);
    return [...new Map(found.map((one) => [one.visitKey, one])).values()];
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
    const replies = await Promise.all(
      visits.map(({ info }) => replyTo(this.service.manageVisit(info))),
    );
    const failures = replies.filter((reply) => !reply?.success);
    // Who doesn't wait for the files hears of none.
    const untold = visits.filter((_, at) => !failures.length || replies[at] === lostAnswer);
    this.untold = [...this.untold, ...untold.map(({ info }) => info)];
    if (!failures.length) return this.withUploads({ success: true }, replies, files);
    const outcome = outcomeOf(failures.includes(lostAnswer) ? lostAnswer : failures[0]);
    if (failures.length === visits.length) return outcome;

    // Trying again must not create the others twice.
    const failedDates = visits.filter((_, at) => !replies[at]?.success).map(({ date }) => date);
    this.store.set({ multipleDates: failedDates });
    const dates = failedDates.map(shownDate).join(', ');
    const left = this.texts.translate('ERROR_MESSAGES.VISIT_DATES_LEFT', { dates });
    const details = [...(outcome.details ?? []), left];
    return this.withUploads({ ...outcome, details }, replies, files);
  }

  private async update({ info }: Plan<'update'>, files: PendingFiles): Promise<Outcome> {
    const reply = await this.put(info);
    return this.withUploads(outcomeOf(reply), [reply], files);
  }

  /** The new series first: if that fails, the old one still holds all future visits. */
  private async split(
    { newSeries, oldSeries }: Plan<'split'>,
    files: PendingFiles,
  ): Promise<Outcome> {
    const created = await this.saveNewHalf(newSeries);
    if (!created?.success) return outcomeOf(created);

    const ended = await this.put(oldSeries);
    if (!ended?.success) {
      const reason = ended?.data?.error?.message;
      return { success: false, details: [reason, 'ERROR_MESSAGES.VISIT_OLD_SERIES_NOT_ENDED'] };
    }
    // The old series hands its files on to the new one, but never to another patient's.
    const holder = newSeries.patientId === oldSeries.patientId ? ended : created;
    // A split that is finished at a second try has not been loaded again, as other visits are.
    const request = this.service.getVisits({}, holder.data?.visitKey ?? '');
    const latest = files.files.length ? await answerOrNothing(request) : undefined;
    const left = { ...files, files: filesLeft(files, latest?.data?.attachment) };
    const outcome = await this.withUploads({ success: true }, [holder], left);
    const newSeriesId = created.data?.visitId;
    if (isPresent(newSeriesId)) {
      const oldSeriesId = Number(this.store.stored()?.record.id);
      const link = { newSeriesId, oldSeriesEndDate: oldSeries.until, oldSeriesId };
      await answerOrNothing(this.service.oldToNewSeries(link));
    }
    return outcome;
  }

  private async saveNewHalf(info: VisitInfo): Promise<SavedVisit | undefined> {
    const before = this.newHalf?.sent.patientId === info.patientId ? this.newHalf : undefined;
    // The server knows a repeat. So what it may have already is sent as it was, and then changed.
    const sent = before?.sent ?? info;
    const created = before?.saved ?? (await replyTo(this.service.manageVisit(sent)));
    const isLost = created === lostAnswer;
    const half = { sent, saved: created, isInDoubt: before?.isInDoubt };
    this.newHalf = created?.success ? half : isLost ? { sent } : undefined;
    if (!created?.success || (!half.isInDoubt && isSameRecord(sent, info))) return created;

    const answers = before && answersTo(before, info);
    const body = { ...info, ...answers, editType: AppConstants.editType.series };
    this.newHalf = { ...half, isInDoubt: true };
    const changed = await replyTo(this.service.manageVisitData(created.data?.visitKey ?? '', body));
    if (!changed?.success) return changed;
    this.newHalf = { sent: info, saved: created };
    return created;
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

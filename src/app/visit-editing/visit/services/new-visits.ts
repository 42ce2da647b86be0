import { Injectable, inject } from '@angular/core';
import { AppConstants } from '../../../core/constants/app-constants';
import { haveSameMembers, splitList } from '../../../core/helpers/lists';
import { isSameRecord } from '../../../core/helpers/objects';
import { Failures } from '../../../core/ui/failures';
import {
  type SavedVisit,
  type VisitRecord,
  VisitScheduleService,
  dayQuery,
  injectLatestRecord,
  isDraft,
  wallOf,
} from '../../../schedule-center';
import { lostAnswer, replyTo } from '../../answer-or-nothing';
import type { VisitInfo } from '../rules/visit-info';

/** A visit that an earlier try has sent. */
interface SentVisit {
  readonly sent: VisitInfo;
  /** None while nobody knows whether the server has it. */
  readonly saved?: SavedVisit;
  /** The answer to its last change was lost: the server may still have what was there before. */
  readonly isInDoubt?: boolean;
  /** Of one that was looked for. */
  readonly record?: VisitRecord;
}

/**
 * Creates visits, and none of them twice. The server knows a new visit only by what is in it, and the
 * user may change that before the next try. So one whose answer was lost is looked for first, and then
 * changed.
 */
@Injectable()
export class NewVisits {
  private readonly failures = inject(Failures);
  private readonly readLatest = injectLatestRecord('ERROR_MESSAGES.VISIT_NOT_CHECKED');
  private readonly service = inject(VisitScheduleService);

  private earlier: readonly SentVisit[] = [];
  /** One day of a series, which gets a record of its own by its first change. */
  lostDay?: VisitInfo;

  get areBegun(): boolean {
    return this.earlier.some(({ saved }) => saved);
  }

  /** What the staff have heard of can't be a draft any more. */
  get wereSent(): boolean {
    return this.earlier.some(({ record }) => record && !isDraft(record));
  }

  forget(isOver: (visit: SentVisit) => boolean = () => true): void {
    this.earlier = this.earlier.filter((visit) => !isOver(visit));
  }

  /** False if the server can't be asked what has become of them. The user has been told. */
  async findLost(): Promise<boolean> {
    const found = await Promise.all(
      this.earlier.map(async (visit) => {
        if (visit.saved) return visit;
        const record = await this.find(visit.sent);
        if (!record || record === 'gone') return record;
        const { id: visitId, visitKey } = record;
        return { ...visit, record, saved: { success: true, data: { visitId, visitKey } } };
      }),
    );
    if (found.includes(undefined)) return false;
    this.earlier = found.filter((visit) => !!visit && visit !== 'gone');
    return true;
  }

  /** The visit of an earlier try that each one goes on with: that of its day, else one left over. */
  earlierOf(visits: readonly Pick<VisitInfo, 'startAt'>[]): (SentVisit | undefined)[] {
    const left = new Set(this.earlier);
    const take = (visit: SentVisit | undefined) => {
      if (visit) left.delete(visit);
      return visit;
    };
    return visits
      .map(({ startAt }) => take([...left].find(({ sent }) => sent.startAt === startAt)))
      .map((visit) => visit ?? take([...left].at(0)));
  }

  save(visits: readonly VisitInfo[]): Promise<(SavedVisit | undefined)[]> {
    const earlier = this.earlierOf(visits);
    return Promise.all(visits.map((info, at) => this.saveOne(info, earlier[at])));
  }

  private async saveOne(info: VisitInfo, before?: SentVisit): Promise<SavedVisit | undefined> {
    const known = before?.saved;
    if (known && !before.isInDoubt && isSameRecord(before.sent, info)) return known;
    const key = known?.data?.visitKey;
    const reply = await replyTo(
      key
        ? this.service.manageVisitData(key, {
            ...info,
            ...(before && answersTo(before, info)),
            editType: AppConstants.editType.series,
          })
        : this.service.manageVisit(info),
    );
    const isLost = reply === lostAnswer;
    if (!reply?.success && !isLost) return reply;
    const saved = known ?? (isLost ? undefined : reply);
    this.earlier = [
      ...this.earlier.filter((visit) => visit !== before),
      { ...before, sent: info, saved, isInDoubt: isLost },
    ];
    return isLost ? reply : saved;
  }

  /** 'gone' if the server doesn't have it. */
  async find(sent: VisitInfo): Promise<VisitRecord | 'gone' | undefined> {
    const { locationTimezone: locationTimeZone, siteId, visitType, visitTitle, patientId } = sent;
    const like = { locationTimeZone, siteId, visitType, eventVisitTitle: visitTitle };
    const query = { ...dayQuery(like, sent.startAt), patientId };
    const answer = await this.failures.answerOf(this.service.getVisits(query));
    if (!answer) return undefined;
    for (const { startDate, visitKey } of answer.data ?? []) {
      if (wallOf(startDate) !== wallOf(sent.startAt)) continue;
      const record = await this.readLatest(this.service.getVisits({}, visitKey));
      if (!record) return undefined;
      if (record !== 'gone' && isAsSent(record, sent)) return { ...record, visitKey };
    }
    return 'gone';
  }
}

/** Whether this is the visit, and not another one at the same time. */
function isAsSent(record: VisitRecord, sent: VisitInfo): boolean {
  const [start, end] = [
    wallOf(record.startAt, record.startTime),
    wallOf(record.endAt, record.endTime),
  ];
  return (
    start === wallOf(sent.startAt) &&
    end === wallOf(sent.endAt) &&
    record.repeatType === sent.repeatType &&
    haveSameMembers(splitList(record.staffId), sent.assignedTo) &&
    [
      [record.eventVisitTitle, sent.visitTitle],
      [record.visitationDetails, sent.visitationDetails],
      [record.additionalDetails, sent.additionalDetails],
    ].every(([stored, typed]) => (stored ?? '').trim() === typed.trim())
  );
}

/** Whoever has confirmed the visit meanwhile isn't asked again, unless the user says otherwise. */
function answersTo({ record, sent }: SentVisit, info: VisitInfo) {
  const { staffConfirmation, patientConfirmation } = info;
  const isUntouched =
    staffConfirmation === sent.staffConfirmation &&
    patientConfirmation === sent.patientConfirmation;
  return (
    record &&
    isUntouched && {
      staffConfirmation: String(record.staffVisitStatusId),
      patientConfirmation: String(record.patientVisitStatusId),
    }
  );
}

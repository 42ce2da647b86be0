import { AppConstants } from '../../../core/constants/app-constants';
import { StaffStatus } from '../../../core/constants/visit-schedule-constants';
import { isDraft } from '../../../schedule-center';
import { spanOn } from '../../timing/span';
import { isEditSeriesMode, onRevisedChange, splitAt } from './series';
import { needsStaffReason } from './statuses';
import {
  type StoredVisit,
  type VisitContext,
  type VisitForm,
  type VisitSettings,
  isSubcontractedWithOrganization,
  repeats,
} from './visit-form';
import { type Schedule, type VisitInfo, visitDataController, wireSpan } from './visit-info';

export type VisitUpdate = VisitInfo & {
  editType: number;
  previousStartAt?: string;
  previousEndAt?: string;
};

export type SavePlan =
  | { kind: 'create'; visits: { date: string; info: VisitInfo }[] }
  | { kind: 'update'; info: VisitUpdate }
  | { kind: 'split'; newSeries: VisitInfo; oldSeries: VisitUpdate };

export interface SaveChoice {
  readonly isDraft: boolean;
  /** In place of the scope with which the page was opened. */
  readonly editType?: number;
  /** The day from which on a series that hasn't begun is to change; all of it without one. */
  readonly from?: string;
}

const { single, series } = AppConstants.editType;

function ownSchedule(form: VisitForm): Schedule {
  return { span: form, ...(repeats(form) && { repeat: form.repeat, until: form.endOn }) };
}

function seriesSchedule(form: VisitForm, until = form.seriesEndDate): Schedule {
  return { span: spanOn(form.seriesStartDate, form), repeat: form.repeat, until };
}

/** The requests that save the form. */
export function planSave(form: VisitForm, context: VisitContext, choice: SaveChoice): SavePlan {
  const { settings } = context;
  const infoOf = (values: VisitForm, schedule: Schedule) =>
    visitDataController(values, schedule, settings, choice.isDraft);

  if (!context.stored) {
    const dates = form.showMultipleDatesSelection ? form.multipleDates : [form.startDate];
    const visits = dates.map((date) => ({
      date,
      info: infoOf(form, { ...ownSchedule(form), span: spanOn(date, form) }),
    }));
    return { kind: 'create', visits };
  }

  const stored = { ...context.stored, editType: choice.editType ?? context.stored.editType };
  if (!stored.form.recurrence) {
    return { kind: 'update', info: { ...infoOf(form, ownSchedule(form)), editType: series } };
  }
  if (stored.editType === single) {
    const { startAt: previousStartAt, endAt: previousEndAt } = wireSpan(stored.form);
    const info = infoOf(form, { span: form });
    return { kind: 'update', info: { ...info, editType: single, previousStartAt, previousEndAt } };
  }

  const whole = choice.from
    ? splitAt(form, choice.from)
    : onRevisedChange(form, { ...context, stored });
  const { revised } = whole;
  if (!revised) {
    return { kind: 'update', info: { ...infoOf(whole, seriesSchedule(whole)), editType: series } };
  }
  return {
    kind: 'split',
    newSeries: infoOf(whole, { span: revised, repeat: whole.repeat, until: revised.until }),
    oldSeries: oldSeriesOf(whole, stored, settings),
  };
}

/** What stays of a split series keeps all that is stored: the changes are the new series'. */
function oldSeriesOf(
  { seriesEndDate }: VisitForm,
  stored: StoredVisit,
  settings: VisitSettings,
): VisitUpdate {
  const { record, form: loaded } = stored;
  return {
    ...shortenedSeries(stored, seriesEndDate, settings),
    assignedTo: record.assignedToUserId ? [record.assignedToUserId] : [],
    isSubcontracted: loaded.subcontracted,
    organization: loaded.organization,
  };
}

/** The stored values with another last day: unsaved edits don't go along. */
export function shortenedSeries(
  { record, form }: StoredVisit,
  until: string,
  settings: VisitSettings,
): VisitUpdate {
  const info = visitDataController(form, seriesSchedule(form, until), settings, isDraft(record));
  return { ...info, editType: series };
}

export type VisitAvailabilityCheck = ReturnType<typeof checkOf>;

export function checkOf(info: VisitInfo, visitKey?: string) {
  const { startAt, endAt, until, repeatType, repeatDays, repeatInterval, repeatMonthType } = info;
  return {
    ...{ startAt, endAt, until, repeatType, repeatDays, repeatInterval, repeatMonthType },
    patientId: info.patientId,
    staffId: info.assignedTo.join(', '),
    ...(visitKey !== undefined && { visitKey }),
  };
}

/** What is checked for overlaps is what will be saved; nothing where nobody of ours will come any more. */
export function planChecks(form: VisitForm, context: VisitContext): VisitAvailabilityCheck[] {
  const isOutsideWork = !form.assignees.length && isSubcontractedWithOrganization(form);
  const { staffPartnerVisitStatus: status } = form;
  if (isOutsideWork || needsStaffReason(status) || status === StaffStatus.completed) return [];
  const plan = planSave(form, context, { isDraft: false });
  const visitKey = context.stored?.record.visitKey;
  if (plan.kind === 'create') return plan.visits.map(({ info }) => checkOf(info, visitKey));
  return [checkOf(plan.kind === 'split' ? plan.newSeries : plan.info, visitKey)];
}

/** The body of a delete or a review, which name the visit as it is stored. */
export function actionBody(action: string, stored: StoredVisit) {
  const editType = stored.form.recurrence && !isEditSeriesMode(stored) ? single : series;
  return { action, editType, ...wireSpan(stored.form) };
}

import { AppConstants } from '../../../core/constants/app-constants';
import { toIsoDateTime } from '../../../core/helpers/dates';
import {
  type Cadence,
  type RepeatRule,
  noRepeat,
  readRepeatRule,
  wallOf,
  zoneConverter,
} from '../../../schedule-center';
import { moveFirstDate, withCadence } from '../../timing/repeat-rule';
import {
  type Moment,
  type Span,
  addDays,
  endWall,
  later,
  momentOf,
  movedTo,
  nextHourSlot,
  spanBetween,
  spanFrom,
  spanOn,
  startWall,
} from '../../timing/span';
import type { AvailabilityFormState, AvailabilityRecord } from '../availability.records';

export interface AvailabilityForm extends Span {
  /** Own or other staff's. */
  readonly type: number;
  readonly availabilityType: string;
  readonly staffName: string;
  readonly staffId: string;
  readonly timezone: string;
  readonly rule: RepeatRule;
  readonly repeatUntil: string;
  readonly nonAvailReason: string;
  /** The daily rule that waits until the end is on the day of the start again. */
  readonly setAside?: Pick<AvailabilityForm, 'rule' | 'repeatUntil'>;
}

/** What an update has to know of the stored availability, in whose own zone the span is. */
export interface Edited {
  readonly key: string;
  readonly repeats: boolean;
  readonly occurrence: Span;
}

const dayMs = 86_400_000;
const [available, unavailable] = AppConstants.availabilityTypes;

export const isRepeating = ({ rule }: AvailabilityForm) => rule.cadence !== AppConstants.none;

export const needsReason = (form: AvailabilityForm) => form.availabilityType === unavailable.value;

export const isForOtherStaff = ({ type }: Pick<AvailabilityForm, 'type'>) =>
  type === AppConstants.otherStaffAvailability;

/** An availability may end at its start. */
export const endsBeforeStart = (span: Span) => endWall(span) < startWall(span);

export function newForm(
  { name, userId }: Pick<AvailabilityFormState, 'name' | 'userId'>,
  { ownId, timezone, now }: { ownId: string; timezone: string; now: Moment },
): AvailabilityForm {
  const { selfStaffAvailability, otherStaffAvailability } = AppConstants;
  return {
    type: String(userId) === ownId ? selfStaffAvailability : otherStaffAvailability,
    availabilityType: available.value,
    staffName: name,
    staffId: String(userId),
    timezone,
    ...nextHourSlot(now),
    rule: noRepeat,
    repeatUntil: '',
    nonAvailReason: '',
  };
}

/** @param pageZone the zone in which the calendar showed the tapped occurrence */
export function readEdited(
  record: AvailabilityRecord,
  tapped: NonNullable<AvailabilityFormState['eventDetails']>,
  pageZone: string,
): Edited {
  const first = firstOf(record);
  const start = zoneConverter(record.locationTimeZone)(
    wallOf(tapped.start, tapped.startTime),
    pageZone,
  );
  // Only the day is taken from the tap: converted back, a time in the hour that autumn repeats
  // would be an hour off.
  const days = Math.round((start - startWall(first)) / dayMs);
  return editedOn(addDays(first.startDate, days), record, tapped.id);
}

/** The same day of the availability as it is now. What was a series may be left on another day alone. */
export function renewed({ key, repeats, occurrence }: Edited, record: AvailabilityRecord): Edited {
  const now = editedOn(occurrence.startDate, record, key);
  return repeats ? { ...now, occurrence: spanOn(occurrence.startDate, firstOf(record)) } : now;
}

export function editedOn(date: string, record: AvailabilityRecord, key: string): Edited {
  const first = firstOf(record);
  const repeats = ruleOf(record).cadence !== AppConstants.none;
  return { key, repeats, occurrence: repeats ? spanOn(date, first) : first };
}

export function filledForm(
  form: AvailabilityForm,
  record: AvailabilityRecord,
  { repeats, occurrence }: Edited,
): AvailabilityForm {
  return {
    ...form,
    ...occurrence,
    availabilityType: String(record.availabilityType),
    staffId: String(record.staffId),
    timezone: record.locationTimeZone,
    rule: ruleOf(record),
    repeatUntil: repeats && record.until ? momentOf(wallOf(record.until)).date : '',
    nonAvailReason: record.unavailabilityReason ?? '',
  };
}

/** The form after a date or a time was picked. What was saved keeps its length. */
export function withPicked(
  form: AvailabilityForm,
  field: keyof Span | 'repeatUntil',
  value: string,
  isStored = false,
): AvailabilityForm {
  const { startDate, startTime, rule, setAside } = form;
  switch (field) {
    case 'startDate': {
      const moved = {
        ...form,
        ...spanOn(value, form),
        rule: moveFirstDate(rule, startDate, value),
      };
      return checkRepeatSchedule(withUntil(moved, isStored));
    }
    case 'endDate':
      return checkRepeatSchedule(withUntil({ ...form, endDate: value }, isStored));
    case 'startTime': {
      const span = isStored ? movedTo(value, form, 60) : spanFrom(startDate, value, 60);
      return checkRepeatSchedule({ ...form, ...span });
    }
    case 'endTime': {
      // A later start had carried the end over midnight. What was picked to last a day and more stays.
      const wasCarried = setAside && form.endTime <= startTime;
      const endDate = wasCarried && value > startTime ? startDate : form.endDate;
      return checkRepeatSchedule({ ...form, endDate, endTime: value });
    }
    default:
      return { ...form, [field]: value };
  }
}

export function changeSchedule(form: AvailabilityForm, cadence: Cadence): AvailabilityForm {
  const rule = withCadence(noRepeat, cadence, form.startDate);
  return withUntil({ ...form, rule, setAside: undefined });
}

export function toPayload(form: AvailabilityForm) {
  const { type, timezone, startDate, startTime, endDate, endTime, availabilityType, rule } = form;
  return {
    ...{ type, timezone, startDate, startTime, endDate, endTime, availabilityType },
    ...(isForOtherStaff(form) && { staffId: form.staffId }),
    rollingPeriod: null,
    repeatSchedule: rule.cadence,
    repeatInterval: rule.interval,
    repeatUntil: isRepeating(form) ? form.repeatUntil : '',
    repeatDays: isRepeating(form) ? rule.weekdays.join(',') : '',
    repeatMonthType: rule.monthly,
    nonAvailReason: needsReason(form) ? form.nonAvailReason : '',
    action: AppConstants.add,
    availabilityDateChange: true,
    check: AppConstants.checkScheduleExist,
  };
}

/** One occurrence that is changed by itself doesn't repeat. */
export function inScope(form: AvailabilityForm, editType: number): AvailabilityForm {
  if (editType !== AppConstants.editType.single) return form;
  return { ...form, rule: { ...form.rule, cadence: AppConstants.none } };
}

export function toUpdatePayload(form: AvailabilityForm, edited: Edited, editType: number) {
  const { startDate, startTime, endDate, endTime } = edited.occurrence;
  return {
    ...toPayload(inScope(form, editType)),
    editType,
    // Of a series, too: what was before the opened day isn't changed.
    previousStartAt: toIsoDateTime(startDate, startTime),
    previousEndAt: toIsoDateTime(endDate, endTime),
  };
}

const firstOf = ({ startAt, endAt }: AvailabilityRecord): Span =>
  spanBetween(wallOf(startAt), wallOf(endAt));

function ruleOf(record: AvailabilityRecord): RepeatRule {
  const { repeatType, repeatInterval, repeatDays, repeatMonth } = record;
  return readRepeatRule(repeatType, repeatInterval, repeatDays, repeatMonth);
}

/** The last day stays as long as it can. A new series has two days at least. */
function withUntil(form: AvailabilityForm, isStored = false): AvailabilityForm {
  const until = later(form.repeatUntil, isStored ? form.startDate : addDays(form.endDate, 1));
  return { ...form, repeatUntil: isRepeating(form) ? until : '' };
}

/** What ends on another day can't repeat daily. */
function checkRepeatSchedule(form: AvailabilityForm): AvailabilityForm {
  const { rule, repeatUntil, setAside, ...others } = form;
  if (form.startDate === form.endDate) {
    if (!setAside) return form;
    const until = later(setAside.repeatUntil, form.startDate);
    return { ...others, rule: setAside.rule, repeatUntil: until };
  }
  if (rule.cadence !== AppConstants.daily) return form;
  return { ...others, rule: noRepeat, repeatUntil: '', setAside: { rule, repeatUntil } };
}

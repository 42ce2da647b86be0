import { AppConstants } from '../../../core/constants/app-constants';
import { toIsoDateTime } from '../../../core/helpers/dates';
import { wallOf, zoneConverter } from '../../../schedule-center';
import {
  type Cadence,
  type RepeatRule,
  noRepeat,
  readRepeatRule,
  withCadence,
} from '../../timing/repeat-rule';
import {
  type Moment,
  type Span,
  addDays,
  endWall,
  momentOf,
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
}

/** What an update has to know of the stored availability. Both spans are in its own zone. */
export interface Edited {
  readonly key: string;
  readonly repeats: boolean;
  readonly first: Span;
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
  return repeats ? { ...now, occurrence: spanOn(occurrence.startDate, now.first) } : now;
}

export function editedOn(date: string, record: AvailabilityRecord, key: string): Edited {
  const first = firstOf(record);
  const repeats = ruleOf(record).cadence !== AppConstants.none;
  return { key, repeats, first, occurrence: repeats ? spanOn(date, first) : first };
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

/** The form after a date or a time was picked. */
export function withPicked(
  form: AvailabilityForm,
  field: keyof Span | 'repeatUntil',
  value: string,
): AvailabilityForm {
  switch (field) {
    case 'startDate':
      return checkRepeatSchedule(withNewUntil({ ...form, ...spanOn(value, form) }));
    case 'endDate':
      return checkRepeatSchedule(withNewUntil({ ...form, endDate: value }));
    case 'startTime':
      return checkRepeatSchedule({ ...form, ...spanFrom(form.startDate, value, 60) });
    default:
      return { ...form, [field]: value };
  }
}

export function changeSchedule(form: AvailabilityForm, cadence: Cadence): AvailabilityForm {
  const changed = { ...form, rule: withCadence(noRepeat, cadence, form.startDate) };
  return isRepeating(changed) && form.repeatUntil ? changed : withNewUntil(changed);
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
  const isSingle = editType === AppConstants.editType.single;
  const previous = isSingle ? edited.occurrence : edited.first;
  return {
    ...toPayload(inScope(form, editType)),
    editType,
    previousStartAt: toIsoDateTime(previous.startDate, previous.startTime),
    previousEndAt: toIsoDateTime(previous.endDate, previous.endTime),
  };
}

const firstOf = ({ startAt, endAt }: AvailabilityRecord): Span =>
  spanBetween(wallOf(startAt), wallOf(endAt));

function ruleOf(record: AvailabilityRecord): RepeatRule {
  const { repeatType, repeatInterval, repeatDays, repeatMonth } = record;
  return readRepeatRule(repeatType, repeatInterval, repeatDays, repeatMonth);
}

function withNewUntil(form: AvailabilityForm): AvailabilityForm {
  return { ...form, repeatUntil: isRepeating(form) ? addDays(form.endDate, 1) : '' };
}

/** What ends on another day can't repeat daily. */
function checkRepeatSchedule(form: AvailabilityForm): AvailabilityForm {
  const isBroken = form.rule.cadence === AppConstants.daily && form.startDate !== form.endDate;
  return isBroken ? { ...form, rule: noRepeat, repeatUntil: '' } : form;
}

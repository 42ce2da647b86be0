import { repeatConstants } from '../../core/constants/repeat-constants';
import { formatWallTime } from '../../core/helpers/date-patterns';
import { wallOf } from '../../core/helpers/day-and-time';

export type Cadence = (typeof repeatConstants.schedulesCadence)[number]['value'];

/** How a visit or an availability repeats, in the values that the server keeps. */
export interface RepeatRule {
  readonly cadence: Cadence;
  readonly interval: number;
  /** Of a weekly rule: "SU" to "SA". */
  readonly weekdays: readonly string[];
  /** Of a monthly rule: "dayOfMonth" or "dayOfWeek". */
  readonly monthly: string;
}

export const noRepeat: RepeatRule = { cadence: 'none', interval: 1, weekdays: [], monthly: '' };

export function weekdayOf(date: string): string {
  return formatWallTime(wallOf(date), 'dd').toUpperCase();
}

/** A weekly rule that also holds the weekday of its first date. Other rules stay as they are. */
export function changeWeeklySelection(rule: RepeatRule, firstDate: string): RepeatRule {
  if (rule.cadence !== 'weekly' || !firstDate) return rule;
  const weekday = weekdayOf(firstDate);
  if (rule.weekdays.includes(weekday)) return rule;
  return { ...rule, weekdays: [...rule.weekdays, weekday] };
}

/** The weekdays with which a weekly rule begins. */
export function initWeeklySelection(firstDate: string): string[] {
  return firstDate ? [weekdayOf(firstDate)] : [];
}

/** The rule after the user chose a cadence. The interval stays. */
export function withCadence(rule: RepeatRule, cadence: Cadence, firstDate: string): RepeatRule {
  return {
    cadence,
    interval: rule.interval,
    weekdays: cadence === 'weekly' ? initWeeklySelection(firstDate) : [],
    monthly: cadence === 'monthly' ? repeatConstants.dayOfMonth : '',
  };
}

/** A rule as records hold it: a missing cadence is none, a missing interval 1. */
export function readRepeatRule(
  cadence: string | null | undefined,
  interval: number | string | null | undefined,
  weekdays: string | null | undefined,
  monthly: string | null | undefined,
): RepeatRule {
  return {
    cadence:
      repeatConstants.schedulesCadence.find(({ value }) => value === cadence)?.value ?? 'none',
    interval: Number(interval) || 1,
    weekdays: weekdays?.match(/[A-Z]{2}/g) ?? [],
    monthly: monthly ?? '',
  };
}

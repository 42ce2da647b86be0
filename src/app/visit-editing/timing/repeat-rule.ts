import { repeatConstants } from '../../core/constants/repeat-constants';
import { type Cadence, type RepeatRule, weekdayOf } from '../../schedule-center';

// What becomes of a rule while its form is filled in.

/** A weekly rule that also holds the weekday of its first date. Other rules stay as they are. */
export function changeWeeklySelection(rule: RepeatRule, firstDate: string): RepeatRule {
  if (rule.cadence !== 'weekly' || !firstDate) return rule;
  const weekday = weekdayOf(firstDate);
  if (rule.weekdays.includes(weekday)) return rule;
  return { ...rule, weekdays: [...rule.weekdays, weekday] };
}

/**
 * A weekly rule whose first date was corrected: the weekday that came only with the old one goes with
 * it, and those that the user has ticked stay. A stored rule keeps as many visits a week as it had.
 */
export function moveFirstDate(rule: RepeatRule, before: string, after: string): RepeatRule {
  if (rule.cadence !== 'weekly' || !before || !after) return rule;
  const [old, next] = [before, after].map(weekdayOf);
  // The rule was chosen without a look at its first date.
  if (!rule.weekdays.includes(old)) return rule;
  const isStored = rule.impliedWeekday === undefined;
  const implied = rule.impliedWeekday ?? (rule.weekdays.includes(next) ? '' : old);
  const others = rule.weekdays.filter((weekday) => weekday !== implied);
  const isTicked = others.includes(next);
  return {
    ...rule,
    weekdays: isTicked ? others : [...others, next],
    ...(!isStored && { impliedWeekday: isTicked ? '' : next }),
  };
}

/** The weekdays with which a weekly rule begins. */
function initWeeklySelection(firstDate: string): string[] {
  return firstDate ? [weekdayOf(firstDate)] : [];
}

/** The rule after the user chose a cadence. The interval stays. */
export function withCadence(rule: RepeatRule, cadence: Cadence, firstDate: string): RepeatRule {
  const weekdays = cadence === 'weekly' ? initWeeklySelection(firstDate) : [];
  return {
    cadence,
    interval: rule.interval,
    weekdays,
    impliedWeekday: weekdays[0],
    monthly: cadence === 'monthly' ? repeatConstants.dayOfMonth : '',
  };
}

/*
 * Words the question that comes up when the picked start of a split series is not one of its days.
 * seriesQuestion works out both outcomes with revisedStartDateChange, once keeping the rule and
 * once moving it to the picked day, and puts each into a button text. daysInWords describes the
 * rule of either outcome, and the chosen answer is a boolean, true for moving.
 */
import { AppConstants } from '../../../core/constants/app-constants';
import { formatWallTime, ordinal } from '../../../core/helpers/date-patterns';
import { shownDate } from '../../../core/helpers/day-and-time';
import { capitalize } from '../../../core/helpers/text';
import type { ChoiceQuestion } from '../../../core/ui/questions';
import { type RepeatRule, type Translate, wallOf } from '../../../schedule-center';
import { revisedStartDateChange } from './schedule-changes';
import { isHandedOver } from './series';
import type { VisitContext, VisitForm } from './visit-form';

/**
 * What to ask when the new series of a split is to start on a day that it hasn't: only the user knows
 * whether it moves there. Nothing where there is no doubt.
 */
export function seriesQuestion(
  form: VisitForm,
  date: string,
  context: VisitContext,
  translate: Translate,
): ChoiceQuestion<boolean> | undefined {
  // Who takes a series over as it is keeps its days, so a move is not offered.
  if (isHandedOver(form, context)) return undefined;
  const kept = revisedStartDateChange(form, date, context);
  // Without a split there is nothing to ask, and if the kept rule already starts on the picked
  // date both answers would mean the same.
  if (!kept.revised || kept.revised.startDate === date) return undefined;
  const moved = revisedStartDateChange(form, date, context, true);
  // Each text is made from the form of its own outcome, since the rule and the first day can
  // differ: Wednesdays from 03/24 if kept, Mondays from 03/22 if moved.
  const textOf = (text: string, { repeat }: VisitForm, first: string) => {
    const days = daysInWords(repeat, first, translate);
    return capitalize(translate(text, { days, date: formatWallTime(wallOf(first), 'MM/DD') }));
  };
  return {
    message: 'MESSAGES.VISIT_SERIES_LACKS_DAY',
    params: { day: `${formatWallTime(wallOf(date), 'dddd')}, ${shownDate(date)}` },
    choices: [
      { text: textOf('BUTTONS.KEEP_SERIES_DAYS', kept, kept.revised.startDate), answer: false },
      { text: textOf('BUTTONS.MOVE_SERIES_DAYS', moved, date), answer: true, cssClass: '' },
    ],
    refusal: 'BUTTONS.CANCEL',
  };
}

/** "Mondays and Fridays", or "the 10th of each month". */
function daysInWords(
  { cadence, interval, weekdays, monthly }: RepeatRule,
  first: string,
  translate: Translate,
): string {
  const isSpaced = interval > 1;
  if (cadence === AppConstants.weekly) {
    // Filtering the constant list, not the rule's own, puts the names in the order of that list,
    // however the days were ticked.
    const names = AppConstants.repeatDays
      .filter(({ value }) => weekdays.includes(value))
      .map(({ name }) => translate(name));
    // Both answers must fit on a phone, in large text, too.
    const isLong = names.length > 2;
    // One or two days are written out in their "each" form. From three on they are cut to three
    // letters, as in "Mon, Wed, and Fri".
    const days = new Intl.ListFormat('en').format(
      names.map((weekday) =>
        isLong ? weekday.slice(0, 3) : translate('LABELS.EACH_WEEKDAY', { weekday }),
      ),
    );
    return isSpaced ? translate('LABELS.DAYS_EVERY_WEEKS', { days, interval }) : days;
  }
  if (cadence === AppConstants.daily) return translate('LABELS.EVERY_DAYS', { interval });
  // The first date is YYYY-MM-DD, so the part from index 8 is the day of the month. The fourteenth
  // gives ceil(14 / 7) = 2, hence "2nd Wednesday", while the fifth gives 1.
  const dayOfMonth = Number(first.slice(8));
  const day =
    monthly === AppConstants.dayOfWeek
      ? `${ordinal(Math.ceil(dayOfMonth / 7))} ${formatWallTime(wallOf(first), 'dddd')}`
      : ordinal(dayOfMonth);
  const text = isSpaced ? 'LABELS.DAY_EVERY_MONTHS' : 'LABELS.DAY_OF_EACH_MONTH';
  return translate(text, { day, interval });
}

/*
 * Checks which answers seriesQuestion offers when the new half of a split series is to start on a
 * given day. Each case opens a stored series on 17 March, lets onRevisedChange split it there, and
 * then asks the question for another date in 2027. The answers are compared as finished English
 * sentences from the real text files, so wording, placeholders and dates are tested together. An
 * empty list stands for no question at all.
 */
import coreTexts from '../../../core/core.texts.json';
import visitTexts from '../visit.texts.json';
import { seriesQuestion } from './series-question';
import { onRevisedChange } from './series';
import { opened, weekly } from './testing';
import type { VisitForm } from './visit-form';

const texts: Record<string, string> = { ...coreTexts, ...visitTexts };
/**
 * A string pattern replaces only its first match, so a text that used the same placeholder twice
 * would keep the second one.
 */
const translate = (key = '', params: object = {}) =>
  Object.entries(params).reduce(
    (text, [name, value]) => text.replace(`{{${name}}}`, String(value)),
    texts[key],
  );

/** Opened on 17 March. Another day is picked for its new half. */
function answersFor(fields: object, date: string, changes: Partial<VisitForm>): string[] {
  // The series runs to 30 September because dates such as 20 April would lie behind the 31 March
  // on which `weekly` ends.
  const context = opened({ ...weekly, untilDate: '2027-09-30', ...fields }, 2);
  const form = onRevisedChange({ ...context.stored.form, ...changes }, context);
  const question = seriesQuestion(form, `2027-${date}`, context, translate);
  return question?.choices.map(({ text }) => text) ?? [];
}

/**
 * The empty repeatDays takes away the Wednesday that the fields of `weekly` would bring along.
 */
const monthly = { repeatType: 'monthly', repeatDays: '' };

it.each<[string, object, string, string[]]>([
  ['its own day', {}, '03-24', []],
  ['another weekday', {}, '03-22', ['Keep Wednesdays, from 03/24', 'Mondays, from 03/22']],
  [
    'the other weeks',
    { repeatDays: 'TU,WE', repeatInterval: 2 },
    '03-23',
    [
      'Keep Tuesdays and Wednesdays every 2 weeks, from 03/30',
      'Tuesdays and Wednesdays every 2 weeks, from 03/23',
    ],
  ],
  [
    'a free day of many',
    { repeatDays: 'MO,WE,FR' },
    '03-23',
    ['Keep Mon, Wed, and Fri, from 03/24', 'Mon, Tue, and Fri, from 03/23'],
  ],
  [
    'a day between',
    { repeatType: 'daily', repeatDays: '', repeatInterval: 2 },
    '03-20',
    ['Keep every 2 days, from 03/21', 'Every 2 days, from 03/20'],
  ],
  [
    'another day of the month',
    { ...monthly, repeatMonthType: 'dayOfMonth' },
    '04-20',
    ['Keep the 3rd of each month, from 05/03', 'The 20th of each month, from 04/20'],
  ],
  [
    'another week of the month',
    { ...monthly, repeatMonthType: 'dayOfWeek', repeatInterval: 2 },
    '04-14',
    [
      'Keep the 1st Wednesday every 2 months, from 05/05',
      'The 2nd Wednesday every 2 months, from 04/14',
    ],
  ],
])('which days are meant by %s', (_, fields, date, answers) => {
  // The flag alone makes onRevisedChange split the series, although staff, times and rule are
  // still the stored ones.
  expect(answersFor(fields, date, { showRevisedTimeUpdate: true })).toEqual(answers);
});

it('who hands a series over is asked nothing', () => {
  // The same 22 March gives two answers in the table above. Here only the staff differ and the
  // flag is not set, so isHandedOver ends the question early.
  expect(answersFor({}, '03-22', { assignees: [{ id: '38', name: 'Priya' }] })).toEqual([]);
});

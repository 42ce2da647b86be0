import type { FieldRules } from '../../../core/helpers/merge-record';
import { isEditSeriesMode } from './series';
import { type StoredVisit, type VisitForm, staffIdsOf } from './visit-form';

type FieldName = keyof VisitForm;

/** What a choice brings along, at once or when its record has loaded. */
const companions: Partial<Record<FieldName, readonly FieldName[]>> = {
  patientID: ['patientName', 'patientAddress'],
  dosageAppointment: ['durationMin', 'hasTherapyDuration'],
};

const times = ['timeZone', 'startDate', 'startTime', 'endDate', 'endTime'] as const;

/** A split series has dates and times that follow from all the others. */
const schedule: readonly FieldName[] = [
  ...times,
  ...(['recurrence', 'repeat', 'endOn', 'seriesStartDate', 'seriesEndDate'] as const),
  ...(['showRevisedTimeUpdate', 'revised'] as const),
];

/** Neither these nor the sites of the patient search are anything that the user has put in. */
const ownFields = new Set<string>(['siteNames', ...Object.values(companions).flat()]);

function inputOf(form: VisitForm, name: FieldName): unknown {
  if (ownFields.has(name)) return undefined;
  switch (name) {
    case 'assignees':
      return staffIdsOf(form).sort();
    // Others than those who gave it haven't given an answer yet.
    case 'staffPartnerVisitStatus':
    case 'staffReasonForCancel':
      return [form[name], ...staffIdsOf(form).sort()];
    case 'visitationTypeLocation':
    case 'visitChair':
    case 'therapyType':
    case 'dosageAppointment':
      return form[name]?.id;
    case 'repeat':
      return {
        ...form.repeat,
        weekdays: [...form.repeat.weekdays].sort(),
        impliedWeekday: undefined,
      };
    case 'multipleDates':
      return form.showMultipleDatesSelection && form.multipleDates;
    default:
      return form[name];
  }
}

const rulesWith = (dates: readonly FieldName[]): FieldRules<VisitForm> => ({
  together: [
    dates,
    ...Object.entries(companions).map(([name, others]) => [name as FieldName, ...others]),
  ],
  toCompare: inputOf,
});

/** What the user has put into the form, and what belongs together. */
export const inputRules = rulesWith(schedule);
const inputRulesOfOneDay = rulesWith(times);

/** One day of a series may get a record of its own at any time, and then it has no rule any more. */
export function inputRulesOf(stored: StoredVisit | undefined): FieldRules<VisitForm> {
  const isOneDay = stored?.form.recurrence && !isEditSeriesMode(stored);
  return isOneDay ? inputRulesOfOneDay : inputRules;
}

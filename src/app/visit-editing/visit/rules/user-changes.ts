import type { FieldRules } from '../../../core/helpers/merge-record';
import { type VisitForm, staffIdsOf } from './visit-form';

type FieldName = keyof VisitForm;

/** What a choice brings along, at once or when its record has loaded. */
const companions: Partial<Record<FieldName, readonly FieldName[]>> = {
  patientID: ['patientName', 'patientAddress'],
  dosageAppointment: ['durationMin', 'hasTherapyDuration'],
};

/** A split series has dates and times that follow from all the others. */
const schedule: readonly FieldName[] = [
  ...(['timeZone', 'startDate', 'startTime', 'endDate', 'endTime'] as const),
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

/** What the user has put into the form, and what belongs together. */
export const inputRules: FieldRules<VisitForm> = {
  together: [
    schedule,
    ...Object.entries(companions).map(([name, others]) => [name as FieldName, ...others]),
  ],
  toCompare: inputOf,
};

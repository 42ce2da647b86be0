/*
 * Tells the comparison of availability forms which fields belong together, what of a field counts
 * as its content, and how fields are named and worded for the user. Content that the form hides
 * compares as `undefined`, so leftovers in a hidden field aren't taken for a change.
 */
import { AppConstants } from '../../../core/constants/app-constants';
import { shownDate, shownTime } from '../../../core/helpers/day-and-time';
import type { FieldRules } from '../../../core/helpers/merge-record';
import type { FieldNames } from '../../../core/ui/concurrent-changes';
import { type AvailabilityForm, isRepeating, needsReason } from './availability-form';

function contentOf(form: AvailabilityForm, field: keyof AvailabilityForm): unknown {
  switch (field) {
    // One follows from the id, the other from the dates.
    case 'staffName':
    case 'setAside':
      return undefined;
    case 'nonAvailReason':
      // A reason typed before the kind went back to available is still in the form, but doesn't
      // count.
      return needsReason(form) ? form.nonAvailReason : undefined;
    case 'repeatUntil':
      return isRepeating(form) ? form.repeatUntil : undefined;
    case 'rule':
      // Weekdays are sorted in a copy, so "TU,MO" equals "MO,TU". The implied weekday is blanked,
      // so two rules that differ in it alone are equal.
      return isRepeating(form)
        ? { ...form.rule, weekdays: [...form.rule.weekdays].sort(), impliedWeekday: undefined }
        : undefined;
    default:
      return form[field];
  }
}

/** What the user and others may have changed at the same time. What the form hides doesn't count. */
export const availabilityFields: FieldRules<AvailabilityForm> & FieldNames<AvailabilityForm> = {
  together: [
    ['timezone', 'startDate', 'startTime', 'endDate', 'endTime', 'rule', 'repeatUntil'],
    ['availabilityType', 'nonAvailReason'],
    ['staffId', 'staffName', 'type'],
  ],
  toCompare: contentOf,
  labels: {
    availabilityType: 'LABELS.AVAILABILITY_TYPE',
    nonAvailReason: 'LABELS.UNAVAILABILITY_REASON',
    timezone: 'LABELS.TIMEZONE',
    startDate: 'LABELS.BEGINNING_DATE',
    startTime: 'LABELS.BEGINNING_TIME',
    endDate: 'LABELS.ENDING_DATE',
    endTime: 'LABELS.ENDING_TIME',
    rule: 'LABELS.REPEAT',
    repeatUntil: 'LABELS.UNTIL_DATE',
  },
  // Words a value for the user. Fields without a case of their own, such as the zone and the rule,
  // give `undefined`.
  shown: (form, field) => {
    switch (field) {
      case 'availabilityType':
        return AppConstants.availabilityTypes.find(({ value }) => value === form[field])?.name;
      case 'startDate':
      case 'endDate':
      case 'repeatUntil':
        return shownDate(form[field]);
      case 'startTime':
      case 'endTime':
        return shownTime(form[field]);
      case 'nonAvailReason':
        return form[field];
      default:
        return undefined;
    }
  },
};

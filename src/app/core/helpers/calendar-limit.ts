/** How far ahead visits and availability can be planned. */
const yearsAhead = 10;

/** The latest day that date pickers offer, in the form that they take as their maximum. */
export function setCalendarPickerMaxYear(today = new Date()): string {
  return `${today.getFullYear() + yearsAhead}-12-31`;
}

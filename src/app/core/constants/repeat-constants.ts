/** The values are the upper-case two-letter day names that the visit server keeps. */
const weekdays = [
  { value: 'SU', name: 'WEEKDAYS.SUNDAY' },
  { value: 'MO', name: 'WEEKDAYS.MONDAY' },
  { value: 'TU', name: 'WEEKDAYS.TUESDAY' },
  { value: 'WE', name: 'WEEKDAYS.WEDNESDAY' },
  { value: 'TH', name: 'WEEKDAYS.THURSDAY' },
  { value: 'FR', name: 'WEEKDAYS.FRIDAY' },
  { value: 'SA', name: 'WEEKDAYS.SATURDAY' },
] as const;

export const repeatConstants = {
  none: 'none',
  daily: 'daily',
  weekly: 'weekly',
  monthly: 'monthly',
  dayOfMonth: 'dayOfMonth',
  dayOfWeek: 'dayOfWeek',
  schedulesCadence: [
    { value: 'none', name: 'REPEAT.NONE', disabled: false },
    { value: 'daily', name: 'REPEAT.DAILY', disabled: false },
    { value: 'weekly', name: 'REPEAT.WEEKLY', disabled: false },
    { value: 'monthly', name: 'REPEAT.MONTHLY', disabled: false },
  ],
  /** Daily comes first: it is switched off for visits that end on another day. */
  repeatSchedules: [
    { value: 'daily', name: 'REPEAT.DAILY', disabled: false },
    { value: 'weekly', name: 'REPEAT.WEEKLY', disabled: false },
    { value: 'monthly', name: 'REPEAT.MONTHLY', disabled: false },
  ],
  repeatIntervals: Array.from({ length: 20 }, (_, index) => ({ value: index + 1 })),
  weeklySchedule: weekdays.map((day) => ({ ...day, selected: false, disabled: false })),
  repeatDays: weekdays,
  monthlySchedule: [
    { value: 'dayOfMonth', name: 'REPEAT.DAY_OF_MONTH' },
    { value: 'dayOfWeek', name: 'REPEAT.DAY_OF_WEEK' },
  ],
  timeZones: [
    { value: 'America/New_York', name: 'TIME_ZONES.EASTERN' },
    { value: 'America/Chicago', name: 'TIME_ZONES.CENTRAL' },
    { value: 'America/Denver', name: 'TIME_ZONES.MOUNTAIN' },
    { value: 'America/Phoenix', name: 'TIME_ZONES.ARIZONA' },
    { value: 'America/Los_Angeles', name: 'TIME_ZONES.PACIFIC' },
    { value: 'America/Anchorage', name: 'TIME_ZONES.ALASKA' },
    { value: 'Pacific/Honolulu', name: 'TIME_ZONES.HAWAII' },
    { value: 'Europe/London', name: 'TIME_ZONES.LONDON' },
    { value: 'Australia/Perth', name: 'TIME_ZONES.PERTH' },
    { value: 'Australia/Adelaide', name: 'TIME_ZONES.ADELAIDE' },
    { value: 'Australia/Brisbane', name: 'TIME_ZONES.BRISBANE' },
    { value: 'Australia/Sydney', name: 'TIME_ZONES.SYDNEY' },
    { value: 'UTC', name: 'TIME_ZONES.UTC' },
  ],
} as const;

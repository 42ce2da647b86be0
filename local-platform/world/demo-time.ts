// The demo's history is told from today, on the clinic's clocks, whenever the platform starts.
import { demoClinic } from './clinic';
import { daysAgo, nowInSeconds } from './clock';

const { timeZone } = demoClinic;
const secondsAnHour = 3600;
const [opensAt, openHours] = [8, 12];

const clock = new Intl.DateTimeFormat('en-GB', { timeZone, timeStyle: 'medium' });
const weekday = new Intl.DateTimeFormat('en-US', { timeZone, weekday: 'long' });
const monthAndDay = new Intl.DateTimeFormat('en-US', { timeZone, month: 'long', day: 'numeric' });

/** Like `daysAgo`, but time passes only from 8 am to 8 pm, so that nobody has written at night. */
export function workdaysAgo(days: number): number {
  const now = nowInSeconds();
  const [hours, minutes, seconds] = clock
    .format(now * 1000)
    .split(':')
    .map(Number);
  const sinceOpening = (hours - opensAt) * secondsAnHour + minutes * 60 + seconds;
  const openSeconds = openHours * secondsAnHour;
  const wanted = Math.min(Math.max(sinceOpening / openSeconds, 0), 1) - days;
  const day = Math.floor(wanted);
  return Math.floor(now - sinceOpening + day * 24 * secondsAnHour + (wanted - day) * openSeconds);
}

/** Such as "Friday"; days that have passed count below 0. */
export function weekdayIn(days: number): string {
  return weekday.format(daysAgo(-days) * 1000);
}

/** Such as "March 7". */
export function dateIn(days: number): string {
  return monthAndDay.format(daysAgo(-days) * 1000);
}

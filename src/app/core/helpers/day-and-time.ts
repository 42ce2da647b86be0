import { formatWallTime, readWallTime } from './date-patterns';

// Forms keep a date as YYYY-MM-DD and a time as HH:mm, as pickers and servers take them.

export function wallOf(date: string, time = '00:00'): number {
  return readWallTime(`${date} ${time}`, 'YYYY-MM-DD HH:mm:ss');
}

export function shownDate(date: string): string {
  return date && formatWallTime(wallOf(date), 'MM/DD/YYYY');
}

export function shownTime(time: string): string {
  return time && formatWallTime(wallOf('2000-01-01', time), 'hh:mm A');
}

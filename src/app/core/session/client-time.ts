import { twoDigits } from '../helpers/two-digits';

/** The user's clock as sign-in and session requests tell it. */
export interface ClientTime {
  /** YYYYMMDD */
  date: string;
  /** 0 is Sunday. */
  dayNumber: number;
  /** HH:mm */
  currentTime: string;
  /** Minutes from UTC, east positive. */
  clientLoginedTimeZone: number;
}

/** `shown` is the time to tell; the offset stays the device's own. */
export function clientTime(shown = new Date()): ClientTime {
  return {
    date: `${shown.getFullYear()}${twoDigits(shown.getMonth() + 1)}${twoDigits(shown.getDate())}`,
    dayNumber: shown.getDay(),
    currentTime: `${twoDigits(shown.getHours())}:${twoDigits(shown.getMinutes())}`,
    clientLoginedTimeZone: deviceOffset(),
  };
}

/**
 * A local time that reads as the clock on the server's wall, `serverZone` hours from UTC. The server
 * expects whole and half hours only; what zones like Nepal's have beyond them is dropped.
 */
export function serverWallTime(serverZone: number, now = new Date()): Date {
  const shift = serverZone - deviceOffset() / 60;
  const hours = Math.trunc(shift);
  const minutes = Math.abs(shift - hours) === 0.5 ? 30 * Math.sign(shift) : 0;
  return new Date(now.getTime() + (hours * 60 + minutes) * 60_000);
}

/** `|| 0` because minus nothing is written as -0. */
function deviceOffset(): number {
  return -new Date().getTimezoneOffset() || 0;
}

const secondsADay = 86_400;

/** Servers write times as whole seconds since the epoch. */
export function nowInSeconds(): number {
  return Math.floor(Date.now() / 1000);
}

/** The demo clinic's history is always recent, or the app's date filters would hide it. */
export function daysAgo(days: number): number {
  return Math.floor(nowInSeconds() - days * secondsADay);
}

/** Of a list's date filter. Clients end a day at 23:59:00, and mean that whole minute. */
export function isInPeriod(seconds: number, start: unknown, end: unknown): boolean {
  const time = seconds * 1000;
  return (
    (!start || time >= Date.parse(String(start))) &&
    (!end || time < Date.parse(String(end)) + 60_000)
  );
}

/** A day as banners write it, such as "2026-12-26". */
export function dayText(seconds: number): string {
  return new Date(seconds * 1000).toISOString().slice(0, 10);
}

/** Such as "2026-12-26T12:00:00.000Z". */
export function instantText(seconds: number): string {
  return new Date(seconds * 1000).toISOString();
}

let latestForVisits = Infinity;

/** By which visits have begun or are over, in milliseconds. */
export function visitClock(): number {
  return Math.min(Date.now(), latestForVisits);
}

/** Visits after this time stay ahead, whenever a test with fixed days runs. Without a time it ends. */
export function stopVisitClock(time = Infinity): void {
  latestForVisits = time;
}

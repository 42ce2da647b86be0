/** A time of day on the device's clock. */
export interface ClockTime {
  hours: number;
  minutes: number;
}

/**
 * Whether a branch is open at the device's time. Both ends count, and a window that ends before it
 * starts runs over midnight.
 * @param workingDays weekday numbers, Sunday 0, in any notation: "1,2,3,4,5"
 */
export function isWithinWorkingHours(
  now: Date,
  workingDays: string,
  start: ClockTime,
  end: ClockTime,
): boolean {
  if (!workingDays.includes(String(now.getDay()))) return false;
  const time = inMinutes({ hours: now.getHours(), minutes: now.getMinutes() });
  const [from, to] = [inMinutes(start), inMinutes(end)];
  return from <= to ? from <= time && time <= to : from <= time || time <= to;
}

function inMinutes({ hours, minutes }: ClockTime): number {
  return 60 * hours + minutes;
}

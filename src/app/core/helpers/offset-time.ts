import { twoDigits } from './two-digits';

/** Remainder that stays within the day for times before midnight too. */
const within = (value: number, size: number) => ((value % size) + size) % size;

/**
 * Moves a time of day ("H:mm") from the server's zone, given in hours east of UTC, to the device's
 * (`toDevice`), or back. With a target zone the move goes there instead of to the device. Working
 * hours are kept this way; of part-hour zones only the half-hour ones are known.
 */
export function convertTimeByOffset(
  time: string,
  toDevice: boolean,
  zoneHours: number,
  targetZoneHours = 0,
  localOffsetMinutes = 0,
): string {
  const localHours = (localOffsetMinutes || -new Date().getTimezoneOffset()) / 60;
  const wholeHours = Math.trunc(localHours);
  const halfHour = Math.abs(localHours % 1) === 0.5 ? 30 * Math.sign(localHours) : 0;
  let shift = zoneHours - wholeHours;
  let extraMinutes = -halfHour;
  if (toDevice) {
    shift = (targetZoneHours || wholeHours) - zoneHours;
    extraMinutes = targetZoneHours ? 0 : halfHour;
  }
  const [hours, minutes] = time.split(':').map(Number);
  const total = within(60 * (hours + shift) + minutes + extraMinutes, 24 * 60);
  return `${twoDigits(Math.floor(total / 60))}:${twoDigits(Math.floor(total % 60))}`;
}

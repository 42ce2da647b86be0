import { type Moment, nextMark } from '../../timing/span';

const lastMark = '23:30';

/**
 * The time with which a new visit begins: the tapped one, else the next half-hour mark. After a tap on
 * a day alone, it stays on that day.
 */
export function firstStart(slot: Partial<Moment> | undefined, now: Moment): Moment {
  const next = nextMark(now);
  if (!slot?.date) return next;
  const time = next.date > now.date ? lastMark : next.time;
  return { date: slot.date, time: slot.time || time };
}

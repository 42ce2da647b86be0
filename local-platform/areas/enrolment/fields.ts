// Reads the fields that several enrolment requests share.
import { formatWallTime, readWallTime } from '../../../src/app/core/helpers/date-patterns';
import type { DatePattern } from '../../../src/app/core/helpers/date-patterns';
import { Refusal } from '../../server/route';
import type { Person } from '../../world/people';

export type Fields = Record<string, unknown>;

export function textOf(value: unknown): string {
  return String(value ?? '').trim();
}

export function isSameText(one: unknown, other: unknown): boolean {
  return textOf(one).toLowerCase() === textOf(other).toLowerCase();
}

/** A list, or ids joined by commas. */
export function idsOf(value: unknown): number[] {
  return textOf(value).split(',').map(Number).filter(Boolean);
}

/** The day as people's records hold it. Each field has its form: "07-03-1950" is 7 March. */
export function birthDateOf(value: unknown, ...patterns: DatePattern[]): string | undefined {
  const text = textOf(value);
  if (!text) return undefined;
  const day = patterns
    .map((pattern) => ({ pattern, wall: readWallTime(text, pattern) }))
    .find(({ pattern, wall }) => formatWallTime(wall, pattern) === text);
  if (!day) throw new Refusal(422, 'This is no date of birth.');
  return formatWallTime(day.wall, 'MM/DD/YYYY');
}

export function hasName(person: Person, firstName: unknown, lastName: unknown): boolean {
  return isSameText(person.firstName, firstName) && isSameText(person.lastName, lastName);
}

export function namesOf(firstName: unknown, lastName: unknown) {
  if (!textOf(firstName) || !textOf(lastName)) throw new Refusal(422, 'Name the person.');
  return { firstName: textOf(firstName), lastName: textOf(lastName) };
}

export function mobileOf(dialCode: unknown, number: unknown): string | undefined {
  return textOf(number) ? textOf(dialCode) + textOf(number) : undefined;
}

/** A switch that is not sent stays as it was. */
export function optedOutOf(
  fields: Fields,
  before: Person['optedOutOf'] = [],
): Person['optedOutOf'] {
  const switches = { email: 'enableEmailNotifications', sms: 'enableSmsNotifications' };
  return (['email', 'sms'] as const).filter((channel) => {
    const sent = fields[switches[channel]];
    return sent === undefined ? before.includes(channel) : !Number(sent);
  });
}

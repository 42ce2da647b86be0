// Reads the fields that several enrolment requests share.
import { textOf } from '../../server/incoming';
import { Refusal } from '../../server/route';
import type { Person } from '../../world/people';

/**
 * Request values stay `unknown` here, so the functions below pass them through `textOf` or
 * `Number` before comparing or joining them.
 */
export type Fields = Record<string, unknown>;

/**
 * Two values that both read as empty text count as the same, so a caller for whom an empty value
 * must not match has to check for it, as `countInvitations` does with its address.
 */
export function isSameText(one: unknown, other: unknown): boolean {
  return textOf(one).toLowerCase() === textOf(other).toLowerCase();
}

const months = 'Jan Feb Mar Apr May Jun Jul Aug Sep Oct Nov Dec'.split(' ');

/** By their names in `AppConstants.dateFormat`. */
const dayForms = {
  mdy: /^(?<month>\d\d)\/(?<day>\d\d)\/(?<year>\d{4})$/,
  dmy: /^(?<day>\d\d)-(?<month>\d\d)-(?<year>\d{4})$/,
  MMMDYYYY: /^(?<month>[A-Z][a-z]{2}) (?<day>\d\d?), (?<year>\d{4})$/,
};

/** The day as people's records hold it. Each field has its form: "07-03-1950" is 7 March. */
export function birthDateOf(
  value: unknown,
  ...forms: (keyof typeof dayForms)[]
): string | undefined {
  const text = textOf(value);
  if (!text) return undefined;
  // The first form that matches wins. When none does, the parts stay empty, the date becomes
  // invalid and the check below refuses it.
  const parts = forms.map((form) => dayForms[form].exec(text)?.groups).find(Boolean) ?? {};
  // "03" gives 3 at once. "Mar" is no number, so its index 2 plus 1 gives 3. An unknown name gives
  // 0, which the next check refuses.
  const month = Number(parts['month']) || months.indexOf(parts['month']) + 1;
  const [day, year] = [Number(parts['day']), parts['year']];
  // `Date.UTC` rolls impossible days over instead of failing: 02/30/2001 becomes 2 March, whose
  // month index 2 is not the expected 1.
  if (new Date(Date.UTC(Number(year), month - 1, day)).getUTCMonth() !== month - 1) {
    throw new Refusal(422, 'This is no date of birth.');
  }
  return [month, day, year].map((part) => String(part).padStart(2, '0')).join('/');
}

export function hasName(
  person: Pick<Person, 'firstName' | 'lastName'>,
  firstName: unknown,
  lastName: unknown,
): boolean {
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
  // "0", 0 and false opt the person out of the channel, and so does text that is no number; "1"
  // opts them in.
  return (['email', 'sms'] as const).filter((channel) => {
    const sent = fields[switches[channel]];
    return sent === undefined ? before.includes(channel) : !Number(sent);
  });
}

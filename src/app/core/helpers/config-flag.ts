import { isBlank } from './blank';

/**
 * A flag of a server record as a boolean. Most come as "1" and "0" or as booleans; some fields, such
 * as a contact's password, count as on as soon as they hold anything.
 */
export function isConfigTrue(value: unknown): boolean {
  return !isBlank(value) && !['0', 'false'].includes(String(value).trim().toLowerCase());
}

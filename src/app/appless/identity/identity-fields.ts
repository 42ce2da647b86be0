/*
 * Judges the typed identity answers and the code, and turns the answers into the server's request.
 * The birth date alone has a format of its own, so both the check and the request pass it through
 * isoDay; other fields just must not be blank.
 */
import { AppConstants } from '../../core/constants/app-constants';
import { isBlank } from '../../core/helpers/blank';
import type { IdentityValidationRequest } from '../link/link.records';

export const otpSize = 6;
export const birthDateField = 'DOB';

/** By the names in the settings. */
export type FieldValues = Readonly<Record<string, string | undefined>>;

/** The day as YYYY-MM-DD, when the text is a real one as MM/DD/YYYY. */
export function isoDay(text = ''): string | undefined {
  if (!AppConstants.validationPattern.dateOfBirthPattern.test(text)) return undefined;
  const [month, day, year] = text.split('/');
  // A bare ISO day is read as UTC, hence getUTCDate below; the local day could be one off.
  const iso = `${year}-${month}-${day}`;
  // February 30 would run over into March.
  return new Date(iso).getUTCDate() === Number(day) ? iso : undefined;
}

export function isFieldValid(name: string, value?: string): boolean {
  return name === birthDateField ? !!isoDay(value) : !isBlank(value);
}

export function isCodeComplete(code: string): boolean {
  return code.length === otpSize && /^\d+$/.test(code);
}

export function identityFieldsRequest(
  names: readonly string[],
  values: FieldValues,
): IdentityValidationRequest {
  const valueOf = (name: string) =>
    (name === birthDateField ? isoDay(values[name]) : values[name]) ?? '';
  // LAST_NAME goes out as lastname. A missing value or an invalid date goes out as an empty
  // string.
  return Object.fromEntries(names.map((name) => [formatString(name), valueOf(name)]));
}

function formatString(name: string): string {
  return name.toLowerCase().replaceAll('_', '');
}

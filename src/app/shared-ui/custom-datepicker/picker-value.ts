import { INVALID_DATE } from '../../core/helpers/date-patterns';
import { formatDate } from '../../core/helpers/dates';

/** A field's text as the picker reads it: the local date and time, never moved into another zone. */
export function toPickerValue(text: string | null | undefined): string | undefined {
  if (!text) return undefined;
  if (/^\d{2}:\d{2}/.test(text)) return text;
  const value = formatDate(text, 'YYYY-MM-DDTHH:mm:ss');
  return value === INVALID_DATE ? undefined : value;
}

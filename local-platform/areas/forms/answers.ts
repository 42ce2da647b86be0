/*
 * Reads the answers out of a submission and finds what is wrong with them, both guided by the
 * form's definition. Values are strings throughout, and an empty string stands for no answer.
 */
import { textOf } from '../../server/incoming';
import type { FieldType, FormDefinition, FormField } from './definitions';
import type { Answers } from './entries';

/**
 * Tested only on answers that aren't empty. As a price, "12", "12.5" and "12.50" pass, but "12,50"
 * and ".5" don't.
 */
const formats: Partial<Record<FieldType, [pattern: RegExp, error: string]>> = {
  date: [/^\d{4}-(0[1-9]|1[0-2])-(0[1-9]|[12]\d|3[01])$/, 'Enter a month, a day and a year.'],
  time: [/^([01]\d|2[0-3]):[0-5]\d$/, 'Enter hours and minutes.'],
  price: [/^\d+(\.\d{1,2})?$/, 'Enter an amount such as 12.50.'],
  signature: [/^data:image\/png;base64,[\w+/=]+$/, 'Please sign again.'],
};

function takesAnswer({ type }: FormField): boolean {
  return type !== 'section' && type !== 'media';
}

/** The sent values of the form's own fields. Files come apart, as uploads. */
export function readAnswers({ fields }: FormDefinition, sent: Record<string, unknown>): Answers {
  // Goes by the definition's fields, not by what was sent, so unknown keys are dropped.
  return Object.fromEntries(
    fields
      .filter((field) => takesAnswer(field) && field.type !== 'file')
      .map(({ id }) => [id, textOf(sent[id])]),
  );
}

/** What is wrong, by field id. Staff who hand a form over leave the rest to its recipient. */
export function findErrors(
  { fields }: FormDefinition,
  answers: Answers,
  mustBeComplete: boolean,
): Record<string, string> {
  const errorOf = ({ id, type, isRequired, options }: FormField) => {
    const value = answers[id] ?? '';
    // A checkbox counts as answered only with "1"; any other value is treated like an empty one.
    if (!value || (type === 'checkbox' && value !== '1')) {
      return isRequired && mustBeComplete ? 'This field is required.' : '';
    }
    if (options && !options.includes(value)) return 'Choose one of the options.';
    const format = formats[type];
    return format && !format[0].test(value) ? format[1] : '';
  };
  // Fields in order have an empty message and are filtered out, so an empty object means no
  // errors.
  return Object.fromEntries(
    fields.map((field) => [field.id, errorOf(field)]).filter(([, error]) => error),
  );
}

/** Translation keys by the kind of a validation error, such as "required" or "pattern". */
export type FieldMessages = Readonly<Record<string, string>>;

interface FieldError {
  readonly kind: string;
  readonly message?: string;
}

/**
 * The translation key of the one error that a field shows. An empty field breaks other rules too,
 * but only needs to be told that it is empty.
 */
export function errorText(errors: readonly FieldError[], messages: FieldMessages): string {
  const error = errors.find(({ kind }) => kind === 'required') ?? errors[0];
  if (!error) return '';
  return (
    messages[error.kind] ??
    error.message ??
    (error.kind === 'required'
      ? 'VALIDATION_MESSAGES.REQUIRED_SPECIFIC_FIELD'
      : (messages['invalid'] ?? 'VALIDATION_MESSAGES.INVALID_SPECIFIC_FIELD'))
  );
}

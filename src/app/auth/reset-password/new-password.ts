const minLength = 8;

export interface NewPassword {
  password: string;
  confirmPassword: string;
}

export interface PasswordProblem {
  /** A translation key. */
  text: string;
  field: keyof NewPassword;
}

export function isTooShort(password: string): boolean {
  return password.length < minLength;
}

/** The first thing that is wrong, in the order in which people fill in the form. */
export function problemOf(
  { password, confirmPassword }: NewPassword,
  isAllowed: (password: string) => boolean,
): PasswordProblem | undefined {
  const missing = 'VALIDATION_MESSAGES.FILL_ALL_THE_FIELDS';
  if (!password.trim()) return { text: missing, field: 'password' };
  if (isTooShort(password)) {
    return { text: 'VALIDATION_MESSAGES.PASSWORD_LENGTH_ERROR', field: 'password' };
  }
  if (!confirmPassword) return { text: missing, field: 'confirmPassword' };
  if (!isAllowed(password)) {
    return { text: 'VALIDATION_MESSAGES.PASSWORD_REQUIREMENTS', field: 'password' };
  }
  return password === confirmPassword
    ? undefined
    : { text: 'VALIDATION_MESSAGES.PASSWORD_MISMATCH', field: 'confirmPassword' };
}

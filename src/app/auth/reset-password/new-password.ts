/*
 * Holds the rules for a new password and its repetition, each with the message key that the page
 * shows. The caller supplies the policy check, so the schema itself knows nothing of the user.
 */
import { required, schema, validate } from '@angular/forms/signals';
import { requireText } from '../../core/helpers/validators';

const minLength = 8;
const missing = 'VALIDATION_MESSAGES.FILL_ALL_THE_FIELDS';

export interface NewPassword {
  password: string;
  confirmPassword: string;
}

/** @param isAllowed what the identity service says, if it keeps this user's password */
export const newPasswordSchema = (isAllowed: (password: string) => boolean) =>
  schema<NewPassword>((path) => {
    validate(path.password, requireText(missing));
    // An empty value breaks this rule as well as the one above, so the order makes the missing
    // text the first error.
    validate(path.password, ({ value }) =>
      value().length < minLength
        ? { kind: 'short', message: 'VALIDATION_MESSAGES.PASSWORD_LENGTH_ERROR' }
        : null,
    );
    validate(path.password, ({ value }) =>
      isAllowed(value())
        ? null
        : { kind: 'policy', message: 'VALIDATION_MESSAGES.PASSWORD_REQUIREMENTS' },
    );
    required(path.confirmPassword, { message: missing });
    // Reading the other field through valueOf makes this rule run again when the password changes,
    // not just when the repetition does.
    validate(path.confirmPassword, ({ value, valueOf }) =>
      value() === valueOf(path.password)
        ? null
        : { kind: 'mismatch', message: 'VALIDATION_MESSAGES.PASSWORD_MISMATCH' },
    );
  });

import { Directive, booleanAttribute, input } from '@angular/core';
import { FieldMessages } from './field-error';

/** What every kind of field is told about the texts around its control. */
@Directive()
export abstract class FieldFrame {
  /** Label, hint and error are translation keys or finished texts. */
  readonly label = input.required<string>();
  readonly hint = input('');
  /** An error from outside the form's rules, such as a server's refusal. It shows at once. */
  readonly error = input<string | undefined>('');
  /** "invalid" stands for every kind but "required" that has no text of its own. */
  readonly messages = input<FieldMessages>({});
  /** Marks the label with a star. */
  readonly mandatory = input(false, { transform: booleanAttribute });
  /** Shows errors while the user types, not only once the field was left. */
  readonly eager = input(false, { transform: booleanAttribute });
}

import { isPresent } from '../helpers/blank';

/** A button as callers of `showAlert` describe it; what is blank takes a default. */
export interface AlertChoice {
  /** A translation key or a finished text. */
  text?: string;
  role?: string;
  id?: string;
  class?: string;
  /** What the alert answers when this button is chosen. */
  confirm?: unknown;
  /** The same for the second and third of three buttons. */
  value?: unknown;
  /** Names of inputs, themselves translation keys, that must be filled in before this button works. */
  requiredInputs?: readonly string[];
}

/** What the controls kit hands over: the values of the inputs, or nothing without inputs. */
export type InputValues = Readonly<Record<string, unknown>> | undefined;

export interface BuiltButton {
  text: string;
  role: string;
  id: string;
  cssClass: string;
  /** False keeps the alert open. */
  handler: (values?: InputValues) => boolean;
}

export interface AlertEvents {
  translate: (key: string) => string;
  answer: (result: unknown) => void;
  missing: (input: string) => void;
}

const cancel = {
  text: 'BUTTONS.CANCEL',
  role: 'cancel',
  id: 'cancel',
  class: 'warn-btn alert-cancel',
};
const ok = { text: 'BUTTONS.OK', role: 'ok', id: 'ok', class: 'warn-btn alert-ok' };
const other = { ...ok, text: '', role: '', id: '' };

/**
 * One button confirms, three offer two choices beside the way out, and any other number makes the
 * usual pair of "Cancel" and "OK".
 */
export function buildAlertButtons(
  given: readonly AlertChoice[],
  hasInputs: boolean,
  { translate, answer, missing }: AlertEvents,
): BuiltButton[] {
  const build = (
    choice: AlertChoice | undefined,
    defaults: typeof ok,
    result: (choice: AlertChoice, values: InputValues) => unknown,
  ): BuiltButton => ({
    text: translate(or(choice?.text, defaults.text)),
    role: or(choice?.role, defaults.role),
    id: or(choice?.id, defaults.id),
    cssClass: or(choice?.class, defaults.class),
    handler: (values) => {
      answer(result(choice ?? {}, values));
      return true;
    },
  });

  if (given.length === 1) return [build(given[0], ok, ({ confirm }) => or(confirm, true))];
  if (given.length === 3) {
    return [
      build(given[0], cancel, ({ confirm }) => or(confirm, false)),
      build(given[1], ok, ({ value }) => or(value, '')),
      build(given[2], other, ({ value }) => or(value, '')),
    ];
  }

  const confirm = build(given[1], ok, (choice, values) => or(choice.confirm, values ?? true));
  const required = hasInputs ? given[1]?.requiredInputs : undefined;
  return [
    build(given[0], cancel, (choice, values) => or(choice.confirm, values ?? false)),
    {
      ...confirm,
      handler: (values) => {
        const empty = validateRequiredInputs(values, required);
        if (empty === undefined) return confirm.handler(values);
        missing(empty);
        return false;
      },
    },
  ];
}

/** The first required input that is empty, if there is one. */
function validateRequiredInputs(
  values: InputValues,
  required: readonly string[] | undefined,
): string | undefined {
  return required?.find((name) => !isPresent(values?.[name]));
}

function or<T>(value: T | null | undefined, fallback: T): T {
  return isPresent(value) ? value : fallback;
}

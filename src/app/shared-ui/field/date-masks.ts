export const MAX_DATE_LENGTH = 10;

export interface MaskedText {
  text: string;
  caret: number;
}

/** A field's text and caret right after the user's edit. */
export interface TextEdit extends MaskedText {
  /** The character that Backspace took; none for any other edit, or when it took a selection. */
  erased?: string;
  isBackspace?: boolean;
}

export type DateMask = (edit: TextEdit) => MaskedText;

/** MM/DD/YYYY, where slashes that the user types stay, and Backspace takes one with its digit. */
export const formatDateInput: DateMask = (edit) => {
  if (hasDuplicateSlashes(edit.text)) return removeDuplicateSlashes(edit);
  return edit.isBackspace ? handleBackspace(edit) : processInput(withZeros(edit));
};

/** MM/DD/YYYY from the digits alone: the slashes are the mask's, whatever was typed or deleted. */
export const digitsDateMask: DateMask = (edit) => {
  const { text, caret } = edit.isBackspace ? edit : withZeros(edit);
  const mask = (typed: string) => autoInsertSlashes(typed.replace(/\D/g, '').slice(0, 8));
  return { text: mask(text), caret: mask(text.slice(0, caret)).length };
};

const monthFirst = /^(\d\d?)[-/.](\d\d?)[-/.](\d{4})$/;
const yearFirst = /^(\d{4})[-/.](\d\d?)[-/.](\d\d?)$/;

/** People write 4/9/1948: a part that they end after one digit, or a pasted date, gains its zeros. */
function withZeros({ text, caret }: MaskedText): MaskedText {
  if (caret === text.length) {
    const [, month, day, year] = monthFirst.exec(text) ?? [];
    const [, isoYear, isoMonth, isoDay] = yearFirst.exec(text) ?? [];
    const parts = isoYear ? [isoMonth, isoDay, isoYear] : [month, day, year];
    const whole = parts[0] && parts.map((part) => part.padStart(2, '0')).join('/');
    if (whole) return { text: whole, caret: whole.length };
  }
  const before = text.slice(0, caret).replace(/(?<![^/])[1-9][-/.]$/, (part) => `0${part[0]}/`);
  return { text: before + text.slice(caret), caret: before.length };
}

function hasDuplicateSlashes(text: string): boolean {
  return text.includes('//');
}

function removeDuplicateSlashes({ text, caret }: MaskedText): MaskedText {
  const collapsed = text.replace(/\/+/g, '/');
  return { text: collapsed, caret: Math.max(0, caret - (text.length - collapsed.length)) };
}

function handleBackspace({ text, caret, erased }: TextEdit): MaskedText {
  if (erased !== '/' || caret === 0) return { text, caret };
  return { text: text.slice(0, caret - 1) + text.slice(caret), caret: caret - 1 };
}

function processInput({ text, caret }: MaskedText): MaskedText {
  const formatted = formatValue(text).slice(0, MAX_DATE_LENGTH);
  // What stands before the caret is formatted alike, however many characters come or go.
  const before = formatValue(text.slice(0, caret));
  return { text: formatted, caret: Math.min(before.length, formatted.length) };
}

function formatValue(text: string): string {
  return autoInsertSlashes(cleanInput(text));
}

function cleanInput(text: string): string {
  return text
    .split('/', 3)
    .map((part) => part.replace(/\D/g, ''))
    .join('/');
}

function autoInsertSlashes(text: string): string {
  return [2, 5].reduce(
    (value, place) =>
      value.length > place && value[place] !== '/'
        ? `${value.slice(0, place)}/${value.slice(place)}`
        : value,
    text,
  );
}

/*
 * Checks what a chosen button answers and whether the alert closes, for different numbers of
 * buttons. A helper builds the alert, runs one button's handler and collects what reached the two
 * callbacks. The first table covers texts and answers, the second the inputs that hold the alert
 * open. Translated texts get the prefix "t:", so a text that skipped translation would fail.
 */
import { AlertChoice, InputValues, buildAlertButtons } from './alert-buttons';

/** Chooses a button of the built alert and tells what the alert answered. */
function choose(given: AlertChoice[], index: number, values?: InputValues) {
  const answer = vi.fn();
  const missing = vi.fn();
  const events = { translate: (key: string) => `t:${key}`, answer, missing };
  // Passing values is what tells the builder that the alert has inputs; without them no required
  // input is checked.
  const button = buildAlertButtons(given, values !== undefined, events)[index];
  const closes = button.handler(values);
  return { button, closes, answers: answer.mock.calls.flat(), missing: missing.mock.calls.flat() };
}

/**
 * A fourth entry turns these into the usual pair: B's `value` is then ignored, and without a
 * `confirm` it answers true.
 */
const three = [{ text: 'A' }, { text: 'B', value: 'b' }, { text: 'C' }];
const reason = { name: 'Reason', REASON: 'late' };

it.each<[string, AlertChoice[], number, InputValues, string, unknown]>([
  ['no buttons, cancel', [], 0, undefined, 'BUTTONS.CANCEL', false],
  ['no buttons, OK', [], 1, undefined, 'BUTTONS.OK', true],
  ['no buttons, OK with inputs', [], 1, reason, 'BUTTONS.OK', reason],
  ['one button', [{}], 0, undefined, 'BUTTONS.OK', true],
  ['one button with an answer', [{ text: 'X', confirm: 'x' }], 0, undefined, 'X', 'x'],
  [
    'two buttons that say no and yes',
    [{ confirm: 'n' }, { confirm: 'y' }],
    1,
    undefined,
    'BUTTONS.OK',
    'y',
  ],
  ['three buttons, the way out', three, 0, undefined, 'A', false],
  ['three buttons, second', three, 1, undefined, 'B', 'b'],
  ['three buttons, third without a value', three, 2, undefined, 'C', ''],
  ['four buttons, of which two count', [...three, {}], 1, undefined, 'B', true],
])('answers for %s', (_, given, index, values, text, expected) => {
  const { button, closes, answers } = choose(given, index, values);
  expect(button.text).toBe(`t:${text}`);
  expect(closes).toBe(true);
  expect(answers).toEqual([expected]);
});

it.each<[string, InputValues, unknown[], string[]]>([
  ['blank', { REASON: '  ', NOTE: '' }, [], ['REASON']],
  ['filled in', { REASON: 'late', NOTE: 'x' }, [{ REASON: 'late', NOTE: 'x' }], []],
])('keeps the alert open while a required input is missing: %s', (_, values, answers, missing) => {
  // With both inputs blank only REASON is reported, as the check stops at the first empty one.
  const result = choose([{}, { requiredInputs: ['REASON', 'NOTE'] }], 1, values);
  expect(result).toMatchObject({ answers, missing, closes: missing.length === 0 });
});

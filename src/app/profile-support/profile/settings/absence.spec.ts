/*
 * Checks the absence rules as plain functions, without a component. The cases start from one
 * complete absence and patch single fields, so each row shows just what makes the difference.
 */
import { absenceOf, isAbsenceSavable, outOfOfficeInfoOf, usableFields } from './absence';

/**
 * The period spans the night of 14 March 2027, when New York moves its clocks forward.
 */
const away = {
  enableOutOfOffice: true,
  statusMessage: 'Away',
  startDate: '2027-03-13',
  startTime: '22:30',
  endDate: '2027-03-15',
  endTime: '08:00',
};

it('shows a period that crosses a clock change in the zone of whoever looks', () => {
  const stored = outOfOfficeInfoOf(away, 'America/New_York');
  expect(absenceOf(stored, 'America/New_York')).toEqual(away);
  // 22:30 in New York is still five hours behind UTC, which gives 03:30 the next day. 08:00 on the
  // 15th is only four hours behind, which gives 12:00.
  expect(absenceOf(stored, 'UTC')).toMatchObject({
    startDate: '2027-03-14',
    startTime: '03:30',
    endTime: '12:00',
  });
});

// A period without an end is fine, but a date without its time is not. The last row lacks a time
// too and passes, because the absence is off and has no message.
it.each([
  [{}, true],
  [{ endDate: '', endTime: '' }, true],
  [{ startTime: '' }, false],
  [{ endTime: '' }, false],
  [{ endDate: '2027-03-13', endTime: '22:30' }, false],
  [{ endTime: '', enableOutOfOffice: false, statusMessage: '' }, true],
])('an absence with %j can be saved: %s', (change, isSavable) => {
  expect(isAbsenceSavable({ ...away, ...change })).toBe(isSavable);
});

const noEnd = { endDate: '', endTime: '' };
const noPeriod = { ...noEnd, startDate: '', startTime: '' };

// In the last row the absence is inactive but its period is still filled in, so only the clear
// buttons work.
it.each([
  [{ ...noPeriod, enableOutOfOffice: false, statusMessage: '  ' }, ''],
  [{ ...noPeriod, enableOutOfOffice: false }, 'startDate'],
  [{ ...noEnd, startTime: '' }, 'startDate startTime clearStart'],
  [noEnd, 'startDate startTime clearStart endDate'],
  [{}, 'startDate startTime clearStart endDate endTime clearEnd'],
  [{ enableOutOfOffice: false, statusMessage: '' }, 'clearStart clearEnd'],
])('with %j these take taps: %s', (change, names) => {
  // The names are joined in the order in which usableFields returns its keys, so reordering them
  // there breaks these expectations.
  const usable = Object.entries(usableFields({ ...away, ...change })).filter(([, isOn]) => isOn);
  expect(usable.map(([name]) => name).join(' ')).toBe(names);
});

import { changedFields, mergeRecord } from '../../../core/helpers/merge-record';
import { patientData, therapyChange, visitAssignToStaff, withTherapy } from './form-changes';
import { recurrenceChange, toggleMultipleDates } from './schedule-changes';
import { ofNewVisit, opened, weekly } from './testing';
import { inputRules } from './user-changes';
import { type VisitForm, newVisitForm } from './visit-form';

const blank = newVisitForm({ date: '2027-03-10', time: '23:10' });
const context = opened({ staffId: '34,38' });
const loaded = context.stored.form;
const series = opened(weekly, 2).stored.form;
const therapy = { id: 662, therapyName: 'Vancomycin', duration: 90 };
const [ann, priya] = loaded.assignees;

it.each<[string, VisitForm, VisitForm, string[]]>([
  ['a visit that nobody touched', loaded, { ...loaded }, []],
  ['a title', loaded, { ...loaded, visitTitle: 'Check' }, ['visitTitle']],
  ['other sites to search in', loaded, { ...loaded, siteNames: [7, 9] }, []],
  ['a therapy whose record has come', loaded, withTherapy(loaded, therapy), []],
  [
    'the same staff, picked again',
    loaded,
    { ...loaded, assignees: [priya, { ...ann, name: 'A' }] },
    [],
  ],
  [
    'staff who were taken out and put back',
    loaded,
    visitAssignToStaff(visitAssignToStaff(loaded, [], context), [ann, priya], context),
    [],
  ],
  [
    'a switch that was turned on and off',
    blank,
    recurrenceChange(recurrenceChange(blank, true, ofNewVisit), false, ofNewVisit),
    [],
  ],
  [
    'dates that were asked for and given up',
    blank,
    toggleMultipleDates(toggleMultipleDates(blank, true, '2027-03-10'), false, '2027-03-10'),
    [],
  ],
  [
    'another weekday',
    series,
    { ...series, repeat: { ...series.repeat, weekdays: ['WE', 'FR'] } },
    ['repeat'],
  ],
])('finds what the user changed: %s', (_case, untouched, form, names) => {
  expect(changedFields(untouched, form, inputRules)).toEqual(names);
});

it('keeps what came along with a choice', () => {
  const row = { userid: 62, displayname: 'George', site_id: '9', mobile: '1', country_code: '+1' };
  const picked = patientData(blank, { row, label: 'George' }, ofNewVisit);
  const form = therapyChange(picked, therapy, ofNewVisit);
  expect(mergeRecord(blank, form, blank, inputRules).record).toEqual(form);
});

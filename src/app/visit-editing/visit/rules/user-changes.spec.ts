/*
 * Checks inputRules through the two helpers that use them. The first table lists edits and the
 * form fields that changedFields should report, with many cases where the form was touched but
 * nothing really changed. The later tests merge the user's form into a newer state of the visit
 * with mergeRecord, and look at the merged values and at the fields reported as undone.
 */
import type { VisitRecord } from '../../../schedule-center';
import { changedFields, mergeRecord } from '../../../core/helpers/merge-record';
import { patientData, therapyChange, visitAssignToStaff, withTherapy } from './form-changes';
import { recurrenceChange, toggleMultipleDates } from './schedule-changes';
import { onRevisedChange } from './series';
import { ofNewVisit, opened, weekly } from './testing';
import { inputRules } from './user-changes';
import { type VisitForm, newVisitForm } from './visit-form';

const blank = newVisitForm({ date: '2027-03-10', time: '23:10' });
/**
 * Two staff ids are needed, because the cases below reorder the assignees, take them out and hand
 * the visit to one of them.
 */
const context = opened({ staffId: '34,38' });
const loaded = context.stored.form;
const series = opened(weekly, 2).stored.form;
/**
 * The id equals the dosageAppointment of the default record, and 90 minutes is the length of its
 * visit from 11:00 to 12:30. Applying it to `loaded` must therefore count as no change.
 */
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
  // The form before the edits comes first. An empty list means that the user has changed nothing
  // worth saving.
  expect(changedFields(untouched, form, inputRules)).toEqual(names);
});

it('keeps what came along with a choice', () => {
  const row = { userid: 62, displayname: 'George', site_id: '9', mobile: '1', country_code: '+1' };
  const picked = patientData(blank, { row, label: 'George' }, ofNewVisit);
  const form = therapyChange(picked, therapy, ofNewVisit);
  // The stored state equals the untouched one here, so nothing competes with the input. The whole
  // form has to survive, including the fields that patientData and therapyChange filled in by
  // themselves.
  expect(mergeRecord(blank, form, blank, inputRules).record).toEqual(form);
});

/**
 * At the fixed clock this series is under way, so giving it to other staff makes onRevisedChange
 * split it.
 */
const running = opened({ ...weekly, endTime: '12:00' }, 2);
const handedOver = visitAssignToStaff(loaded, [priya], context);

// The columns are the form as loaded, the user's input, the record fields that were stored
// meanwhile, the values expected after the merge, and the fields reported as undone. In the last
// case the stored start moved from 11:00 to 10:00 while the end stayed at 12:00, so only startTime
// is reported.
it.each<[string, VisitForm, VisitForm, Partial<VisitRecord>, Partial<VisitForm>, string[]]>([
  [
    'keeps an answer from those who have not given it',
    loaded,
    handedOver,
    { staffId: '34,38', staffVisitStatusId: '3', staffReasonForCancel: 'Ill' },
    { staffPartnerVisitStatus: 1, staffReasonForCancel: '' },
    ['staffPartnerVisitStatus', 'staffReasonForCancel'],
  ],
  [
    'gives no visit back to those who have lost it',
    loaded,
    { ...loaded, totalMileage: '12' },
    { staffId: '7', staffVisitStatusId: '1', visitAddress: '2 Elm Street' },
    { totalMileage: '12', staffPartnerVisitStatus: 1, visitAddress: '2 Elm Street' },
    [],
  ],
  [
    'tells of new times that a split series would lose',
    running.stored.form,
    onRevisedChange(visitAssignToStaff(running.stored.form, [priya], running), running),
    { ...weekly, startTime: '10:00', endTime: '12:00' },
    { startTime: '11:00' },
    ['startTime'],
  ],
])('%s', (_case, before, input, fields, expected, undone) => {
  // The newer state is built from the default record plus `fields`, not from the loaded form, so a
  // case must repeat what it wants to keep, such as `weekly`.
  const latest = opened(fields, 2).stored.form;
  const merged = mergeRecord(before, input, latest, inputRules);
  // Only the named fields are compared here, whereas the list of undone fields must match exactly.
  expect(merged.record).toMatchObject(expected);
  expect(merged.undone).toEqual(undone);
});

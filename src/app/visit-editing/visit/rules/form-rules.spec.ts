/*
 * Checks the visit form's rules without rendering anything: the tests build a form and a context,
 * run plain functions over them and compare the outcome. Contexts come either from `ofNewVisit`,
 * which has no stored visit, or from `opened`, whose argument overrides the record that counts as
 * saved. Several functions treat a stored visit differently, so the context matters as much as the
 * fields. Tests with several steps feed one result into the next, which is how choices that are
 * taken back are covered.
 */
import type { VisitPermissionContext } from '../../../schedule-center';
import { chooseFiles, isTooLarge } from './file-choice';
import {
  patientData,
  subcontractChange,
  therapyChange,
  visitAssignToStaff,
  visitationTypeChange,
} from './form-changes';
import { type VisitAction, blockingFields, formErrors } from './form-errors';
import { firstStart } from './first-start';
import { recurrenceChange, startDateChange, timeZoneChange } from './schedule-changes';
import { checkUserStatus, staffStatusChange, withStatusOfStaffing } from './statuses';
import { ofNewVisit, opened, weekly } from './testing';
import { type VisitContext, type VisitForm, newVisitForm } from './visit-form';
import { fieldLocks, offeredActions, visitRights } from './visit-rights';

const blank = newVisitForm({ date: '2027-03-10', time: '23:10' });
const [ann, priya] = [[{ id: '34', name: 'Ann' }], [{ id: '38', name: 'Priya' }]];
const chair = { visitationType: '2', visitChair: { id: '611', name: '' } };
const future = { startAt: '2027-04-01', endAt: '2027-04-01' };
const unassigned = { staffId: '', assignedToUserId: '[]', staffVisitStatusId: '0' };
const started = { actualTimeIn: '2027-03-03T11:05', actualStartTime: '2027-03-03T11:05' };
const stopped = { ...started, actualEndTime: '2027-03-03T12:20' };
const done = { staffVisitStatusId: '4', patientVisitStatusId: '4' };

const formOf = ({ stored }: VisitContext) => stored?.form ?? blank;
/**
 * Joins the names of the flags that are on, in the object's own key order, so the expected strings
 * fix that order too.
 */
const trueKeys = (flags: object) =>
  Object.entries(flags)
    .flatMap(([name, isOn]) => (isOn ? name : []))
    .join(' ');

function rightsOf(user: Partial<VisitPermissionContext>, { stored }: VisitContext) {
  // A nurse with id 34, the same as in `ann`, and no wider rights; what a case passes as `user` is
  // spread last and wins.
  const nurse = { allowRole: false, createModifyOwn: false, currentUserId: 34, staffIds: ['34'] };
  return visitRights({ ...nurse, visitData: stored?.record, ...user }, !!user.allowRole);
}

// A digit is an option that can be chosen, "." one that is greyed out.
it.each<[VisitContext, Partial<VisitForm>, string, string]>([
  [ofNewVisit, {}, '0.....', '0....'],
  [ofNewVisit, { assignees: ann, staffPartnerVisitStatus: 2 }, '.12...', '01...'],
  [ofNewVisit, { subcontracted: true, organization: 'A' }, '012...', '0....'],
  [ofNewVisit, chair, '.12...', '0....'],
  [opened(), { staffPartnerVisitStatus: 1 }, '12.45', '0....'],
  [opened({ staffVisitStatusId: '1' }), {}, '.12345', '0....'],
  [opened(), {}, '12.45', '0123.'],
  [opened(weekly, 2), {}, '12..5', '0123.'],
  [opened(future), { staffPartnerVisitStatus: 5 }, '12..5', '0....'],
  [opened(done), {}, '......', '.....'],
  [opened(unassigned), {}, '......', '.....'],
  [opened(unassigned), chair, '012345', '.....'],
])('offers the statuses of case %#', (context, fields, staff, patient) => {
  const options = checkUserStatus({ ...formOf(context), ...fields }, context);
  // One character per option makes position, number and state visible at once: '12.45' is five
  // options, the third greyed out.
  const shown = Object.values(options).map((list) =>
    list.map(({ value, disabled }) => (disabled ? '.' : value)).join(''),
  );
  expect(shown).toEqual([staff, patient]);
});

it('lets the statuses follow the staff', () => {
  const context = opened();
  const statuses = (form: VisitForm) => [form.staffPartnerVisitStatus, form.patientVisitStatus];
  // Other staff haven't answered yet, so both statuses start over; the stored people bring back
  // the stored 2 and 1, and nobody leaves 0 and 0.
  const other = visitAssignToStaff(context.stored.form, priya, context);
  expect(statuses(other)).toEqual([1, 0]);
  expect(statuses(visitAssignToStaff(other, ann, context))).toEqual([2, 1]);
  expect(statuses(visitAssignToStaff(other, [], context))).toEqual([0, 0]);

  const completed = staffStatusChange(context.stored.form, 4, context);
  expect(statuses(completed)).toEqual([4, 4]);
  // The date entered while completed must vanish as well, which is why the whole form is compared.
  const undone = staffStatusChange({ ...completed, actualDate: '2027-03-03' }, 2, context);
  expect(undone).toEqual(context.stored.form);
});

it("leaves the patient's answer alone when the staff cancels", () => {
  const context = opened({ patientVisitStatusId: '2', patientReasonForCancel: 'In hospital' });
  expect(staffStatusChange(context.stored.form, 5, context)).toMatchObject({
    patientVisitStatus: 2,
    patientReasonForCancel: 'In hospital',
  });
});

it('keeps a new chair visit confirmed when the staff picker closes empty', () => {
  const booked = withStatusOfStaffing({ ...blank, ...chair }, blank, ofNewVisit);
  // Clearing the staff sets the status to unassigned, although the chair still stands; the second
  // `withStatusOfStaffing` has to bring back 2.
  const cleared = visitAssignToStaff(booked, [], ofNewVisit);
  expect(withStatusOfStaffing(cleared, booked, ofNewVisit).staffPartnerVisitStatus).toBe(2);
});

it('sends nobody to the home of a patient who comes to a chair', () => {
  // Each step starts from the one before. Type '1' copies the patient's address, '2' drops it
  // because it was the home's, '3' keeps what was typed by hand, and '1' puts the home address
  // back over it.
  const atHome = visitationTypeChange({ ...blank, patientAddress: '18 Alder Lane' }, '1');
  const inChair = visitationTypeChange(atHome, '2');
  const typed = visitationTypeChange({ ...inChair, visitAddress: 'By the side door' }, '3');
  const backHome = visitationTypeChange(typed, '1');
  expect([atHome, inChair, typed, backHome].map((form) => form.visitAddress)).toEqual([
    ...['18 Alder Lane', '', 'By the side door', '18 Alder Lane'],
  ]);
});

it("takes a partner's organisation, and a caregiver's phone", () => {
  const partner = { ...blank, assignees: [{ id: '81', name: 'Lu', organization: 'Aldermoor' }] };
  expect(subcontractChange(partner, true, ofNewVisit).organization).toBe('Aldermoor');

  const row = {
    ...{ userid: 62, displayname: 'George', site_id: '9', mobile: '1', country_code: '+1' },
    ...{ caregiver_userid: 71, caregiverMobile: '2', caregiverCountryCode: '+44' },
    country_iso_code: 'us',
  };
  // The caregiver has both an id and a mobile number, so phone and country are theirs. As +44
  // isn't the patient's +1, the country's ISO code stays empty. Without a shipping address, no
  // visit type replaces the one that was reset.
  expect(patientData({ ...blank, ...chair }, { row, label: 'George' }, ofNewVisit)).toMatchObject({
    ...{ siteName: 9, phoneNumber: '2', countryId: '+44', countryIsoCode: '' },
    ...{ visitationType: '', visitChair: null },
  });
});

it.each([
  ['leaves the staff of another site behind', 7, false, []],
  ['keeps the staff of the same site', 9, false, priya],
  ['keeps users who may plan only their own visits', 7, true, priya],
])('a patient of site 9 %s', (_what, siteName, staysAssigned, assignees) => {
  const form = { ...blank, siteName, assignees: priya };
  const picked = { row: { userid: 62, displayname: 'George', site_id: '9' }, label: 'George' };
  // Only the first case clears the staff: site 7 gives way to 9 and `staysAssigned` is false. In
  // the second the site doesn't change, and in the third the flag keeps them.
  const next = patientData(form, picked, ofNewVisit, staysAssigned);
  expect(next).toMatchObject({ siteName: 9, assignees });
});

it.each([
  ['emptied', [undefined], '12:30'],
  ['emptied and chosen again', [undefined, 662], '12:30'],
  ['replaced', [663], '11:45'],
  ['replaced and chosen again', [663, 662], '12:30'],
])('the length of a stored visit whose therapy is %s', (_, ids, endTime) => {
  const context = opened();
  // The stored visit runs from 11:00 to 12:30 with therapy 662. Emptying it, or choosing 662 right
  // after, leaves the end alone; 663 brings its 45 minutes and thus 11:45; going from 663 back to
  // 662 takes the stored 90 minutes again, not the 45 given here.
  const form = ids.reduce<VisitForm>((before, id) => {
    const therapy = id ? { id, therapyName: 'IVIG', duration: 45 } : undefined;
    return therapyChange(before, therapy, context);
  }, context.stored.form);
  expect(form.endTime).toBe(endTime);
});

describe("a partner's visit", () => {
  const nadia = { id: '81', name: 'Nadia', organization: 'Aldermoor' };
  const theirs = { ...blank, assignees: [nadia], subcontracted: true, organization: 'Aldermoor' };
  const subcontract = { subContractedStatus: '1', organizationName: 'Aldermoor' };
  // Not every record names an assignee's organisation.
  const stored = opened({
    ...{ staffId: '81', assignedToUserId: '[{"userid":"81","displayname":"Nadia"}]' },
    ...subcontract,
  });
  // An organisation that is empty, not missing, marks the assignee as ours: `??` stops at the
  // empty text and doesn't fall back on the visit's organisation. Handing over to another of ours
  // therefore ends nothing.
  const coordinated = opened({
    assignedToUserId: '[{"userid":"34","displayname":"Ann","organization":""}]',
    ...subcontract,
  });
  const lu = { id: '82', name: 'Lu', organization: 'Birchwood' };

  it.each<[string, VisitContext, (typeof ann)[], boolean]>([
    ['an own nurse', ofNewVisit, [priya], false],
    ['nobody yet', ofNewVisit, [[]], true],
    ['an own nurse, once it was stored', stored, [priya], false],
    ['an own nurse, after nobody', stored, [[], priya], false],
    ['an own nurse, too', stored, [[{ id: '81', name: 'Nadia' }, ...priya]], true],
    ['its partner again', stored, [[], [{ id: '81', name: 'Nadia' }]], true],
    ['an own nurse, and back', stored, [priya, [nadia]], true],
    ['another partner, and back', stored, [[lu], priya, [nadia]], true],
    ['another coordinator of ours', coordinated, [priya], true],
    ['a partner for a moment', coordinated, [[lu], priya], true],
  ])('given to %s follows the assignment', (_, context, assignments, subcontracted) => {
    // Replays the picks one after another. After nobody, the form has no partner left to compare
    // with, so `visitAssignToStaff` must go by the stored form to see that an own nurse takes
    // over.
    const form = assignments.reduce<VisitForm>(
      (before, assignees) => visitAssignToStaff(before, assignees, context),
      context.stored?.form ?? theirs,
    );
    const organization = subcontracted ? 'Aldermoor' : '';
    expect(form).toMatchObject({ subcontracted, organization });
  });

  it('that is new stays theirs when another one of ours coordinates it', () => {
    const coordinatedByAnn = { ...theirs, assignees: ann };
    expect(visitAssignToStaff(coordinatedByAnn, priya, ofNewVisit)).toMatchObject({
      ...{ subcontracted: true, organization: 'Aldermoor' },
    });
  });

  it('that comes back to its nurse is as it was stored', () => {
    const { form } = stored.stored;
    const theirOwn = visitAssignToStaff(form, priya, stored);
    expect(theirOwn.staffPartnerVisitStatus).toBe(1);
    const assignees = [nadia];
    // `assignees` differs from the stored list by the organisation that the record left out; the
    // other fields must match what was stored.
    expect(visitAssignToStaff(theirOwn, assignees, stored)).toEqual({ ...form, assignees });
  });
});

it('moves a computed end, and its rule, over midnight', () => {
  const long = therapyChange(blank, { id: 1, therapyName: 'IVIG', duration: 240 }, ofNewVisit);
  // 23:10 plus 240 minutes is 03:10 on the next day.
  expect(long).toMatchObject({ endDate: '2027-03-11', endTime: '03:10' });
  const repeating = recurrenceChange(long, true, ofNewVisit);
  // The start moves two days, the end with it, and the rule takes the weekday of the new date, a
  // Friday.
  expect(startDateChange(repeating, '2027-03-12', ofNewVisit)).toMatchObject({
    ...{ endDate: '2027-03-13', endOn: '2027-03-14' },
    repeat: { cadence: 'weekly', weekdays: ['FR'] },
  });
});

it.each([
  ['now', undefined, '10:10', ['2027-03-10', '10:30']],
  ['just before midnight', undefined, '23:40', ['2027-03-11', '00:00']],
  ['on a tapped day', { date: '2027-03-17' }, '10:10', ['2027-03-17', '10:30']],
  ['on a tapped day before midnight', { date: '2027-03-17' }, '23:40', ['2027-03-17', '23:30']],
  ['at a tapped hour', { date: '2027-03-17', time: '09:15' }, '10:10', ['2027-03-17', '09:15']],
])('a visit that is planned %s starts at a plain time', (_when, slot, time, expected) => {
  // Without a tapped day, 23:40 rolls over to 00:00 of the next day; with one, it falls back to
  // 23:30 to stay on it. A tapped 09:15 isn't rounded.
  const start = firstStart(slot, { date: '2027-03-10', time });
  expect([start.date, start.time]).toEqual(expected);
});

it.each([
  ['tapped', '2027-03-10T23:10-05:00', ['2027-03-11', '04:10', '04:40']],
  ['typed', '2027-03-10T23:00-05:00', ['2027-03-10', '23:10', '23:40']],
  ['proposed', '', ['2027-03-10', '23:10', '23:40']],
])('shows a %s hour in another zone', (_, tapped, expected) => {
  const form = { ...blank, timeZone: 'America/New_York' };
  // A tapped moment that is still the form's start is converted: 23:10 at -05:00 is 04:10 in
  // London. Where the start differs from it, or `Date.parse('')` gives NaN, the clock time stays
  // and only its zone changes.
  const next = timeZoneChange(form, 'Europe/London', Date.parse(tapped), ofNewVisit);
  expect([next.startDate, next.startTime, next.endTime]).toEqual(expected);
});

it.each<[VisitAction, Partial<VisitForm>, boolean, string[]]>([
  ['save-as-draft', { visitationType: '' }, true, []],
  ['save-as-draft', { patientID: '', endTime: '11:00' }, true, ['patientName', 'endTime']],
  ['save', { assignees: [], subcontracted: true }, true, ['organization']],
  [
    'save',
    { assignees: [], visitationType: '2' },
    true,
    ['visitationTypeLocation', 'visitAssignedTo'],
  ],
  ['update', { staffPartnerVisitStatus: 5 }, true, ['staffReasonForCancel']],
  [
    'update',
    { staffPartnerVisitStatus: 4, therapyType: null },
    false,
    ['actualDate', 'actualTimeIn', 'actualTimeOut', 'totalMileage'],
  ],
])('%s with %o is blocked by its fields', (action, fields, allowRole, blocking) => {
  const context = opened();
  // The case's fields are laid over a stored form without errors, so what is listed stems from
  // them alone. In the last case the missing therapy type is an error too, yet it isn't listed, as
  // this user can't edit all fields.
  const errors = formErrors({ ...context.stored.form, ...fields }, context);
  expect(blockingFields(action, errors, rightsOf({ allowRole }, context))).toEqual(blocking);
});

const scheduler = { allowRole: true };
/**
 * The full set of lock names, in key order; cases that leave one open cut it out of this text.
 */
const everything = 'details operational assignees dates times timeZone seriesEndDate';

it.each<[Partial<VisitPermissionContext>, VisitContext, string, string]>([
  [{}, ofNewVisit, everything, 'send'],
  [{ createModifyOwn: true }, ofNewVisit, 'assignees', 'send'],
  [scheduler, opened(future), '', 'viewHistory start delete update'],
  [scheduler, opened(weekly, 2), 'dates times', 'viewHistory delete update'],
  [
    scheduler,
    opened({ ...weekly, untilDate: '2027-03-09' }, 2),
    'dates times timeZone seriesEndDate',
    'viewHistory delete update',
  ],
  [
    scheduler,
    opened(done),
    'dates timeZone seriesEndDate',
    'viewHistory reviewComplete delete update',
  ],
  [scheduler, opened({ ...done, visitStatusId: '4' }), everything, 'viewHistory delete update'],
  [{}, opened(), everything.replace(' operational', ''), 'viewHistory start complete update'],
  [{}, opened(started), everything.replace(' operational', ''), 'viewHistory stop update'],
  [{}, opened(stopped), everything.replace(' operational', ''), 'viewHistory complete update'],
  [{}, opened(done), everything, 'viewHistory update'],
  [{ staffIds: ['38'] }, opened(), everything, 'viewHistory update'],
])('locks fields and offers buttons in case %#', (user, context, locks, buttons) => {
  const rights = rightsOf(user, context);
  expect(trueKeys(fieldLocks(rights, context))).toBe(locks);
  expect(trueKeys(offeredActions(formOf(context), rights, context))).toBe(buttons);
});

it('takes each file of an allowed type once, up to the limit', () => {
  const names = ['Report (final).pdf', 'notes.txt', 'scan.PDF', 'old one.png', 'scan.PDF', 'pdf'];
  // Names are cleaned before they are compared, so 'old one.png' meets the taken 'old_one.png' and
  // is dropped silently, like the second 'scan.PDF'. The bare 'pdf' has no dot, hence no
  // extension, and is refused.
  const { accepted, refused } = chooseFiles(
    names.map((name) => new File(['x'], name)),
    ['old_one.png'],
  );
  expect(accepted.map(({ name }) => name)).toEqual(['Report__final_.pdf', 'scan.PDF']);
  expect(refused).toEqual(['notes.txt', 'pdf']);
  const half = 10 * 1024 * 1024;
  // The limit itself is already too large: 20,971,519 bytes pass, 20,971,520 don't. One size is
  // given as text, since both forms are accepted.
  expect([half - 1, half].map((size) => isTooLarge([{ size }, { size: `${half}` }]))).toEqual([
    false,
    true,
  ]);
});

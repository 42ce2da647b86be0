/*
 * Runs a real VisitSaver against a stubbed service and store, to pin down what it sends when a
 * save is tried again. The saver remembers the new half of a split and the visits the user may not
 * have heard of, so several tests go on with the same instance after a first save and then compare
 * the recorded requests. The form is for patient '61' throughout; a plan for '62' stands for a
 * change of patient.
 */
import { TestBed } from '@angular/core/testing';
import { firstValueFrom, of, throwError } from 'rxjs';
import { Failures } from '../../../core/ui/failures';
import { TextService } from '../../../core/ui/text-service';
import { VisitScheduleService } from '../../../schedule-center';
import type { SavePlan } from '../rules/save-plan';
import { opened, weekly } from '../rules/testing';
import { VisitSaver } from './visit-saver';
import { VisitStore } from './visit-store';

const saved = (key: string) => of({ success: true, data: { visitKey: key, visitId: 9 } });
const planOf = (newSeries: object) =>
  ({ kind: 'split', newSeries, oldSeries: { patientId: '61' } }) as SavePlan;

/**
 * What a test passes in comes last and so replaces the defaults. By default getVisits answers
 * without data, so no stored attachments are found.
 */
function saverWith(service: object): VisitSaver {
  TestBed.configureTestingModule({
    providers: [
      VisitSaver,
      {
        provide: VisitScheduleService,
        useValue: { oldToNewSeries: () => of({}), getVisits: () => of({}), ...service },
      },
      {
        provide: VisitStore,
        useValue: { stored: () => opened(weekly).stored, form: () => ({ patientID: '61' }) },
      },
      { provide: Failures, useValue: { answerOf: firstValueFrom } },
      { provide: TextService, useValue: {} },
    ],
  });
  return TestBed.inject(VisitSaver);
}

it.each([
  ['the same patient on the old series, which hands them on', '61', 'old'],
  ["another patient on the new series, out of the former one's sight", '62', 'new'],
])('a split puts the files of %s', async (_, patientId, visitKey) => {
  const fileAttach = vi.fn((_upload: FormData) => of({ success: true }));
  const saver = saverWith({
    // The keys tell the halves apart: manageVisit creates the new one, manageVisitData ends the
    // old one. The old series is for '61', so a new one for '61' leaves the files with 'old', and
    // one for '62' sends them to 'new'.
    manageVisit: () => saved('new'),
    manageVisitData: () => saved('old'),
    fileAttach,
  });
  const files = { files: [new File(['orders'], 'orders.pdf')], removed: [] };
  const outcome = await saver.manageVisit(planOf({ patientId }), files);

  expect(outcome).toEqual({ success: true, upload: 'sent' });
  expect(fileAttach.mock.calls.map(([upload]) => upload.get('visit'))).toEqual([visitKey]);
});

/**
 * An error like this counts as a lost answer, after which the server may have done the work; a
 * reply with success: false counts as a refusal.
 */
const noAnswer = () => throwError(() => 'Error Code: 0,  Message: ');
const [maria, george] = [{ patientId: '61' }, { patientId: '62' }];
const renamed = { ...maria, visitTitle: 'Dressing' };

it.each<[string, object, object[], string[]]>([
  ['the same again', maria, [maria], ['old']],
  ['something else for the same patient', renamed, [maria], ['new', 'old']],
  ['another patient', george, [maria, george], ['old']],
])('a split whose old half has not ended goes on with %s', async (_, next, created, changed) => {
  const manageVisit = vi.fn((_info: object) => saved('new'));
  const put = vi.fn((key: string) => saved(key));
  put.mockImplementationOnce(noAnswer);
  const saver = saverWith({ manageVisit, manageVisitData: put });
  const none = { files: [], removed: [] };
  await saver.manageVisit(planOf(maria), none);
  // Drops the calls of the first try, so that put shows the second alone. manageVisit isn't
  // cleared and lists what both tries created.
  put.mockClear();
  expect(await saver.manageVisit(planOf(next), none)).toEqual({ success: true });
  expect(manageVisit.mock.calls.map(([info]) => info)).toEqual(created);
  expect(put.mock.calls.map(([key]) => (key === 'new' ? 'new' : 'old'))).toEqual(changed);
});

it('a new half that may have a change whose answer was lost is changed back', async () => {
  const put = vi.fn((key: string) => saved(key));
  put.mockImplementationOnce(noAnswer).mockImplementationOnce(noAnswer);
  const saver = saverWith({ manageVisit: () => saved('new'), manageVisitData: put });
  // The third save equals what was first created, yet it can't be skipped: the lost change to
  // renamed left isInDoubt set, so the new half is put once more before the old one.
  for (const info of [maria, renamed, maria]) {
    await saver.manageVisit(planOf(info), { files: [], removed: [] });
  }
  // The old half at the first try, the new one at the second, and both at the last.
  expect(put.mock.calls.map(([key]) => key === 'new')).toEqual([false, true, true, false]);
});

it.each([
  ['as it is', {}, ['old']],
  ['renamed, with what she has answered', { visitTitle: 'Dressing' }, ['new 2', 'old']],
])("another nurse's new half is found after a lost answer, and left %s", async (_, next, puts) => {
  const startAt = '2027-03-17T12:30:00';
  const sent = {
    ...{ ...maria, startAt, endAt: startAt, repeatType: 'weekly', locationTimezone: 'UTC' },
    ...{ assignedTo: ['38'], staffConfirmation: '1', patientConfirmation: '0' },
  };
  const record = { id: 9, patientId: 61, startAt, endAt: startAt, patientVisitStatusId: 0 };
  // Both have the same patient and times, so the staff decides: '34' isn't the '38' that was sent,
  // and ann is passed over.
  const records: Record<string, object> = {
    ann: { ...record, staffId: '34' },
    new: { ...record, staffId: '38', staffVisitStatusId: 2 },
  };
  const listed = Object.keys(records).map((visitKey) => ({ visitKey, repeatType: 'weekly' }));
  const manageVisit = vi.fn(noAnswer);
  const put = vi.fn((key: string, _body: { staffConfirmation?: string }) => saved(key));
  const saver = saverWith({
    ...{ manageVisit, manageVisitData: put },
    getVisits: (_query: object, key?: string) =>
      of({ success: true, data: key ? records[key] : listed }),
  });
  const none = { files: [], removed: [] };
  await saver.manageVisit(planOf(sent), none);
  // The elements are evaluated in order, so unfinishedSplit is read after findNewHalf has stored
  // what it found; before that it would be undefined.
  expect([await saver.findNewHalf(), saver.unfinishedSplit]).toEqual([true, '2027-03-17']);
  expect(await saver.manageVisit(planOf({ ...sent, ...next }), none)).toEqual({ success: true });
  expect(manageVisit).toHaveBeenCalledOnce();
  // When renamed, the new half is sent with staffVisitStatusId 2 from its record as '2', not with
  // the '1' of the plan, since neither the confirmations nor the staff were changed.
  const changed = put.mock.calls.map(([key, { staffConfirmation = '' }]) =>
    key === 'new' ? `new ${staffConfirmation}` : 'old',
  );
  expect(changed).toEqual(puts);
});

it.each([
  ['lost', '61', noAnswer(), ['new']],
  ['not waited for, while its files were sent,', '61', saved('new'), ['new']],
  ['refused', '61', of({ success: false }), []],
  ["lost, but is another patient's,", '62', noAnswer(), []],
])('a new visit that was %s is found before the next save', async (_, patientId, reply, found) => {
  const startAt = '2027-03-10T12:30:00';
  // Both visits are on the same day, so it is the comparison of start times that drops the one at
  // 11:00 and keeps the one at 12:30.
  const listed = ['2027-03-10T11:00:00', startAt].map((startDate, at) => ({
    ...{ startDate, visitKey: ['earlier', 'new'][at] },
  }));
  const saver = saverWith({
    manageVisit: () => reply,
    getVisits: () => of({ success: true, data: listed }),
  });
  const info = { patientId, startAt, locationTimezone: 'UTC', assignedTo: [] };
  const plan = { kind: 'create', visits: [{ date: '2027-03-10', info }] };
  await saver.manageVisit(plan as unknown as SavePlan, { files: [], removed: [] });
  // Without checks, the result comes from earlier tries alone. The refused visit isn't remembered;
  // the lost one for '62' is, but stays out while the form has '61'.
  const overlaps = await saver.findOverlaps([]);
  expect(overlaps?.map(({ visitKey }) => visitKey)).toEqual(found);
});

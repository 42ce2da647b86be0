/*
 * Drives a real VisitStore through start, change and set, then checks its signals or the save plan
 * made from them. Only the permission service is a stub. The tests about series call start twice,
 * as when a page loads its visit again, to see which edits outlive the newer record.
 */
import { TestBed } from '@angular/core/testing';
import { VisitPermissionService } from '../../../schedule-center';
import { type VisitAction, blockingFields } from '../rules/form-errors';
import { planSave } from '../rules/save-plan';
import { revisedEndDateChange, startTimeChange } from '../rules/schedule-changes';
import { now, opened, weekly } from '../rules/testing';
import { VisitAttachments } from './visit-attachments';
import { VisitStore } from './visit-store';

function createStore(): VisitStore {
  const permissions = {
    // Spreading the page last hands the store's visitData and staffIds on unchanged.
    getCreateVisitContext: (page: object) => ({ allowRole: true, createModifyOwn: false, ...page }),
    mayEditCompletedVisits: () => true,
  };
  TestBed.configureTestingModule({
    providers: [
      ...[VisitAttachments, VisitStore],
      { provide: VisitPermissionService, useValue: permissions },
    ],
  });
  return TestBed.inject(VisitStore);
}

it.each<[VisitAction, string[]]>([
  ['update', ['phoneNumber', 'visitTitle']],
  ['save-as-draft', ['visitTitle']],
])("%s is blocked by the rules of the form's schema", (action, blocking) => {
  const store = createStore();
  const { stored } = opened();
  store.start({ ...stored.form, visitTitle: ' ', phoneNumber: 'x' }, stored);
  expect(blockingFields(action, store.errors(), store.rights()).sort()).toEqual(blocking);
});

it.each([
  ['ends when the series does now', '', '2027-03-24'],
  ['keeps the last day that was picked', '2027-04-07', '2027-04-07'],
])('a new half %s', (_, picked, until) => {
  // Comes before the store is created, which reads Date.now() while its fields are initialised and
  // again in start and change.
  vi.useFakeTimers({ now, toFake: ['Date'] });
  onTestFinished(() => void vi.useRealTimers());
  const store = createStore();
  const [{ stored }, shorter] = [weekly, { ...weekly, untilDate: '2027-03-24' }].map((fields) =>
    opened(fields, 2),
  );
  store.start(stored.form, stored);
  store.set({ assignees: [{ id: '38', name: 'Priya' }] });
  // The picked 2027-04-07 is not the series' last day, so the second start keeps it. Unpicked, the
  // half still ends with the series and moves to 2027-03-24, which is not before its start on
  // 2027-03-17.
  if (picked) store.change((form) => revisedEndDateChange(form, picked));
  store.start(shorter.stored.form, shorter.stored);
  expect(store.form().revised).toMatchObject({ startDate: '2027-03-17', until });
});

it('one visit of a series that has got a record of its own sends no rule', () => {
  const store = createStore();
  const [series, own] = [opened(weekly), opened({ startAt: '2027-03-17', endAt: '2027-03-17' })];
  store.start(series.stored.form, series.stored);
  store.change((form, context) => startTimeChange(form, '14:00', context));
  // The edited time has to survive this merge, while the repeat rule has to come from the newer
  // record.
  store.start(own.stored.form, own.stored);
  expect(planSave(store.form(), store.context(), { isDraft: false })).toMatchObject({
    info: { startAt: '2027-03-17T14:00Z', repeatType: 'none', until: '' },
  });
});

/*
 * Runs one refresh against a fake server and store. Only forms with a draft ID that are not yet
 * submitted are asked about, and only an answer that is not blank may change a record and reach
 * the store.
 */
import { TestBed } from '@angular/core/testing';
import { of } from 'rxjs';
import { HttpService } from '../../core/http/http-service';
import { PersistentService } from '../../core/storage/persistent-service';
import { DraftStatuses, UploadedForm } from './draft-statuses';

it('keeps what the servers say of each form that may still change', async () => {
  // Draft 71 is answered twice: the first entry counts, and its numeric ID still matches the
  // form's '71'.
  const doGet = vi.fn(() =>
    of({
      data: [
        { draftId: 71, status: 'Submitted' },
        { draftId: '71', status: 'Draft' },
        { draftId: '72', status: '' },
      ],
    }),
  );
  const updateOfflineFormStatus = vi.fn(() => Promise.resolve());
  TestBed.configureTestingModule({
    providers: [
      { provide: HttpService, useValue: { doGet } },
      { provide: PersistentService, useValue: { updateOfflineFormStatus } },
    ],
  });
  const drafts = TestBed.inject(DraftStatuses);
  // Forms 3 and 4 are not asked about: one is submitted, the other has no draft ID.
  const forms: UploadedForm[] = [
    { offlineFormId: 1, draftuniqueID: '71', status: 'Synced' },
    { offlineFormId: 2, draftuniqueID: '72', status: 'Synced' },
    { offlineFormId: 3, draftuniqueID: '73', status: 'Submitted' },
    { offlineFormId: 4, draftuniqueID: '', status: 'Draft' },
  ];
  await drafts.refresh(drafts.unsettled(forms));

  expect(doGet).toHaveBeenCalledWith(
    expect.objectContaining({ extraParams: { draftIds: '71,72' } }),
  );
  // Form 2 stays 'Synced' because its answer is blank.
  expect(forms.map(({ status }) => status)).toEqual(['Submitted', 'Synced', 'Submitted', 'Draft']);
  expect(updateOfflineFormStatus.mock.calls).toEqual([[1, 'Submitted']]);
});

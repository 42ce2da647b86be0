import { TestBed } from '@angular/core/testing';
import { VisitPermissionService } from '../../../schedule-center';
import { type VisitAction, blockingFields } from '../rules/form-errors';
import { opened } from '../rules/testing';
import { VisitAttachments } from './visit-attachments';
import { VisitStore } from './visit-store';

it.each<[VisitAction, string[]]>([
  ['update', ['phoneNumber', 'visitTitle']],
  ['save-as-draft', ['visitTitle']],
])("%s is blocked by the rules of the form's schema", (action, blocking) => {
  const permissions = {
    getCreateVisitContext: (page: object) => ({ allowRole: true, createModifyOwn: false, ...page }),
    mayEditCompletedVisits: () => true,
  };
  TestBed.configureTestingModule({
    providers: [
      ...[VisitAttachments, VisitStore],
      { provide: VisitPermissionService, useValue: permissions },
    ],
  });
  const store = TestBed.inject(VisitStore);
  const { stored } = opened();
  store.start({ ...stored.form, visitTitle: ' ', phoneNumber: 'x' }, stored);
  expect(blockingFields(action, store.errors(), store.rights()).sort()).toEqual(blocking);
});

import { TestBed } from '@angular/core/testing';
import { of } from 'rxjs';
import { Failures } from '../../../core/ui/failures';
import { TextService } from '../../../core/ui/text-service';
import { VisitScheduleService } from '../../../schedule-center';
import type { SavePlan } from '../rules/save-plan';
import { opened, weekly } from '../rules/testing';
import { NewVisits } from './new-visits';
import { VisitSaver } from './visit-saver';
import { VisitStore } from './visit-store';

it.each([
  ['the same patient on the old series, which hands them on', '61', 'old'],
  ["another patient on the new series, out of the former one's sight", '62', 'new'],
])('a split puts the files of %s', async (_, patientId, visitKey) => {
  const saved = (key: string) => () => of({ success: true, data: { visitKey: key, visitId: 9 } });
  const fileAttach = vi.fn((_upload: FormData) => of({ success: true }));
  const service = {
    manageVisit: saved('new'),
    manageVisitData: saved('old'),
    oldToNewSeries: () => of({}),
    fileAttach,
  };
  TestBed.configureTestingModule({
    providers: [
      VisitSaver,
      NewVisits,
      { provide: VisitScheduleService, useValue: service },
      { provide: VisitStore, useValue: { stored: () => opened(weekly).stored } },
      { provide: Failures, useValue: {} },
      { provide: TextService, useValue: {} },
    ],
  });
  const plan = { kind: 'split', newSeries: { patientId }, oldSeries: { patientId: '61' } };
  const files = { files: [new File(['orders'], 'orders.pdf')], removed: [] };
  const outcome = await TestBed.inject(VisitSaver).manageVisit(plan as SavePlan, files);

  expect(outcome).toEqual({ success: true, upload: 'sent' });
  expect(fileAttach.mock.calls.map(([upload]) => upload.get('visit'))).toEqual([visitKey]);
});

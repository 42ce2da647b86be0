/*
 * Opens the choice of an admission from a button, and shows the list of admissions by itself. A
 * click hands the current request to AdmissionChoice, and what its callback gets leaves as the
 * chosen output, where the gallery records it. The list needs no caller, so its state names the
 * component directly and adds the user it is shown as.
 */
import { Component, inject, input, output } from '@angular/core';
import {
  AdmissionChoice,
  AdmissionRecord,
  AdmissionRequest,
} from '../../../src/app/core/people/admission-choice';
import { ADMISSION_CHOOSER } from '../../../src/app/core/people/admission-chooser';
import { AdmissionListComponent } from '../../../src/app/patients';
import { AdmissionComponent } from '../../../src/app/patients/admissions/admission-component';
import type { GalleryStates } from '../state';

/**
 * AdmissionChoice is provided here, next to the chooser token, so that it is created in this
 * component's injector and finds this chooser. The token holds a function returning a promise of
 * the component, the shape that a lazy import has too.
 */
@Component({
  template: '<button type="button" (click)="choose()">Choose</button>',
  providers: [
    AdmissionChoice,
    { provide: ADMISSION_CHOOSER, useValue: () => Promise.resolve(AdmissionComponent) },
  ],
})
class Caller {
  readonly request = input.required<AdmissionRequest>();
  readonly chosen = output<AdmissionRecord | false>();

  private readonly choice = inject(AdmissionChoice);

  protected choose(): void {
    // The answer comes through the callback, not the returned promise, which is why that is
    // dropped. The request is read at the click, so inputs changed by a test count from the next
    // click.
    void this.choice.selectAdmission(this.request(), (admission) => this.chosen.emit(admission));
  }
}

export const states: GalleryStates = {
  chooser: { component: Caller, inputs: { request: { userId: 104, admissionId: 'adm-104-2' } } },
  'new-chat': {
    component: Caller,
    inputs: { request: { userId: 61, from: 'PatientStartNewChat' } },
  },
  list: { component: AdmissionListComponent, inputs: { patientID: 61 }, as: 'patient' },
};

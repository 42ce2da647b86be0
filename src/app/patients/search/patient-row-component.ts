/*
 * Draws one row of the patient search. The name comes straight from the record, while
 * `describePatient` works out the birth date and the lines below it; a row without a birth date
 * shows no brackets.
 */
import { Component, computed, inject, input } from '@angular/core';
import { TextService } from '../../core/ui/text-service';
import { describePatient } from './patient-row';
import type { PatientRecord } from './patient-search.records';

/** The texts of one row, worked out once however many pages follow. */
@Component({
  selector: 'app-patient-row',
  styles: `
    @use '../shared/patient-styles' as patient;

    b {
      font-weight: 600;
    }
    span {
      white-space: nowrap;
    }
    small {
      @include patient.detail;
    }
  `,
  template: `
    <b>{{ patient().firstname }} {{ patient().lastname }}</b>
    @if (view().born; as born) {
      &ngsp;<span>({{ born }})</span>
    }
    @for (line of view().lines; track $index) {
      <small>{{ line }}</small>
    }
  `,
})
export class PatientRowComponent {
  readonly patient = input.required<PatientRecord>();

  private readonly texts = inject(TextService);
  /**
   * The arrow function keeps `translate` bound to its service and leaves `describePatient` free of
   * injection.
   */
  protected readonly view = computed(() =>
    describePatient(this.patient(), (key) => this.texts.translate(key)),
  );
}

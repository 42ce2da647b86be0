/*
 * Shows a patient's name with a second line built from the date of birth and the record number.
 * The line follows the `patient` input through a computed value, and its paragraph is left out
 * when neither detail is known.
 */
import { Component, computed, inject, input } from '@angular/core';
import { formatCalendarDay } from '../../core/helpers/dates';
import { TextService } from '../../core/ui/text-service';
import type { NamedPatient } from './patient-record';

/** Stands above whatever is about one patient: names repeat, so it tells more than the name. */
@Component({
  selector: 'app-patient-heading',
  template: `
    <h2>{{ patient().displayName }}</h2>
    @if (details()) {
      <p>{{ details() }}</p>
    }
  `,
  styles: `
    :host {
      display: block;
      padding: 12px 0;
      overflow-wrap: anywhere;
    }

    h2 {
      margin: 0;
      font-size: 1.25rem;
      font-weight: 600;
    }

    p {
      margin: 0;
      color: var(--vorabel-text-secondary);
      font-size: 0.875rem;
    }
  `,
})
export class PatientHeadingComponent {
  readonly patient = input.required<NamedPatient>();

  private readonly texts = inject(TextService);

  /**
   * Pairs without a value are dropped before joining, so a missing birth date leaves no label and
   * no stray separator. With both there, the dot stands between them; with none, the result is an
   * empty text, which hides the paragraph.
   */
  protected readonly details = computed(() => {
    const { dateOfBirth, patientIdentity } = this.patient();
    return [
      ['LABELS.DATE_OF_BIRTH', formatCalendarDay(dateOfBirth)],
      ['GENERAL.MRN', patientIdentity?.IdentityValue],
    ]
      .filter(([, value]) => value)
      .map(([label, value]) => `${this.texts.translate(String(label))} ${value}`)
      .join(' · ');
  });
}

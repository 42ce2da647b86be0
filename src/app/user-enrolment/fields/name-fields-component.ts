/*
 * Renders a person's first and last name as two mandatory inputs side by side. Each input is bound
 * to a field of the signal form that the parent passes in, so typing changes the parent's draft
 * directly and no copy has to be kept in step here.
 */
import { Component, input } from '@angular/core';
import { FormField } from '@angular/forms/signals';
import { FieldComponent } from '../../shared-ui/field/field-component';
import type { Fields, PersonDraft } from './person-draft';

@Component({
  selector: 'app-name-fields',
  imports: [FieldComponent, FormField],
  template: `
    <div class="pair">
      <app-field mandatory [label]="firstLabel()">
        <input autocomplete="off" autocapitalize="words" [formField]="fields().firstName" />
      </app-field>
      <app-field mandatory [label]="lastLabel()">
        <input autocomplete="off" autocapitalize="words" [formField]="fields().lastName" />
      </app-field>
    </div>
  `,
  styleUrl: './form-styles.scss',
})
export class NameFieldsComponent {
  readonly fields = input.required<Fields<Pick<PersonDraft, 'firstName' | 'lastName'>>>();
  readonly firstLabel = input.required<string>();
  readonly lastLabel = input.required<string>();
}

/*
 * Renders label and value pairs as a description list, translating the labels but showing the
 * values as they are.
 */
import { Component, input } from '@angular/core';
import { TranslatePipe } from '../../core/ui/translate-pipe';

export interface Fact {
  /** A translation key or a finished text. */
  label: string;
  /**
   * Null and undefined leave the value blank, while the row and its label stay.
   */
  value: string | number | null | undefined;
}

/** Labels beside their values. */
@Component({
  selector: 'app-fact-list',
  imports: [TranslatePipe],
  template: `
    <dl>
      @for (fact of facts(); track $index) {
        <div>
          <dt>{{ fact.label | translate }}:</dt>
          <dd>{{ fact.value }}</dd>
        </div>
      }
    </dl>
  `,
  styleUrl: './fact-list-component.scss',
})
export class FactListComponent {
  readonly facts = input.required<readonly Fact[]>();
}

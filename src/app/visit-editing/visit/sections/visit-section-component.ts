/*
 * Ties a native details element to the store in both directions: isOpen decides whether it is
 * unfolded, and its toggle event writes the state back, so opening by code and by hand share one
 * state.
 */
import { Component, inject, input } from '@angular/core';
import { TranslatePipe } from '../../../core/ui/translate-pipe';
import type { SectionId } from '../rules/form-errors';
import { VisitStore } from '../services/visit-store';

/** A card of the visit form that folds away. */
@Component({
  selector: 'app-visit-section',
  imports: [TranslatePipe],
  template: `
    <details
      #panel
      [id]="section()"
      [open]="store.isOpen(section())"
      (toggle)="store.setOpen(section(), panel.open)"
    >
      <summary>{{ label() | translate }}</summary>
      <div><ng-content /></div>
    </details>
  `,
  styleUrl: './visit-section-component.scss',
})
export class VisitSectionComponent {
  /**
   * Also the element's id, by which SectionScroller finds the card.
   */
  readonly section = input.required<SectionId>();
  readonly label = input.required<string>();

  protected readonly store = inject(VisitStore);
}

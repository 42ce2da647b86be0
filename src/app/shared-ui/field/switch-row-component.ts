/*
 * Draws a labelled checkbox as a switch and hands each change back to the parent through the
 * two-way `isOn`.
 */
import { Component, input, model } from '@angular/core';
import { TranslatePipe } from '../../core/ui/translate-pipe';

@Component({
  selector: 'app-switch-row',
  imports: [TranslatePipe],
  template: `
    <label>
      <span>{{ label() | translate }}</span>
      <input
        #box
        type="checkbox"
        role="switch"
        [checked]="isOn()"
        [disabled]="isLocked()"
        (change)="isOn.set(box.checked)"
      />
    </label>
  `,
  styleUrl: './switch-row-component.scss',
})
export class SwitchRowComponent {
  readonly label = input.required<string>();
  readonly isOn = model.required<boolean>();
  /**
   * Only disables the box; the parent can still change `isOn` while it is locked.
   */
  readonly isLocked = input(false);
}

/*
 * Offers the kinds of checkbox as buttons and hands the pressed one to Modals as the popover's
 * result. The component places no field and keeps no answer, so acting on the choice is left to
 * the code that opened it.
 */
import { Component, inject, input } from '@angular/core';
import { Modals } from '../../core/ui/modals';
import { TranslatePipe } from '../../core/ui/translate-pipe';

export type MorePalette = 'group' | 'withLabel' | 'withoutLabel';

/** Asks which kind of checkbox is wanted, and closes with the answer. */
@Component({
  selector: 'app-signature-more-palettes',
  imports: [TranslatePipe],
  template: `
    @if (checkBoxGroupAllowed()) {
      <button type="button" id="checkbox-group" (click)="choose('group')">
        {{ 'LABELS.CHECKBOX_GROUP' | translate }}
      </button>
    }
    <button type="button" id="checkbox-with-label" (click)="choose('withLabel')">
      {{ 'LABELS.ADD_CHECKBOX_WITH_LABEL' | translate }}
    </button>
    <button type="button" id="checkbox-without-label" (click)="choose('withoutLabel')">
      {{ 'LABELS.ADD_CHECKBOX_WITHOUT_LABEL' | translate }}
    </button>
  `,
  styles: `
    @use 'control-styles' as control;

    :host {
      display: grid;
      padding: 4px;
    }
    button {
      @include control.button;
      @include control.focus(-2px);

      text-align: start;
    }
  `,
})
export class SignatureMorePalettesComponent {
  /**
   * Without this input the group button is not rendered, so a caller has to allow groups
   * explicitly.
   */
  readonly checkBoxGroupAllowed = input(false);

  private readonly modals = inject(Modals);

  protected choose(wanted: MorePalette): void {
    // The promise is dropped on purpose, as nothing here depends on the popover having closed.
    void this.modals.closePopover(wanted);
  }
}

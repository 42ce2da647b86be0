/*
 * Shows how many messages are ticked, in a status region that screen readers announce, and a
 * button that leaves the mode after the user confirms.
 */
import { Component, inject } from '@angular/core';
import { IonIcon } from '@ionic/angular/ion-icon';
import { addIcons } from 'ionicons';
import { close } from 'ionicons/icons';
import { TranslatePipe } from '../../core/ui/translate-pipe';
import { TagSelection } from './tag-selection';

/** Stands in place of the room's actions while messages are ticked. */
@Component({
  selector: 'app-selection-head',
  imports: [IonIcon, TranslatePipe],
  template: `
    <span role="status"
      >{{ selection.getSelectedTagCount() }}
      {{ 'MESSAGES.SELECTED_MESSAGE_COUNT' | translate }}</span
    >
    <button
      type="button"
      [attr.aria-label]="'BUTTONS.STOP_SELECTING' | translate"
      (click)="selection.clearTagMessageConfirm()"
    >
      <ion-icon name="close" aria-hidden="true" />
    </button>
  `,
  styles: `
    @use 'control-styles' as control;

    :host {
      display: flex;
      flex: none;
      align-items: center;
      gap: 4px;
    }
    button {
      @include control.icon-button;
    }
  `,
})
export class SelectionHead {
  /**
   * The count comes from the rows that are shown and can be tagged, so it falls when a filter
   * hides a ticked row.
   */
  protected readonly selection = inject(TagSelection);

  constructor() {
    // Registers the icon that the template asks for by name.
    addIcons({ close });
  }
}

/*
 * Draws the button that switches the reader's translation on and off. It keeps no state: a click
 * flips the signal in RoomTranslation, and aria-pressed and the colours follow it.
 */
import { Component, inject } from '@angular/core';
import { IonIcon } from '@ionic/angular/ion-icon';
import { addIcons } from 'ionicons';
import { language } from 'ionicons/icons';
import { TranslatePipe } from '../../core/ui/translate-pipe';
import { RoomTranslation } from './room-translation';

@Component({
  selector: 'app-translate-button',
  imports: [IonIcon, TranslatePipe],
  template: `
    @let isOn = translation.toggleTranslationCheck();
    <button
      type="button"
      [attr.aria-label]="'BUTTONS.TRANSLATE_MESSAGES' | translate"
      [attr.aria-pressed]="isOn"
      (click)="translation.enableTranslation()"
    >
      <ion-icon name="language" aria-hidden="true" [class.translate-selected]="!isOn" />
    </button>
  `,
  styles: `
    @use 'control-styles' as control;

    button {
      @include control.icon-button;
    }
    button[aria-pressed='true']:enabled {
      background: var(--ion-color-primary);
      color: var(--ion-color-primary-contrast);
    }
  `,
})
export class TranslateButton {
  /**
   * RoomTranslation isn't provided in root, so a provider above this component must supply the
   * instance that the rows use too.
   */
  protected readonly translation = inject(RoomTranslation);

  constructor() {
    addIcons({ language });
  }
}

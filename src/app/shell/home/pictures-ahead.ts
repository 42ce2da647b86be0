import { Component, inject, signal } from '@angular/core';
import { IonIcon } from '@ionic/angular/ion-icon';
import { WarmUp } from '../../core/state/warm-up';

/**
 * Holds the pictures that most pages have and the home page lacks, unseen. The browser builds a
 * document for each at its first use, which would otherwise be while the next page opens.
 */
@Component({
  selector: 'app-pictures-ahead',
  imports: [IonIcon],
  template: `
    @if (isDue()) {
      <i class="back"></i>
      <i class="arrow"></i>
      <ion-icon src="assets/icon/material-svg/magnify.svg" aria-hidden="true" />
    }
  `,
  styles: `
    @use 'control-styles' as control;

    :host {
      position: absolute;
      visibility: hidden;
    }
    .back {
      @include control.back-arrow;
    }
    .arrow {
      @include control.arrow;
    }
  `,
})
export class PicturesAhead {
  protected readonly isDue = signal(false);

  constructor() {
    inject(WarmUp).add(() => this.isDue.set(true));
  }
}

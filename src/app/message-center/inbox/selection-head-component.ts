import { Component, ElementRef, afterNextRender, inject, viewChild } from '@angular/core';
import { IonIcon } from '@ionic/angular/ion-icon';
import { addIcons } from 'ionicons';
import { trashOutline } from 'ionicons/icons';
import { TranslatePipe } from '../../core/ui/translate-pipe';
import { pinIcons } from './pin-icons';
import { ThreadMenu } from './thread-menu';
import { ThreadSelection } from './thread-selection';

/** Takes the search bar's place while threads are being selected. */
@Component({
  selector: 'app-selection-head',
  imports: [IonIcon, TranslatePipe],
  templateUrl: './selection-head-component.html',
  styleUrl: './selection-head-component.scss',
})
export class SelectionHeadComponent {
  protected readonly menu = inject(ThreadMenu);
  protected readonly selection = inject(ThreadSelection);
  private readonly all = viewChild.required<ElementRef<HTMLElement>>('all');

  constructor() {
    addIcons({ trashOutline, ...pinIcons });
    // The keyboard goes on from here, ahead of the rows' check boxes.
    afterNextRender(() => this.all().nativeElement.focus());
  }
}

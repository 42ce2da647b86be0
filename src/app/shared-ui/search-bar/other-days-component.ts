import { Component, output } from '@angular/core';
import { TranslatePipe } from '../../core/ui/translate-pipe';

/** Below the last row of a list that leaves out others for their days. */
@Component({
  selector: 'app-other-days',
  imports: [TranslatePipe],
  template: `
    {{ 'MESSAGES.MORE_ON_OTHER_DAYS' | translate }}
    <button type="button" (click)="showAll.emit()">
      {{ 'BUTTONS.SHOW_ALL_DAYS' | translate }}
    </button>
  `,
  styleUrl: './other-days-component.scss',
})
export class OtherDaysComponent {
  readonly showAll = output<void>();
}

/*
 * Shows a visit's history in a closable popup: the entries come in through one input, in the order
 * the caller gives them, and the header's close event calls the function from `injectClose`.
 */
import { Component, input } from '@angular/core';
import { IonContent } from '@ionic/angular/ion-content';
import { injectClose } from '../../../schedule-center';
import { HeaderPlainComponent } from '../../../shared-ui/header/header-plain-component';

/**
 * With no id to go by, the template tracks the entries by their index.
 */
export interface HistoryEntry {
  activity_description: string;
}

@Component({
  selector: 'app-view-history',
  imports: [HeaderPlainComponent, IonContent],
  template: `
    <app-header-plain
      headerTitle="TITLES.VISIT_SCHEDULE_HISTORY"
      type="rightCloseIcon"
      (close)="dismiss()"
    />
    <ion-content>
      <!-- Nothing else in it takes the focus, and the keyboard must be able to scroll it. -->
      <ol tabindex="0">
        @for (entry of historyData(); track $index) {
          <li>{{ entry.activity_description }}</li>
        }
      </ol>
    </ion-content>
  `,
  styles: `
    ol {
      margin: 0;
      padding: 0;
      outline-offset: -2px;
      list-style: none;
    }
    li {
      padding: 12px 16px;
      border-bottom: 1px solid var(--vorabel-line);
      line-height: 1.4;
      overflow-wrap: anywhere;
    }
  `,
})
export class ViewHistoryComponent {
  /**
   * Empty until a caller passes entries, which leaves the list blank; nothing here sorts or
   * fetches them.
   */
  readonly historyData = input<readonly HistoryEntry[]>([]);

  protected readonly dismiss = injectClose();
}

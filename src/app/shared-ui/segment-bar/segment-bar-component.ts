import { Component, input, model } from '@angular/core';
import { IonLabel } from '@ionic/angular/ion-label';
import { IonSegment } from '@ionic/angular/ion-segment';
import { IonSegmentButton } from '@ionic/angular/ion-segment-button';
import { TranslatePipe } from '../../core/ui/translate-pipe';

export interface Segment {
  value: string;
  /** Of the button's element. */
  id?: string;
  /** Translation keys: of the button, and of the page's title while the segment is chosen. */
  label: string;
  title: string;
}

export function segment(value: string, label: string, title = label): Segment {
  return { value, label, title };
}

/** The tabs between a page's header and its content. */
@Component({
  selector: 'app-segment-bar',
  imports: [IonLabel, IonSegment, IonSegmentButton, TranslatePipe],
  template: `
    <ion-segment
      mode="md"
      [scrollable]="true"
      [value]="selectedValue()"
      (ionChange)="selectedValue.set($any($event.detail.value))"
    >
      @for (segment of segments(); track segment.value) {
        <ion-segment-button mode="md" [attr.id]="segment.id" [value]="segment.value">
          <ion-label>{{ segment.label | translate }}</ion-label>
        </ion-segment-button>
      }
    </ion-segment>
  `,
  styles: `
    @use 'card-styles' as card;

    :host {
      display: block;
      border-bottom: 1px solid var(--vorabel-line);
      background: var(--vorabel-card);
    }
    ion-segment {
      display: flex;
      max-width: card.$column-width;
      margin: 0 auto;
    }
    ion-segment-button {
      --color: var(--vorabel-text-secondary);
      --padding-start: 6px;
      --padding-end: 6px;

      flex: 1 1 auto;
      min-width: min-content;
      max-width: none;
      font-size: 0.875rem;
      font-weight: 600;
      letter-spacing: 0;
      text-transform: none;
    }
    ion-segment-button ion-label {
      margin-block: 4px;
      line-height: 1.25;
      white-space: normal;
    }
  `,
})
export class SegmentBarComponent {
  readonly segments = input.required<readonly Segment[]>();
  readonly selectedValue = model.required<string>();
}

/*
 * Shows a picture and leaves enlarging it to ZoomGestures, which is handed the image element. The
 * image's load and error events move the state on from 'awaited'; a new address sets it back.
 */
import { Component, ElementRef, input, linkedSignal, viewChild } from '@angular/core';
import { TranslatePipe } from '../../core/ui/translate-pipe';
import { ZoomGestures } from './zoom-gestures';

/** A picture to look at closely. */
@Component({
  selector: 'app-zoom-picture',
  imports: [TranslatePipe, ZoomGestures],
  template: `
    <div
      class="area"
      [attr.aria-label]="'LABELS.PICTURE' | translate"
      [appZoomGestures]="shown()?.nativeElement"
    >
      @if (state() === 'failed') {
        <p>{{ 'MESSAGES.PICTURE_NOT_LOADED' | translate }}</p>
      } @else {
        <img
          #picture
          alt=""
          draggable="false"
          [class.awaited]="state() === 'awaited'"
          [src]="url()"
          (load)="state.set('shown')"
          (error)="state.set('failed')"
        />
      }
    </div>
  `,
  styleUrl: './zoom-picture-component.scss',
})
export class ZoomPictureComponent {
  readonly url = input.required<string>();

  /**
   * Undefined while the failure message replaces the image; the gestures then have nothing to
   * enlarge.
   */
  protected readonly shown = viewChild<ElementRef<HTMLElement>>('picture');
  /**
   * Events can set it, yet a new url resets it. After a failure, that brings the image element
   * back for another try.
   */
  protected readonly state = linkedSignal<string, 'awaited' | 'shown' | 'failed'>({
    source: this.url,
    computation: () => 'awaited',
  });
}

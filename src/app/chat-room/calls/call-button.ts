/*
 * Shows one of two buttons, or none, according to calls.offer(): a labelled one to join a running
 * call, an icon to start a new one. Both lead to goToVideoChat(), which looks up for itself
 * whether a call is running, so the template passes no mode along.
 */
import { Component, inject } from '@angular/core';
import { IonIcon } from '@ionic/angular/ion-icon';
import { addIcons } from 'ionicons';
import { videocamOutline } from 'ionicons/icons';
import { TranslatePipe } from '../../core/ui/translate-pipe';
import { RoomCalls } from './room-calls';

/** Starts a video call in the room, or joins the one that runs there. */
@Component({
  selector: 'app-call-button',
  imports: [IonIcon, TranslatePipe],
  template: `
    @switch (calls.offer()) {
      @case ('join') {
        <button type="button" class="join" (click)="calls.goToVideoChat()">
          {{ 'BUTTONS.JOIN_CALL' | translate }}
        </button>
      }
      @case ('start') {
        <button
          type="button"
          class="start"
          [attr.aria-label]="'BUTTONS.START_VIDEO_CALL' | translate"
          (click)="calls.goToVideoChat()"
        >
          <ion-icon name="videocam-outline" aria-hidden="true" />
        </button>
      }
    }
  `,
  styles: `
    @use 'control-styles' as control;

    .start {
      @include control.icon-button;
    }

    .join {
      @include control.main-button;
    }
  `,
})
export class CallButton {
  protected readonly calls = inject(RoomCalls);

  constructor() {
    // Registers the icon under the name videocam-outline that the template uses; without it the
    // start button would have no picture.
    addIcons({ videocamOutline });
  }
}

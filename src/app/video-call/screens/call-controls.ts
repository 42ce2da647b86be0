/*
 * Hands its template the call given by the parent, the shared call state and the hang-up service,
 * and registers the icons that the template can name.
 */
import { Component, inject, input } from '@angular/core';
import { IonIcon } from '@ionic/angular/ion-icon';
import { addIcons } from 'ionicons';
import { call, cameraReverse, mic, micOff, videocam, videocamOutline } from 'ionicons/icons';
import { TranslatePipe } from '../../core/ui/translate-pipe';
import type { Call } from '../call/call';
import { CurrentCall } from '../call/current-call';
import { HangUp } from '../call/hang-up';

/** What lies over the pictures of a call, on the web and in the iOS app alike. */
@Component({
  selector: 'app-call-controls',
  imports: [IonIcon, TranslatePipe],
  templateUrl: './call-controls.html',
  styleUrl: './call-controls.scss',
})
export class CallControls {
  protected readonly current = inject(CurrentCall);
  protected readonly hangUp = inject(HangUp);

  readonly call = input.required<Call>();

  constructor() {
    // Has to happen before the icons are drawn: ion-icon looks them up by these keys, and addIcons
    // also files cameraReverse under camera-reverse.
    addIcons({ call, cameraReverse, mic, micOff, videocam, videocamOutline });
  }
}

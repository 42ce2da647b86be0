import { Component, DOCUMENT, OnDestroy, ViewEncapsulation, inject } from '@angular/core';
import { SharedService } from '../../core/state/shared-service';
import { TranslatePipe } from '../../core/ui/translate-pipe';
import { CurrentCall } from '../call/current-call';
import { IosMedia } from '../media/ios-media';
import { CallControls } from './call-controls';

const transparent = 'ios-video-call-set-background';

/** A call in the iOS app: only its controls, on a page through which the native picture shows. */
@Component({
  selector: 'app-video-call-page',
  imports: [CallControls, TranslatePipe],
  template: `
    <main [attr.aria-label]="'TITLES.VIDEO_CALL' | translate">
      @if (call(); as call) {
        <app-call-controls [call]="call" />
      }
    </main>
  `,
  // Everything between this page and the native view has to let it through.
  encapsulation: ViewEncapsulation.None,
  styles: `
    .ios-video-call-set-background,
    .ios-video-call-set-background body,
    .set-ios-video-call-bg {
      background: transparent;
    }
  `,
})
export class VideoCallPage implements OnDestroy {
  private readonly media = inject(IosMedia);
  private readonly root = inject(DOCUMENT).documentElement;
  private readonly shared = inject(SharedService);

  protected readonly call = inject(CurrentCall).call;

  ionViewWillEnter(): void {
    this.setShown(true);
    this.media.openConference();
  }

  ionViewDidLeave(): void {
    this.setShown(false);
  }

  ngOnDestroy(): void {
    this.setShown(false);
  }

  private setShown(isShown: boolean): void {
    this.root.classList.toggle(transparent, isShown);
    this.shared.isIOSVideoCallConnected.set(isShown);
    // A swipe back would leave the call running without its buttons.
    this.shared.isSwipeGestureEnabled.set(!isShown);
  }
}

import {
  Component,
  DestroyRef,
  ElementRef,
  afterNextRender,
  inject,
  viewChild,
} from '@angular/core';
import SignaturePad from 'signature_pad';
import { DeviceOrientation } from '../../core/device/device-orientation';
import { PlatformInfo } from '../../core/device/platform-info';
import { CommonService } from '../../core/ui/common-service';
import { Modals } from '../../core/ui/modals';
import { TranslatePipe } from '../../core/ui/translate-pipe';
import { padSize } from './pad-size';

const requiredId = 'signature-required';

/** The surface on which a signature is drawn; pages open it through `SignatureModal`. */
@Component({
  selector: 'app-signature',
  imports: [TranslatePipe],
  template: `
    <header>
      <button id="cancel" type="button" (click)="modals.close()">
        {{ 'BUTTONS.CANCEL' | translate }}
      </button>
      <h1>{{ 'TITLES.DRAW_YOUR_SIGNATURE' | translate }}</h1>
      <button id="accept" type="button" (click)="accept()">
        {{ 'BUTTONS.ACCEPT' | translate }}
      </button>
    </header>
    <div class="paper">
      <canvas
        #surface
        id="sign-pad"
        role="img"
        [attr.aria-label]="'TITLES.DRAW_YOUR_SIGNATURE' | translate"
      ></canvas>
    </div>
    <footer>
      <button id="clear" type="button" (click)="clear()">{{ 'BUTTONS.CLEAR' | translate }}</button>
    </footer>
  `,
  styleUrl: './signature-component.scss',
  host: { '[class.on-phone]': 'isDevice', '(window:resize)': 'fitWindow()' },
})
export class SignatureComponent {
  protected readonly modals = inject(Modals);
  private readonly common = inject(CommonService);
  private readonly platform = inject(PlatformInfo);
  protected readonly isDevice = inject(DeviceOrientation).isPhone;

  private readonly surface = viewChild.required<ElementRef<HTMLCanvasElement>>('surface');
  private pad?: SignaturePad;

  constructor() {
    afterNextRender(() => {
      this.pad = new SignaturePad(this.surface().nativeElement);
      this.fitWindow();
    });
    inject(DestroyRef).onDestroy(() => this.pad?.off());
  }

  protected accept(): void {
    if (this.pad && !this.pad.isEmpty()) {
      // It would lie over what is asked next.
      this.common.dismissPopover(requiredId);
      void this.modals.close({ imageData: this.pad.toDataURL('image/png') });
    } else {
      // On a phone it has no other place than over the pad.
      this.common.showMessage('VALIDATION_MESSAGES.SIGN_REQUIRED', {
        id: requiredId,
        autoDismissTimeOut: 1,
      });
    }
  }

  protected clear(): void {
    this.pad?.clear();
    this.fitWindow();
  }

  /** A phone is still turning when the pad opens. A new size would erase what is drawn, though. */
  protected fitWindow(): void {
    if (!this.pad?.isEmpty()) return;
    // The kit takes any window of middling size for a tablet's.
    const isTablet = this.platform.is('tablet') && !this.platform.is('desktop');
    const device = this.isDevice ? 'phone' : isTablet ? 'tablet' : 'browser';
    const size = padSize({ width: innerWidth, height: innerHeight }, device);
    Object.assign(this.surface().nativeElement, size);
    this.pad.clear();
  }
}

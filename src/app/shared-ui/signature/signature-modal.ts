import { Service, inject } from '@angular/core';
import { DeviceOrientation } from '../../core/device/device-orientation';
import { Modals } from '../../core/ui/modals';

/** Lets the user draw a signature. The pad loads when it is first needed. */
@Service()
export class SignatureModal {
  private readonly modals = inject(Modals);
  private readonly orientation = inject(DeviceOrientation);
  private isOpen = false;

  /**
   * The drawing as a PNG data URL, or nothing when the pad was closed without one. A phone is
   * turned on its side meanwhile.
   */
  async presentSignatureModal(): Promise<string | undefined> {
    // The second tap of a double tap must not get the drawing too, or it is stored twice.
    if (this.isOpen) return undefined;
    this.isOpen = true;
    try {
      return await this.orientation.inLandscape(() => this.draw());
    } finally {
      this.isOpen = false;
    }
  }

  private async draw(): Promise<string | undefined> {
    const result = await this.modals.askUntilClosed<{ imageData: string }>({
      component: import('./signature-component').then((m) => m.SignatureComponent),
      label: 'TITLES.DRAW_YOUR_SIGNATURE',
      cssClass: 'signature-modal',
    });
    return result?.imageData;
  }
}

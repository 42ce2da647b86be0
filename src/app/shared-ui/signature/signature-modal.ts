import { Service, inject } from '@angular/core';
import { ModalController } from '@ionic/angular/modal-controller';
import { DeviceOrientation } from '../../core/device/device-orientation';
import { TextService } from '../../core/ui/text-service';

/** Lets the user draw a signature. The pad loads when it is first needed. */
@Service()
export class SignatureModal {
  private readonly modals = inject(ModalController);
  private readonly orientation = inject(DeviceOrientation);
  private readonly texts = inject(TextService);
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
    const { SignatureComponent } = await import('./signature-component');
    const modal = await this.modals.create({
      component: SignatureComponent,
      htmlAttributes: { 'aria-label': this.texts.translate('TITLES.DRAW_YOUR_SIGNATURE') },
      cssClass: 'signature-modal',
    });
    const closed = modal.onDidDismiss<{ imageData: string }>();
    await modal.present();
    return (await closed).data?.imageData;
  }
}

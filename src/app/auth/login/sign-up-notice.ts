import { Service, inject } from '@angular/core';
import { ModalController } from '@ionic/angular/modal-controller';
import { SignUpComponent } from '../../shared-ui/sign-up/sign-up-component';

/** Tells who has no account how to get one. Load it when asked: sheets are big. */
@Service()
export class SignUpNotice {
  private readonly modals = inject(ModalController);

  async open(): Promise<void> {
    const sheet = await this.modals.create({
      component: SignUpComponent,
      mode: 'ios',
      initialBreakpoint: 0.3,
      breakpoints: [0.3, 0.5, 1],
    });
    await sheet.present();
  }
}

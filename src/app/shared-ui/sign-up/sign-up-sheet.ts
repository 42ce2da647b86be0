import { Service, inject } from '@angular/core';
import { ModalController } from '@ionic/angular/modal-controller';
import { oneAtATime } from '../../core/helpers/one-at-a-time';
import { TextService } from '../../core/ui/text-service';
import { SignUpComponent, sheetTitle } from './sign-up-component';

/** Opens the sheet about accounts over any page. Load it when asked: sheets are big. */
@Service()
export class SignUpSheet {
  private readonly modals = inject(ModalController);
  private readonly texts = inject(TextService);

  /** Tells how to get an account, or how to have one deleted. */
  readonly open = oneAtATime<[isDeleteAccount?: boolean]>(async (isDeleteAccount = false) => {
    const sheet = await this.modals.create({
      component: SignUpComponent,
      componentProps: { isDeleteAccount },
      htmlAttributes: { 'aria-label': this.texts.translate(sheetTitle(isDeleteAccount)) },
      mode: 'ios',
      initialBreakpoint: 0.3,
      breakpoints: [0.3, 0.5, 1],
    });
    await sheet.present();
  });
}

import { Service, inject } from '@angular/core';
import { ModalController } from '@ionic/angular/modal-controller';
import { TextService } from '../../../core/ui/text-service';
import type { FormViewData } from '../form-view-data';
import { type ChooserRequest, chooserModalId, chooserMode } from './chooser-request';
import { RecipientsComponent } from './recipients-component';

/** Opens the modal in which a form gets its patient or its recipients. */
@Service()
export class RecipientChooser {
  private readonly modals = inject(ModalController);
  private readonly texts = inject(TextService);

  /** Nothing when it was closed, or has sent or downloaded the form itself. */
  async choose(request: ChooserRequest): Promise<FormViewData | undefined> {
    const modal = await this.modals.create({
      id: chooserModalId,
      component: RecipientsComponent,
      componentProps: { request },
      htmlAttributes: { 'aria-label': this.texts.translate(chooserMode(request).title) },
    });
    const closed = modal.onDidDismiss<FormViewData | null>();
    await modal.present();
    return (await closed).data ?? undefined;
  }
}

import { Service, inject } from '@angular/core';
import { ModalController } from '@ionic/angular/modal-controller';
import { TextService } from '../../core/ui/text-service';
import type { TagModalParams, TagModalResult } from './tag-records';

/** Opens the tag modal, whose code loads then. */
@Service()
export class TagModal {
  private readonly modals = inject(ModalController);
  private readonly texts = inject(TextService);

  /** Nothing when the user cancels. */
  async open(params: TagModalParams): Promise<TagModalResult | undefined> {
    const { TagComponent } = await import('./tag-component');
    const modal = await this.modals.create({
      component: TagComponent,
      componentProps: { params },
      htmlAttributes: { 'aria-label': this.texts.translate('BUTTONS.TAG_MESSAGE') },
    });
    const closed = modal.onDidDismiss<TagModalResult | undefined>();
    await modal.present();
    return (await closed).data;
  }
}

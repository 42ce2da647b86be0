import { Service, inject } from '@angular/core';
import { ModalController as KitController } from '@ionic/angular/modal-controller';
import { Pages } from './pages';
import { Typing } from './typing';

/** The kit's own needs a provider at the start, which would bring its modals into the first load. */
@Service()
export class ModalController extends KitController {
  private readonly pages = inject(Pages);
  private readonly typing = inject(Typing);

  override async create(
    options: Parameters<KitController['create']>[0],
  ): Promise<HTMLIonModalElement> {
    return this.typing.spare(
      await super.create({ injector: this.pages.current.injector, ...options }),
    );
  }
}

import { Service, inject } from '@angular/core';
import { PopoverController as KitController } from '@ionic/angular/popover-controller';
import { Pages } from './pages';
import { Typing } from './typing';

/** The kit's own needs a provider at the start, which would bring its popovers into the first load. */
@Service()
export class PopoverController extends KitController {
  private readonly pages = inject(Pages);
  private readonly typing = inject(Typing);

  override async create(
    options: Parameters<KitController['create']>[0],
  ): Promise<HTMLIonPopoverElement> {
    return this.typing.spare(
      await super.create({ injector: this.pages.current.injector, ...options }),
    );
  }
}

import { Service, Type, inject } from '@angular/core';
import { ModalController } from '@ionic/angular/modal-controller';
import { TextService } from '../../core/ui/text-service';

/** The choosers lie on top of each other, so each is closed by its id. */
export const chooserIds = {
  people: 'choose-recipient',
  filingCenter: 'filing-center',
  files: 'existing-file-list',
} as const;
type ChooserId = (typeof chooserIds)[keyof typeof chooserIds];

@Service()
export class ChooserModals {
  private readonly modals = inject(ModalController);
  private readonly texts = inject(TextService);

  /** Answers as the modal begins to close: browsers open a file input only right after a tap. */
  async open<Result>(
    id: ChooserId,
    label: string,
    component: Type<unknown>,
    componentProps: object,
  ): Promise<Result | undefined> {
    const modal = await this.modals.create({
      id,
      component,
      componentProps,
      htmlAttributes: { 'aria-label': this.texts.translate(label) },
    });
    const closing = modal.onWillDismiss<Result>();
    await modal.present();
    return (await closing).data ?? undefined;
  }

  /** A second tap may find the modal gone. */
  close(id: ChooserId, result?: object): void {
    this.modals.dismiss(result, undefined, id).catch(() => undefined);
  }
}

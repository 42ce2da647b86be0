/*
 * Looks up both services once, while injection is possible, and returns a function that can be
 * called later outside that context, once for each modal.
 */
import { Type, inject } from '@angular/core';
import { ModalController } from '@ionic/angular/modal-controller';
import { TextService } from '../../core/ui/text-service';

/** Gives the function that opens a modal and answers with what it closes with. Needs `inject`. */
export function injectChooser() {
  const modals = inject(ModalController);
  const texts = inject(TextService);
  return async <Result>(
    component: Type<unknown>,
    title: string,
    componentProps: Record<string, unknown> = {},
    id?: string,
  ): Promise<Result | undefined> => {
    const htmlAttributes = { 'aria-label': texts.translate(title) };
    const modal = await modals.create({
      component,
      componentProps,
      htmlAttributes,
      ...(id && { id }),
    });
    // Asked for before `present`, so that a modal closed while still opening is not missed.
    const closed = modal.onWillDismiss<Result>();
    await modal.present();
    // A null result becomes undefined, so callers have one empty value to test.
    return (await closed).data ?? undefined;
  };
}

import { Service, type Type, inject } from '@angular/core';
import { Router } from '@angular/router';
import { ModalController } from './modal-controller';
import { TextService } from './text-service';

type KitOptions = Parameters<ModalController['create']>[0];

export type ModalOptions = Omit<KitOptions, 'component' | 'htmlAttributes'> & {
  /** May be on its way still: `import('./my-modal').then((m) => m.MyModal)`. */
  component: KitOptions['component'] | Promise<Type<unknown>>;
  /** The modal's name for screen readers: a translation key or a finished text. */
  label: string;
};

/** Opens the app's modals. One that is closed without a result answers nothing. */
@Service()
export class Modals {
  private readonly controller = inject(ModalController);
  private readonly router = inject(Router);
  private readonly texts = inject(TextService);

  /** For a caller that keeps the modal, and presents it itself. */
  async create({ label, ...options }: ModalOptions): Promise<HTMLIonModalElement> {
    const move = this.lastMove();
    const htmlAttributes = { 'aria-label': this.texts.translate(label) };
    const component = (await options.component) as KitOptions['component'];
    const modal = await this.controller.create({ ...options, component, htmlAttributes });
    const present = modal.present.bind(modal);
    modal.present = async () => {
      if (move === this.lastMove()) return present();
      // The user has left the page meanwhile, and whoever asked hears "cancelled".
      modal.remove();
      for (const name of ['ionModalWillDismiss', 'ionModalDidDismiss'])
        modal.dispatchEvent(new CustomEvent(name, { detail: {} }));
    };
    return modal;
  }

  /** Resolves once the modal is on the screen. */
  async show(options: ModalOptions): Promise<void> {
    await (await this.create(options)).present();
  }

  /** Answers as the modal begins to close: browsers open a file input only right after a tap. */
  ask<Result>(options: ModalOptions): Promise<Result | undefined> {
    return this.resultOf<Result>(options, 'onWillDismiss');
  }

  /** Answers once the modal has gone, for what must not start behind it, such as a navigation. */
  askUntilClosed<Result>(options: ModalOptions): Promise<Result | undefined> {
    return this.resultOf<Result>(options, 'onDidDismiss');
  }

  /** Closes the modal with this id, else the one in front. A second tap may find it gone. */
  close(result?: unknown, id?: string): void {
    this.controller.dismiss(result, undefined, id).catch(() => undefined);
  }

  private lastMove(): number | undefined {
    return (this.router.currentNavigation() ?? this.router.lastSuccessfulNavigation())?.id;
  }

  private async resultOf<Result>(
    options: ModalOptions,
    when: 'onWillDismiss' | 'onDidDismiss',
  ): Promise<Result | undefined> {
    const modal = await this.create(options);
    // Before it is presented: it may be closed while it is still coming up.
    const dismissal = modal[when]<Result | null>();
    await modal.present();
    return (await dismissal).data ?? undefined;
  }
}

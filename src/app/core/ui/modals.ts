import { Service, type Type, inject } from '@angular/core';
import { Router } from '@angular/router';
import { latestNavigation } from '../helpers/latest-navigation';
import { Page } from '../helpers/pages';
import { dialogAttributes } from './dialog-attributes';
import type * as Kit from './overlay-kit';
import { OverlayLoader } from './overlay-loader';
import { TextService } from './text-service';

type WithLabel<Options> = Omit<Options, 'component'> & {
  /** May be on its way still: `import('./my-modal').then((m) => m.MyModal)`. */
  component: Type<unknown> | Promise<Type<unknown>>;
  /** Its name for screen readers: a translation key or a finished text. */
  label: string;
};

export type ModalOptions = WithLabel<Kit.ModalOptions>;
export type PopoverOptions = WithLabel<Kit.PopoverOptions>;

/**
 * Opens the app's modals and popovers. One that is closed without a result answers nothing, and so
 * does one that would open after its page was left.
 */
@Service()
export class Modals {
  private readonly loader = inject(OverlayLoader);
  private readonly page = inject(Page, { optional: true });
  private readonly router = inject(Router);
  private readonly texts = inject(TextService);

  /** For a caller that keeps the modal, and presents it itself. */
  create({ label, ...options }: ModalOptions): Promise<HTMLIonModalElement> {
    const htmlAttributes = { 'aria-label': this.texts.translate(label) };
    return this.build(options.component, (kit, component) =>
      kit.modal({ htmlAttributes, ...options, component }),
    );
  }

  createPopover({ label, ...options }: PopoverOptions): Promise<HTMLIonPopoverElement> {
    const htmlAttributes = dialogAttributes(this.texts.translate(label));
    return this.build(options.component, (kit, component) =>
      kit.popover({ htmlAttributes, ...options, component }),
    );
  }

  /** Resolves once the modal is on the screen. */
  async show(options: ModalOptions): Promise<void> {
    await (await this.create(options)).present();
  }

  /** Answers as the modal begins to close: browsers open a file input only right after a tap. */
  async ask<Result>(options: ModalOptions): Promise<Result | undefined> {
    return resultOf<Result>(await this.create(options), 'onWillDismiss');
  }

  /** Answers once the modal has gone, for what must not start behind it, such as a navigation. */
  async askUntilClosed<Result>(options: ModalOptions): Promise<Result | undefined> {
    return resultOf<Result>(await this.create(options), 'onDidDismiss');
  }

  /** Answers once the popover has gone. */
  async askInPopover<Result>(options: PopoverOptions): Promise<Result | undefined> {
    return resultOf<Result>(await this.createPopover(options), 'onDidDismiss');
  }

  /**
   * The same with a menu that may lead on to another chooser. It is gone at once, and the cursor back on
   * the button, where that one will leave it again.
   */
  async askInMenu<Result>(options: PopoverOptions): Promise<Result | undefined> {
    const menu = await this.createPopover(options);
    menu.addEventListener('ionPopoverDidPresent', () => (menu.animated = false));
    return resultOf<Result>(menu, 'onDidDismiss');
  }

  /** Closes the modal with this id, else the one in front. A second tap may find it gone. */
  async close(result?: unknown, id?: string): Promise<void> {
    await (await this.loader.load()).closeModal(result, id);
  }

  async closePopover(result?: unknown, id?: string): Promise<void> {
    await (await this.loader.load()).closePopover(result, id);
  }

  private async build<Element extends HTMLIonModalElement | HTMLIonPopoverElement>(
    component: Type<unknown> | Promise<Type<unknown>>,
    create: (kit: Kit.OverlayKit, component: Type<unknown>) => Promise<Element>,
  ): Promise<Element> {
    const move = latestNavigation(this.router)?.id;
    const element = await create(...(await Promise.all([this.loader.load(), component])));
    const present = element.present.bind(element);
    element.present = async () => {
      if (move === latestNavigation(this.router)?.id && !this.page?.isGone()) return present();
      // The user has left the page meanwhile, and whoever asked hears "cancelled".
      element.remove();
      for (const kind of ['Modal', 'Popover'])
        for (const moment of ['WillDismiss', 'DidDismiss'])
          element.dispatchEvent(new CustomEvent(`ion${kind}${moment}`, { detail: {} }));
    };
    return element;
  }
}

async function resultOf<Result>(
  overlay: HTMLIonModalElement | HTMLIonPopoverElement,
  when: 'onWillDismiss' | 'onDidDismiss',
): Promise<Result | undefined> {
  // Before it is presented: it may be closed while it is still coming up.
  const dismissal = overlay[when]<Result | null>();
  await overlay.present();
  return (await dismissal).data ?? undefined;
}

import { Service, inject } from '@angular/core';
import { NavController as KitController } from '@ionic/angular/nav-controller';
import { Page, Pages } from '../helpers/pages';

type To<Way extends 'navigateBack' | 'navigateForward' | 'navigateRoot'> = Parameters<
  KitController[Way]
>;

/** Leads to other pages. That of a page which has been left leads nowhere any more. */
@Service()
export class NavController {
  private readonly kit = inject(KitController);
  private readonly page = inject(Page, { optional: true });
  private readonly pages = inject(Pages);

  back(): void {
    if (this.mayLead()) this.kit.back();
  }

  async navigateBack(...to: To<'navigateBack'>): Promise<boolean> {
    return this.mayLead() && this.kit.navigateBack(...to);
  }

  async navigateForward(...to: To<'navigateForward'>): Promise<boolean> {
    return this.mayLead() && this.kit.navigateForward(...to);
  }

  async navigateRoot(...to: To<'navigateRoot'>): Promise<boolean> {
    return this.mayLead() && this.kit.navigateRoot(...to);
  }

  /** After a step that was held back, or the next navigation would slide as this one would have. */
  forgetDirection(): void {
    this.kit.setDirection('auto' as 'root');
  }

  private mayLead(): boolean {
    if (this.page?.isLeft()) return false;
    // What the app itself does, such as a sign-out, takes the word from the page at once.
    if (this.page) this.pages.lead();
    return true;
  }
}

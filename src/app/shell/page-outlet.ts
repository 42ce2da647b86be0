import { Directive, EnvironmentInjector, inject } from '@angular/core';
import type { ActivatedRoute } from '@angular/router';
import { IonRouterOutlet } from '@ionic/angular/ion-router-outlet';
import { Page, Pages } from '../core/helpers/pages';
import { createPageInjector } from '../core/ui/page-services';
import { askBeforeLeaving } from '../core/unsent/unsaved-input';

/**
 * Gives each page services of its own, which know whether the user is still on it, and has it asked
 * before it is left.
 */
@Directive({ selector: 'ion-router-outlet' })
export class PageOutlet {
  private readonly app = inject(EnvironmentInjector);
  private readonly pages = inject(Pages);
  private readonly outlet = inject(IonRouterOutlet);
  private readonly known = new WeakMap<object, Page>();

  constructor() {
    const activate = this.outlet.activateWith.bind(this.outlet);
    this.outlet.activateWith = (route: ActivatedRoute, area: EnvironmentInjector | null) => {
      const page = new Page(this.pages);
      const injector = createPageInjector(page, area ?? this.app);
      page.injector = injector;
      this.pages.enter(page);
      askBefore(route);
      activate(route, injector);
      this.enterAgain(page);
    };
  }

  /** The outlet keeps the pages below the one on the screen, and then has built none. */
  private enterAgain(page: Page): void {
    const { component } = this.outlet;
    const kept = this.known.get(component);
    if (kept) this.pages.enter(kept);
    else this.known.set(component, page);
  }
}

/** The route outlives the page, and has its guard already when it is opened again. */
function askBefore({ routeConfig }: ActivatedRoute): void {
  const guards = routeConfig?.canDeactivate ?? [];
  if (routeConfig && !guards.includes(askBeforeLeaving)) {
    routeConfig.canDeactivate = [...guards, askBeforeLeaving];
  }
}

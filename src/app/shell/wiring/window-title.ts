import { DOCUMENT, Injector, Service, inject } from '@angular/core';
import { RouterStateSnapshot, TitleStrategy } from '@angular/router';
import { AppIdentity } from '../../core/config/app-identity';
import { BrandService } from '../../core/config/brand-service';
import { Pages } from '../../core/helpers/pages';
import { TextService } from '../../core/ui/text-service';
import { innermost } from './visited-pages';

/**
 * Calls the window after its page. The name comes from the route and not from the heading, which may
 * hold a patient's name: the browser's history, the task bar and shared screens show it.
 */
@Service()
export class WindowTitle extends TitleStrategy {
  private readonly brand = inject(BrandService);
  private readonly document = inject(DOCUMENT);
  private readonly injector = inject(Injector);
  private readonly texts = inject(TextService);

  override updateTitle(state: RouterStateSnapshot): void {
    // What stands in the data goes into the activity log as well.
    const title = this.buildTitle(state) ?? (innermost(state.root).data['title'] as string);
    const page = this.texts.translate(title);
    // Asked for late: it needs the router, which needs this.
    this.injector.get(Pages).current.name = page;
    const app = this.brand.brandConfig()?.title ?? AppIdentity.name;
    this.document.title = page ? `${page} – ${app}` : app;
  }
}

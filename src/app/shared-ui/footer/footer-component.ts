import { Component, DOCUMENT, computed, inject, input, output } from '@angular/core';
import { RoutePaths } from '../../core/constants/route-paths';
import { TenantSettings } from '../../core/state/tenant-settings';
import { NavController } from '../../core/ui/nav-controller';
import { TranslatePipe } from '../../core/ui/translate-pipe';

/** The bar below a page: the way back, and whatever the page puts beside it. */
@Component({
  selector: 'app-footer',
  imports: [TranslatePipe],
  templateUrl: './footer-component.html',
  styleUrl: './footer-component.scss',
})
export class FooterComponent {
  readonly showBackButton = input(true);
  readonly backButtonLink = input<string>();
  /** The page handles the way back itself and is told by `backAck`. */
  readonly blockNavigation = input(false);
  readonly backAck = output<boolean>();

  /** A link often opens a tab of its own. */
  private readonly isFirstPage = inject(DOCUMENT).defaultView!.history.length === 1;
  private readonly navCtrl = inject(NavController);
  private readonly settings = inject(TenantSettings);

  protected readonly showsArrow = computed(
    () =>
      this.showBackButton() &&
      (!this.isFirstPage ||
        this.blockNavigation() ||
        !!this.backButtonLink() ||
        this.settings.isAppLessHomeLoggedIn()),
  );

  protected goBack(): void {
    const link = this.backButtonLink();
    if (this.settings.isAppLessHomeLoggedIn()) {
      void this.navCtrl.navigateBack(`${RoutePaths.appLess}/home`);
    } else if (link) {
      void this.navCtrl.navigateBack(link);
    } else if (this.blockNavigation()) {
      this.backAck.emit(true);
    } else {
      this.navCtrl.back();
    }
  }
}

import { Component, DOCUMENT, DestroyRef, computed, effect, inject, signal } from '@angular/core';
import { NgTemplateOutlet } from '@angular/common';
import { toSignal } from '@angular/core/rxjs-interop';
import { NavigationEnd, Router } from '@angular/router';
import { IonContent } from '@ionic/angular/ion-content';
import { IonMenu } from '@ionic/angular/ion-menu';
import { MenuController } from '@ionic/angular/menu-controller';
import { filter, map, startWith } from 'rxjs';
import { appVersion } from '../../core/config/local-config';
import { ServerPaths } from '../../core/constants/server-paths';
import { IdleTime } from '../../core/helpers/idle-time';
import { NewChat } from '../../core/inbox/new-chat';
import { PermissionService } from '../../core/permissions/permission-service';
import { PermissionStore } from '../../core/permissions/permission-store';
import { LogoutService } from '../../core/session/logout-service';
import { SharedDateFilter } from '../../core/state/shared-date-filter';
import { SharedService } from '../../core/state/shared-service';
import { TenantSettings } from '../../core/state/tenant-settings';
import { TranslatePipe } from '../../core/ui/translate-pipe';
import { OutOfOfficeStatusDirective } from '../../shared-ui/out-of-office-status/out-of-office-status-directive';
import { MenuEntry, menuFor } from './menu-entries';

const menuId = 'first';
/** While the kit's menu is open or slides, the pages take no taps. */
const coveredClass = 'menu-content-open';
/** The menu has slid away before the sign-out takes its user. */
const logoutDelay = 500;

@Component({
  selector: 'app-menu',
  imports: [IonContent, IonMenu, NgTemplateOutlet, OutOfOfficeStatusDirective, TranslatePipe],
  templateUrl: './side-menu-component.html',
  styleUrl: './side-menu-component.scss',
  // During a call, which lies over the app.
  host: { '[inert]': 'shared.videoCall()' },
})
export class SideMenuComponent {
  private readonly dateFilter = inject(SharedDateFilter);
  private readonly document = inject(DOCUMENT);
  private readonly logoutService = inject(LogoutService);
  private readonly menu = inject(MenuController);
  private readonly newChat = inject(NewChat);
  private readonly permissions = inject(PermissionService);
  private readonly privileges = inject(PermissionStore);
  private readonly router = inject(Router);
  private readonly settings = inject(TenantSettings);
  protected readonly shared = inject(SharedService);

  protected readonly menuId = menuId;
  protected readonly userData = this.shared.userData.asReadonly();
  protected readonly errorImage = ServerPaths.noImage;
  protected readonly appVersion = appVersion.split('-')[0];
  protected readonly chevron = 'assets/icon/material-svg/chevron-right.svg';

  protected readonly entries = computed(() =>
    menuFor({
      isPatient: this.settings.loggedUserIsPatient(),
      isNursingAgencyUser: this.permissions.isNursingAgencyUser(),
      mayStartChats: this.permissions.showNewMessage(),
      has: (key) => this.settings.isEnableConfig(key),
      may: (...privileges) => this.privileges.hasAny(privileges),
    }),
  );
  /** Labels of the sections that are unfolded. */
  protected readonly unfolded = signal<readonly string[]>([]);

  /** Its entries are drawn when the first page has come to rest, unless it is opened sooner. */
  protected readonly isFilled = signal(false);

  private isLeaving = false;

  private readonly currentPath = toSignal(
    this.router.events.pipe(
      filter((event) => event instanceof NavigationEnd),
      map((event) => event.urlAfterRedirects),
      startWith(this.router.url),
      // Pages that a notification has opened have a query.
      map((url) => url.split('?')[0]),
    ),
    { requireSync: true },
  );

  /** Held here: for a menu out of sight, browsers fetch no pictures. */
  private pictures: HTMLImageElement[] = [];

  constructor() {
    // A session may end while the menu slides away, and the kit leaves the pages as they are then.
    inject(DestroyRef).onDestroy(() => {
      const pages = this.document.querySelector(`.${coveredClass}`);
      pages?.classList.remove(coveredClass);
      pages?.removeAttribute('aria-hidden');
    });
    void inject(IdleTime)
      .next()
      .then(() => this.isFilled.set(true));
    effect(() => {
      if (!this.userData() || !this.isFilled()) return;
      const icons = new Set(this.entries().map(({ icon }) => icon));
      this.pictures = [this.chevron, ...icons].map(fetchPicture);
    });
  }

  protected isCurrent(path: string): boolean {
    return `${this.currentPath()}/`.startsWith(`${path}/`);
  }

  protected toggle(section: string): void {
    this.unfolded.update((labels) =>
      labels.includes(section) ? labels.filter((label) => label !== section) : [...labels, section],
    );
  }

  protected open({ opens }: MenuEntry): void {
    // The second tap of two, on a menu that slides away already.
    if (this.isLeaving) return;
    this.close();
    if (opens === 'new message') this.newMessage();
    else if (opens === 'logout') this.logout();
    else this.navigatePage(opens);
  }

  /** Leaves the menu as it was found: closed, with all sections folded. */
  protected closeAccordion(): void {
    this.close();
    this.unfolded.set([]);
  }

  protected newMessage(): void {
    this.newChat.newMessageAction();
    this.closeAccordion();
  }

  protected logout(): void {
    setTimeout(() => void this.logoutService.askToLogout(), logoutDelay);
  }

  protected navigatePage(path: string): void {
    this.shared.branchSwitched.set(true);
    this.dateFilter.resetSelectedDateFilterData();
    // From the schedule people go back to where they were before the page that had the menu open.
    void this.router.navigateByUrl(path, { replaceUrl: path.includes('/schedule-center') });
  }

  protected opening(): void {
    this.isLeaving = false;
    this.isFilled.set(true);
  }

  /** The menu ignores being closed while it still slides in, so it is asked again then. */
  protected opened(): void {
    if (this.isLeaving) this.close();
  }

  /** Whoever closed it without a choice goes on where it was opened. */
  protected closed(): void {
    if (this.isLeaving) return;
    const opener = '.ion-page:not(.ion-page-hidden) #header-menu-button';
    this.document.querySelector<HTMLElement>(opener)?.focus();
  }

  protected showErrorImage({ target }: Event): void {
    const picture = target as HTMLImageElement;
    // Once: without a network the stand-in fails as well.
    if (!picture.src.endsWith(this.errorImage)) picture.src = this.errorImage;
  }

  private close(): void {
    this.isLeaving = true;
    void this.menu.close(menuId);
  }
}

function fetchPicture(address: string): HTMLImageElement {
  const picture = new Image();
  // The way in which shapes are fetched; another one would fetch it again.
  picture.crossOrigin = 'anonymous';
  picture.src = address;
  return picture;
}

/*
 * Shows the title and decides from the user, the tenant's settings and the kind of session which
 * buttons stand beside it. The buttons are computed signals, so they follow settings that change
 * while the page is open, whereas the session and the path are read once at creation. On start it
 * logs the page and, if help is offered, prepares the help centre once the page is idle. Slow
 * steps check afterwards whether the header still exists or the user has moved on, because pages
 * can be left at any await.
 */
import {
  Component,
  DOCUMENT,
  DestroyRef,
  ElementRef,
  Injector,
  OnInit,
  computed,
  inject,
  input,
  linkedSignal,
  viewChild,
} from '@angular/core';
import { NavigationStart, Router } from '@angular/router';
import { MenuController } from '@ionic/angular/menu-controller';
import { filter, firstValueFrom, fromEvent, map, merge } from 'rxjs';
import { ActivityService } from '../../core/activity/activity-service';
import { AppIdentity } from '../../core/config/app-identity';
import { ActivityNames } from '../../core/constants/activity-names';
import { ConfigKeys } from '../../core/constants/config-keys';
import { RoutePaths } from '../../core/constants/route-paths';
import { InAppBrowser } from '../../core/device/in-app-browser';
import { PlatformInfo } from '../../core/device/platform-info';
import { hasMarkup } from '../../core/helpers/escape-html';
import { isFocusInFrame } from '../../core/helpers/frame-activity';
import { IdleTime } from '../../core/helpers/idle-time';
import { oneAtATime } from '../../core/helpers/one-at-a-time';
import { SocketService } from '../../core/socket/socket-service';
import { SharedService } from '../../core/state/shared-service';
import { TenantSettings } from '../../core/state/tenant-settings';
import { isVirtualSession } from '../../core/storage/web-storage';
import { CommonService } from '../../core/ui/common-service';
import { OpenOverlays } from '../../core/ui/open-overlays';
import { TranslatePipe } from '../../core/ui/translate-pipe';
import { HelpCenter } from './help-center';
import { SocketPopoverComponent } from './socket-popover-component';
import { TutorialAccess } from './tutorial-access';
import { UnreadBadge } from './unread-badge';

/**
 * The bar above every full page. Pages stay alive on the navigation stack, so several headers exist
 * at once; what they share lies in services.
 */
@Component({
  selector: 'app-header',
  imports: [TranslatePipe],
  templateUrl: './header-component.html',
  styleUrl: './header-component.scss',
})
export class HeaderComponent implements OnInit {
  /** A translation key or a finished text; with `headerImage`, the address of a picture. */
  readonly headerTitle = input('');
  /** Names the page in the activity log in place of the title. */
  readonly subHead = input<string>();
  readonly headerImage = input(false);
  readonly hideSocketButton = input(false);
  readonly hideHelpButton = input(false);

  private readonly activity = inject(ActivityService);
  private readonly common = inject(CommonService);
  private readonly destroyRef = inject(DestroyRef);
  private readonly document = inject(DOCUMENT);
  private readonly helpCenter = inject(HelpCenter);
  private readonly idle = inject(IdleTime);
  private readonly injector = inject(Injector);
  private readonly overlays = inject(OpenOverlays);
  private readonly platform = inject(PlatformInfo);
  private readonly settings = inject(TenantSettings);
  private readonly shared = inject(SharedService);
  private readonly tutorial = inject(TutorialAccess);
  private readonly menu = inject(MenuController);
  private readonly router = inject(Router);
  protected readonly socket = inject(SocketService);
  protected readonly unread = inject(UnreadBadge);

  /**
   * A template reaches only members of its class, so the imported function is passed on here.
   */
  protected readonly hasMarkup = hasMarkup;
  protected readonly appName = AppIdentity.name;
  private readonly isVirtual = isVirtualSession();
  /** A link's chat opens under the link's URL, which only the browser still knows. */
  private readonly isLinkedChat = this.document.location.pathname.includes(
    RoutePaths.applessURLPathMessage,
  );
  private readonly title = viewChild<ElementRef<HTMLElement>>('title');

  /** The title's end is shown in place of its beginning. */
  protected readonly scrollTitle = linkedSignal({
    source: this.headerTitle,
    // Each new title starts again from its beginning; `checkTitleScroll` sets this to true only
    // until then.
    computation: () => false,
  });
  protected readonly showMenu = computed(
    () =>
      !!this.shared.userData() &&
      !this.shared.disableSideMenu() &&
      !this.settings.isAppLessHomeLoggedIn(),
  );
  /**
   * A virtual session gets the button only in a linked chat; `hideSocketButton` takes it away in
   * either case.
   */
  protected readonly showSocketButton = computed(
    () => (!this.isVirtual || this.isLinkedChat) && !this.hideSocketButton(),
  );
  /**
   * Unlike the connection button, this one is never offered in a virtual session, not even in a
   * linked chat.
   */
  protected readonly showHelpButton = computed(
    () =>
      this.helpCenter.isAvailable &&
      this.settings.isEnableConfig(ConfigKeys.showElevio) &&
      !this.isVirtual &&
      !this.hideHelpButton(),
  );
  protected readonly showTutorialButton = this.tutorial.isShown;

  protected readonly socketPopover = oneAtATime(async () => {
    // The help centre is closed first, so that it does not stay open beside the popover.
    this.helpCenter.close();
    this.socket.isConnected();
    const kit = await this.common.preloadOverlays();
    const popover = await kit.popover({
      component: SocketPopoverComponent,
      id: 'socket-status',
      htmlAttributes: { role: 'dialog', 'aria-labelledby': 'socket-status-text' },
      cssClass: 'event-popover',
      translucent: false,
      backdropDismiss: false,
      mode: 'ios',
    });
    await popover.present();
  });
  protected readonly enableHelpCenter = oneAtATime(async () => {
    // Logged only if the help centre reports success, so a failed attempt leaves no entry.
    if (await this.helpCenter.enableHelpCenter()) this.reportHelp();
  });

  /**
   * Inputs have no values yet in the constructor, so this is the earliest place to read them. An
   * empty `subHead` falls back to the title. Help switched on later shows its button but is not
   * prepared from here.
   */
  ngOnInit(): void {
    this.activity.pageAccess(this.subHead() || this.headerTitle());
    if (this.showHelpButton()) void this.prepareHelp();
  }

  private async prepareHelp(): Promise<void> {
    await this.idle.next();
    // The page may be gone by the time it is idle, and then nothing needs to be loaded for it.
    if (!this.destroyRef.destroyed) await this.helpCenter.initializeElevio();
  }

  /**
   * Waits only if there is no menu yet, and does nothing if the user has moved on before it comes.
   */
  protected async openMenu(): Promise<void> {
    if ((await this.menu.get()) || (await this.menuComes())) void this.menu.open();
  }

  /**
   * Its code follows the first page, and much later over a lost connection. Whoever has gone on to
   * something else by then, such as a dialog or a text, must not be interrupted.
   */
  private menuComes(): Promise<boolean> {
    // A frame keeps its taps and keys to itself, and some questions open without any.
    const isFree = () => !isFocusInFrame(this.document) && !this.overlays.isAnyOpen();
    // `isFree` runs when the menu arrives, not when the wait begins, so a dialog opened in between
    // counts.
    const comes = fromEvent(this.document.body, 'ionMenuChange').pipe(map(isFree));
    // Capturing hears taps and keys even where a handler further down stops them. The tap on the
    // menu button itself does not count: its `pointerdown` comes before the click that starts the
    // wait.
    const goesOn = merge(
      this.router.events.pipe(filter((event) => event instanceof NavigationStart)),
      ...['pointerdown', 'keydown'].map((type) =>
        fromEvent(this.document, type, { capture: true }),
      ),
    ).pipe(map(() => false));
    // Whichever comes first decides, and the listeners are then removed. After a tap and then
    // `ionMenuChange`, the result is false and the menu stays shut.
    return firstValueFrom(merge(comes, goesOn));
  }

  protected checkTitleScroll(): void {
    const title = this.title()?.nativeElement;
    // The text is cut off when it is taller than its box, say 48 pixels in a box of 24. A title
    // that fits leaves the signal as it is.
    if (title && title.scrollHeight > title.clientHeight) this.scrollTitle.set(true);
  }

  protected async openTLMS(): Promise<void> {
    // Read once, so that the logged address is the one that is opened.
    const tutorialLink = this.tutorial.link();
    this.reportHelp({ tutorialLink });
    if (!this.platform.isNative) {
      // Nothing is awaited before this, so it still runs within the user's tap, which browsers
      // commonly require for opening a window.
      this.injector.get(InAppBrowser).openOutside(tutorialLink);
      return;
    }
    const { TutorialBrowser } = await import('./tutorial-browser');
    // The import may finish after the header is destroyed, when the browser should no longer open
    // over another page.
    if (this.destroyRef.destroyed) return;
    // `openTLMSInAppBrowser` runs at once; the function it returns is kept and called when the
    // header is destroyed.
    this.destroyRef.onDestroy(
      this.injector.get(TutorialBrowser).openTLMSInAppBrowser(tutorialLink),
    );
  }

  /**
   * Serves both the help centre and the tutorials; only the latter add their link. Without user
   * data the name fields stay undefined and the entry is still sent.
   */
  private reportHelp(opened: { tutorialLink?: string } = {}): void {
    const user = this.shared.userData();
    this.activity.trackActivity({
      type: ActivityNames.openHelpCenter,
      name: ActivityNames.helpCenter,
      des: {
        data: {
          firstName: user?.firstName,
          secondName: user?.secondName,
          userName: user?.userName ?? user?.username,
          ...opened,
        },
        desConstant: ActivityNames.helpCenterDes,
      },
    });
  }
}

/*
 * Draws the home page from signals: tiles follow the tenant's settings, and their news follows the
 * counts in `SharedService`. The page itself only asks for counts, on construction, on later
 * entries, on document updates and when the socket is back; the answers reach it through the
 * shared signals. Banner markup is held back until the counts are there or have failed. Ionic's
 * enter and leave hooks pair up: what one subscribes or switches off, the other undoes.
 */
import { Component, OnInit, computed, effect, inject } from '@angular/core';
import { takeUntilDestroyed } from '@angular/core/rxjs-interop';
import { Router } from '@angular/router';
import { IonContent } from '@ionic/angular/ion-content';
import { Subscription } from 'rxjs';
import { ActivityService } from '../../core/activity/activity-service';
import { AppIdentity } from '../../core/config/app-identity';
import { BrandService } from '../../core/config/brand-service';
import { ActivityNames } from '../../core/constants/activity-names';
import { AppConstants } from '../../core/constants/app-constants';
import { ConfigKeys } from '../../core/constants/config-keys';
import { RoutePaths } from '../../core/constants/route-paths';
import { PlatformInfo } from '../../core/device/platform-info';
import { AfterPaint } from '../../core/helpers/after-paint';
import { DocumentCounter } from '../../core/inbox/document-counter';
import { InboxService } from '../../core/inbox/inbox-service';
import { SocketService } from '../../core/socket/socket-service';
import { SharedDateFilter } from '../../core/state/shared-date-filter';
import { SharedService } from '../../core/state/shared-service';
import { TenantSettings } from '../../core/state/tenant-settings';
import { TranslatePipe } from '../../core/ui/translate-pipe';
import { ActionButtonComponent } from '../../shared-ui/action-button/action-button-component';
import { HeaderComponent } from '../../shared-ui/header/header-component';
import { AppUpgrade } from './app-upgrade';
import { BannerStrip } from './banner-strip';
import { homeTiles } from './home-tiles';
import { PicturesAhead } from './pictures-ahead';
import { tileNews } from './tile-news';

/** Where everybody arrives: what is new, what waits, and the way to every center. */
@Component({
  selector: 'app-home',
  imports: [
    ActionButtonComponent,
    BannerStrip,
    HeaderComponent,
    IonContent,
    PicturesAhead,
    TranslatePipe,
  ],
  templateUrl: './home-page.html',
  styleUrl: './home-page.scss',
  // The colours of the organisation for which the user has signed in.
  host: { '[class]': "'theme-' + appTheme()" },
})
export class HomePage implements OnInit {
  private readonly activity = inject(ActivityService);
  private readonly brand = inject(BrandService);
  private readonly dateFilter = inject(SharedDateFilter);
  private readonly documents = inject(DocumentCounter);
  private readonly inbox = inject(InboxService);
  private readonly platform = inject(PlatformInfo);
  private readonly router = inject(Router);
  private readonly settings = inject(TenantSettings);
  private readonly shared = inject(SharedService);
  private readonly socket = inject(SocketService);
  private readonly upgrade = inject(AppUpgrade);

  protected readonly appTheme = this.brand.appTheme;
  protected readonly userData = this.shared.userData.asReadonly();
  protected readonly button = AppConstants.startNewChatButton;

  /**
   * The brand's name comes first; the app's own title is used while there is no brand
   * configuration or it has no name.
   */
  protected readonly headerTitle = computed(
    () => this.brand.brandConfig()?.appName ?? AppIdentity.headerTitle.value,
  );
  /**
   * The built-in title counts as an image only without a brand configuration, since a brand
   * supplies its name as text.
   */
  protected readonly headerImage = computed(
    () => !this.brand.brandConfig() && AppIdentity.headerTitle.type === 'image',
  );
  protected readonly tiles = computed(() => homeTiles((key) => this.settings.isEnableConfig(key)));
  protected readonly news = computed(() =>
    tileNews({
      isPatient: this.settings.loggedUserIsPatient(),
      unreadMessages: this.shared.messageCount(),
      forms: this.shared.formIndividualCounts(),
      documents: this.shared.documentCount(),
    }),
  );
  /**
   * Guards both the request in `countDocuments` and its failure in `hasFailed`, so a switched-off
   * document center is neither asked for nor reported.
   */
  private readonly hasDocuments = computed(() =>
    this.settings.isEnableConfig(ConfigKeys.enableDocCenter),
  );
  /** For a center that is switched off a server may count nothing. */
  private readonly hasCounts = computed(() => {
    const { messageCount, formIndividualCounts, documentCount } = this.shared;
    const counts: [center: ConfigKeys, count: unknown][] = [
      [ConfigKeys.enableMsgCenter, messageCount()],
      [ConfigKeys.enableFormCenter, formIndividualCounts()],
      [ConfigKeys.enableDocCenter, documentCount()],
    ];
    // With forms switched on and their count undefined this is false; with documents switched off,
    // an undefined document count does not hold it up. A count of 0 has arrived like any other.
    return counts.every(
      ([center, count]) => count !== undefined || !this.settings.isEnableConfig(center),
    );
  });
  /**
   * Either failure is enough, and it also lets the banners start, which would otherwise wait for
   * counts that are not coming.
   */
  protected readonly hasFailed = computed(
    () => (this.hasDocuments() && this.documents.hasFailed()) || this.inbox.haveCountsFailed(),
  );
  /** Nobody is signed in and, without a network, nobody can. */
  protected readonly isCutOff = computed(
    () => !this.userData() && !navigator.onLine && !this.settings.isOfflineFormsEnabled(),
  );

  /** Their markup takes a slow phone as long to clean as the rest of the page to be drawn. */
  protected readonly notices = new AfterPaint();

  /**
   * Tells the first entry from later ones, because Ionic keeps a page alive in its stack and calls
   * the enter hooks again without a new constructor.
   */
  private hasEntered = false;
  private socketStatus?: Subscription;

  constructor() {
    // The message count is compared with undefined because 0 is a valid answer, whereas a form
    // count of 0 does lead to a new request.
    if (this.shared.messageCount() === undefined || !this.shared.formCount()) {
      this.inbox.getMessageFormCounts();
    }
    // Runs again whenever the counts or the failure state change, so it catches whichever comes
    // first, even if the counts were already there on construction.
    effect(() => {
      if (this.hasCounts() || this.hasFailed()) this.notices.start();
    });
    // The page enters only after its first frame, by when the answer can be here.
    this.countDocuments();
    this.shared.documentCountUpdated
      .pipe(takeUntilDestroyed())
      .subscribe(() => this.countDocuments());
  }

  ngOnInit(): void {
    // Offline forms send even a signed-in user to the login page while there is no network.
    // Navigation does not end this method, so the upgrade check below still runs and has to cope
    // with a missing user.
    const user = this.userData();
    if (!user || (!navigator.onLine && this.settings.isOfflineFormsEnabled())) {
      this.activity.trackActivity({
        name: ActivityNames.pageNavigation,
        des: ActivityNames.redirectToLoginNoSessionOrOfflineDes,
      });
      this.navigatePage(RoutePaths.login);
    }
    // The upgrade question is for installed apps only; the web platform is left out.
    if (this.platform.platformValue !== AppConstants.platform.web && user?.updateAvailable) {
      void this.upgrade.appConfirmationModal();
    }
  }

  ionViewWillEnter(): void {
    this.dateFilter.resetSelectedDateFilterData();
    // The constructor has already asked on the first entry, so a second request is made only on a
    // return to the page.
    if (this.hasEntered) this.countDocuments();
    this.hasEntered = true;
    // Subscribed on each entry and dropped in `ionViewWillLeave`, so a hidden page asks for
    // nothing on a reconnect and repeated visits do not pile up listeners. The callback looks at
    // the current status because the stream reports losses too.
    this.socketStatus = this.socket.socketStatusUpdated.subscribe(() => {
      // Nobody told the app about changes while the connection was away.
      if (this.socket.status) this.refreshCounts();
    });
  }

  /** Not before the page has arrived: it may be a swipe that brings it here. */
  ionViewDidEnter(): void {
    this.shared.isSwipeGestureEnabled.set(false);
  }

  /**
   * The swipe is switched on again here because the flag is shared and would otherwise stay off on
   * the page that follows.
   */
  ionViewWillLeave(): void {
    this.socketStatus?.unsubscribe();
    this.shared.isSwipeGestureEnabled.set(true);
  }

  protected refreshCounts(): void {
    this.countDocuments();
    this.inbox.getMessageFormCounts();
  }

  protected navigatePage(url: string): void {
    void this.router.navigateByUrl(url);
  }

  private countDocuments(): void {
    if (this.hasDocuments()) this.documents.getDocumentsDetailedCounts();
  }
}

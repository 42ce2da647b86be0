/*
 * Holds the app's outer frame and, in the constructor of the root component, starts the services
 * that run beside every page. A user who is already in SharedService gets their permissions set
 * before anything else is started. The wiring services then follow one after another, and nearly
 * all of them are injected on the spot because only the constructor needs them. Work that needs
 * the device waits for the platform's ready promise, and the phone wiring is fetched on native
 * platforms alone. The constructor runs once per start, so a later sign-in does not pass through
 * it again.
 */
import { Component, DOCUMENT, Injector, afterRenderEffect, computed, inject } from '@angular/core';
import { IonApp } from '@ionic/angular/ion-app';
import { IonRouterOutlet } from '@ionic/angular/ion-router-outlet';
import { Platform } from '@ionic/angular/platform';
import { AppIdentity } from '../core/config/app-identity';
import { BrandService } from '../core/config/brand-service';
import { ServerConfigService } from '../core/server-config/server-config-service';
import { DeviceInfoService } from '../core/device/device-info-service';
import { MapLoader } from '../core/device/map-loader';
import { PlatformInfo } from '../core/device/platform-info';
import { Sounds } from '../core/device/sounds';
import { PermissionStore } from '../core/permissions/permission-store';
import { PushService } from '../core/push/push-service';
import { SessionTabs } from '../core/session/session-tabs';
import { SessionTimeout } from '../core/session/session-timeout';
import { SharedService } from '../core/state/shared-service';
import { VideoCallLink } from '../core/video/video-call-link';
import { AppLoader } from './app-loader';
import { CallOverlayOutlet } from './call-overlay-outlet';
import { MenuOutlet } from './menu-outlet';
import { PageOutlet } from './page-outlet';
import { preloadDelay } from './preload-when-idle';
import { BackSteps } from './wiring/back-steps';
import { ButtonHints } from './wiring/button-hints';
import { LiveConnection } from './wiring/live-connection';
import { LostPages } from './wiring/lost-pages';
import { NetworkToasts } from './wiring/network-toasts';
import { OverlayCleanup } from './wiring/overlay-cleanup';
import { PageFocus } from './wiring/page-focus';
import { Presence } from './wiring/presence';
import { RefusedLinks } from './wiring/refused-links';
import { SessionFeatures } from './wiring/session-features';
import { TapShield } from './wiring/tap-shield';
import { VisitedPages } from './wiring/visited-pages';

/** The frame of every page, and the place where the app is wired to the device. */
@Component({
  selector: 'app-root',
  imports: [AppLoader, CallOverlayOutlet, IonApp, IonRouterOutlet, MenuOutlet, PageOutlet],
  templateUrl: './app-component.html',
})
export class AppComponent {
  protected readonly brand = inject(BrandService);
  protected readonly shared = inject(SharedService);
  private readonly deviceInfo = inject(DeviceInfoService);
  private readonly injector = inject(Injector);
  private readonly platform = inject(PlatformInfo);
  private readonly push = inject(PushService);
  private readonly serverConfig = inject(ServerConfigService);
  private readonly video = inject(VideoCallLink);

  protected readonly appTheme = AppIdentity.theme;
  /**
   * Only undefined counts as signed out here. With a user present the menu still goes away while
   * disableSideMenu is true, and it comes back by itself because both are read as signals.
   */
  protected readonly showsMenu = computed(
    () => this.shared.userData() !== undefined && !this.shared.disableSideMenu(),
  );

  constructor() {
    // Read once and kept, so both checks of it in this constructor judge the same user, even if a
    // service started in between changes the signal.
    const restoredUser = this.shared.userData();
    if (restoredUser) inject(PermissionStore).setPermissions(restoredUser.privileges);

    this.endStartLoader();
    const backSteps = inject(BackSteps);
    backSteps.follow();
    // Runs again after rendering whenever the signal changes, so a gesture that is switched off
    // and on again is guarded anew and not just the first time.
    afterRenderEffect(() => {
      // Switching it makes a new handler.
      if (this.shared.isSwipeGestureEnabled()) backSteps.guardSwipe();
    });
    inject(ButtonHints).follow();
    inject(VisitedPages).follow();
    inject(LostPages).follow();
    inject(NetworkToasts).follow();
    inject(OverlayCleanup).follow();
    inject(PageFocus).follow();
    inject(RefusedLinks).follow();
    inject(TapShield).follow();
    this.serverConfig.getConfiguration();
    this.serverConfig.getConfigurationLocal();

    // Before the connection: once it stands, browser notifications follow.
    this.push.follow();
    inject(SessionFeatures).follow();
    inject(LiveConnection).follow();
    inject(SessionTabs).follow();
    inject(SessionTimeout).setSessionTimeout();
    if (restoredUser) this.video.callAllFunction();
    this.video.videoConnectEvents();
    // Injected out here because the callback below may run after the constructor has ended, where
    // inject() throws.
    const maps = inject(MapLoader);
    preloadDelay.subscribe(() => maps.loadGoogleMap());

    inject(Presence).follow();
    inject(Sounds).follow();
    void inject(Platform)
      .ready()
      .then(() => this.whenDeviceIsReady());
  }

  /** The start page's loader shows until the first page stands in front of it. */
  private endStartLoader(): void {
    // inject() works here only because the constructor calls this method directly; called later,
    // it would throw.
    const document = inject(DOCUMENT);
    const end = () => document.querySelector('.start-loader')?.remove();
    // Captured, because pages keep this event to themselves.
    document.addEventListener('ionViewDidEnter', end, { capture: true, once: true });
  }

  private async whenDeviceIsReady(): Promise<void> {
    // Neither call is awaited, so a slow or failing answer does not hold back the phone wiring
    // below.
    void this.deviceInfo.getDeviceInfo();
    void this.deviceInfo.getDeviceID();
    if (!this.platform.isNative) return;

    // Imported on demand, so browsers never download the phone code. After the await there is no
    // injection context left, which is why the stored injector fetches the service.
    const { PhoneWiring } = await import('./wiring/phone-wiring');
    this.injector.get(PhoneWiring).follow();
  }
}

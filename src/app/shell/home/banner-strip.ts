/*
 * Fetches the organisation's banners over HTTP, follows changes to them over the socket and lets
 * the user step through them. Both sources end in `show`, which replaces the whole list and
 * returns to its first banner; `banner` and `picture` are derived from the list and `count`. The
 * stored flag decides whether anything is loaded at the start, and `show` reads it again before
 * each replacement, so an answer or event that comes after closing changes nothing.
 */
import {
  Component,
  Injector,
  ViewEncapsulation,
  afterNextRender,
  computed,
  inject,
  signal,
} from '@angular/core';
import { takeUntilDestroyed } from '@angular/core/rxjs-interop';
import { startWith, switchMap } from 'rxjs';
import { ApiEndpoints } from '../../core/constants/api-endpoints';
import { AppConstants } from '../../core/constants/app-constants';
import { SocketEvents } from '../../core/constants/socket-events';
import { storageKeys } from '../../core/constants/storage-keys';
import { oneAtATime } from '../../core/helpers/one-at-a-time';
import { HttpService } from '../../core/http/http-service';
import { logError } from '../../core/http/log-error';
import { AppSocketEvents } from '../../core/session/app-socket-events';
import { SocketService } from '../../core/socket/socket-service';
import { SharedService } from '../../core/state/shared-service';
import { Modals } from '../../core/ui/modals';
import { OutsideMarkup } from '../../core/ui/outside-markup';
import { TranslatePipe } from '../../core/ui/translate-pipe';
import {
  BannerAlert,
  BannerAlertEvent,
  ShownBanner,
  formatBannerData,
  withBannerEvent,
} from './banner-alerts';

const { alertTypes, trueAsString, falseAsString } = AppConstants;

const pictures: Readonly<Record<string, string>> = {
  [alertTypes.warning]: 'assets/icon/home/warning.png',
  [alertTypes.error]: 'assets/icon/home/error.png',
  [alertTypes.info]: 'assets/icon/home/information.png',
};

/**
 * What the organisation wants its people to know today, one banner at a time. Closed by the user it
 * stays away until the next sign-in.
 */
@Component({
  selector: 'app-banner-strip',
  imports: [OutsideMarkup, TranslatePipe],
  templateUrl: './banner-strip.html',
  styleUrl: './banner-strip.scss',
  // The banners bring elements of their own, which the styles have to reach.
  encapsulation: ViewEncapsulation.None,
})
export class BannerStrip {
  private readonly http = inject(HttpService);
  private readonly injector = inject(Injector);
  private readonly modals = inject(Modals);
  private readonly shared = inject(SharedService);
  private readonly socket = inject(SocketService);

  protected readonly alertBanner = signal<readonly ShownBanner[]>([]);
  protected readonly count = signal(0);
  /**
   * An empty list gives undefined here, which `picture` has to allow for.
   */
  protected readonly banner = computed(() => this.alertBanner().at(this.count()));
  /**
   * Without a banner, or with an alert type that has no picture of its own, this falls back to the
   * information picture.
   */
  protected readonly picture = computed(
    () => pictures[this.banner()?.alert_type ?? ''] ?? pictures[alertTypes.info],
  );

  /**
   * Both conditions are read once: if either fails, this instance neither asks the server nor
   * listens to the socket, even if the user data arrives later. `startWith` makes the first
   * subscription at once, and `switchMap` swaps it for a new one at each join, so that one event
   * is not handled twice.
   */
  constructor() {
    const isWanted = localStorage.getItem(storageKeys.showBanner) === trueAsString;
    if (!isWanted || !this.shared.userData()?.mySites) return;
    // Has to be called from the constructor, because `takeUntilDestroyed` without an argument
    // needs an injection context.
    this.getAlertBannerMessage();
    // Joining the app starts with a new connection, which has lost this listener.
    inject(AppSocketEvents)
      .joinedToApp.pipe(
        startWith(undefined),
        switchMap(() => this.socket.subscribeEvent(SocketEvents.bannerAlertWithPolling)),
        takeUntilDestroyed(),
      )
      .subscribe(([event]) => this.bannerAlertWithPolling(event));
  }

  protected next(): void {
    this.count.update((count) => count + 1);
  }

  protected previous(): void {
    this.count.update((count) => count - 1);
  }

  /** The arrow that was pressed may be gone at the end of the list; the other one is still there. */
  protected keepFocus(otherArrow: HTMLElement): void {
    const isAtEnd = this.count() === 0 || this.count() === this.alertBanner().length - 1;
    // A key press or click runs outside the injection context, hence the explicit injector. Focus
    // waits for the render, when the other arrow is in its final state.
    if (isAtEnd) afterNextRender(() => otherArrow.focus(), { injector: this.injector });
  }

  protected readonly showMore = oneAtATime(async (message: ShownBanner) => {
    await this.modals.show({
      component: import('./message-modal').then((m) => m.MessageModal),
      label: message.subject,
      componentProps: { message },
    });
  });

  /**
   * The flag is written as well as the list emptied; otherwise the next socket event would bring
   * the banners back through `show`.
   */
  protected closeBanner(): void {
    localStorage.setItem(storageKeys.showBanner, falseAsString);
    this.alertBanner.set([]);
  }

  private getAlertBannerMessage(): void {
    this.http
      .doGet<BannerAlert[] | null>({ endpoint: ApiEndpoints.getAlertMessage })
      .pipe(takeUntilDestroyed())
      .subscribe({
        next: (banners) => {
          if (banners?.length) this.show(banners);
        },
        error: logError,
      });
  }

  /**
   * A falsy result from `withBannerEvent` leaves both the list and the user's place in it alone.
   */
  private bannerAlertWithPolling(event: BannerAlertEvent | undefined): void {
    const banners = withBannerEvent(this.alertBanner(), event);
    if (banners) this.show(banners);
  }

  private show(banners: readonly BannerAlert[]): void {
    const user = this.shared.userData();
    if (!user || localStorage.getItem(storageKeys.showBanner) !== trueAsString) return;
    // Site ids are compared as numbers further on, so '12' becomes 12; a user without sites gives
    // an empty list.
    const siteIds = (user.mySites ?? []).map(({ id }) => Number(id));
    this.alertBanner.set(formatBannerData(banners, { tenantId: user.tenantId, siteIds }));
    this.count.set(0);
  }
}

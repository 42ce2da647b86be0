/*
 * Shows the course of one delivery and opens its tracking or signature address. Route parameters,
 * query parameters and `tries` feed a single stream, and whichever of them emits fetches the
 * details again. The last good reply stays on screen when a later try fails, with `hasFailed`
 * telling of the failure. What the page displays is computed from that reply, whose first event
 * stands for the delivery as a whole.
 */
import type { HttpContext } from '@angular/common/http';
import { Component, computed, inject, signal } from '@angular/core';
import { toSignal } from '@angular/core/rxjs-interop';
import { ActivatedRoute } from '@angular/router';
import { IonContent } from '@ionic/angular/ion-content';
import {
  BehaviorSubject,
  EMPTY,
  catchError,
  combineLatest,
  filter,
  of,
  switchMap,
  tap,
} from 'rxjs';
import { ActivityService } from '../../core/activity/activity-service';
import { ActivityNames } from '../../core/constants/activity-names';
import { AppConstants } from '../../core/constants/app-constants';
import { RoutePaths } from '../../core/constants/route-paths';
import { StartConstants } from '../../core/constants/start-constants';
import { InAppBrowser } from '../../core/device/in-app-browser';
import { isBlank, isPresent } from '../../core/helpers/blank';
import { formatDate } from '../../core/helpers/dates';
import { decodePercent } from '../../core/helpers/decode-percent';
import { onPageEntry } from '../../core/helpers/navigation-state';
import { capitalize } from '../../core/helpers/text';
import { webAddress } from '../../core/helpers/web-address';
import { unseen } from '../../core/interceptors/overlay-interceptor';
import { TranslatePipe } from '../../core/ui/translate-pipe';
import { mayActForSeveral } from '../../core/people/acts-for-several';
import { injectNewsOf } from '../../core/session/news-of';
import { SharedService } from '../../core/state/shared-service';
import { FooterComponent } from '../../shared-ui/footer/footer-component';
import { HeaderComponent } from '../../shared-ui/header/header-component';
import { LoadFailureComponent } from '../../shared-ui/load-failure/load-failure-component';
import { DeliveryClient } from './delivery-client';
import type { DeliveryTicket } from './delivery.records';

function shownEvent(event: DeliveryTicket) {
  // The time comes as seconds or as finished text. "1700000000" becomes 1700000000000 milliseconds
  // and is formatted; a text such as "today" gives `NaN`, which counts as false, and is shown as
  // it came.
  const seconds = Number(event.courierDateTime);
  return {
    ...event,
    courierStatus: capitalize((event.courierStatus ?? '').toLowerCase()),
    time: seconds
      ? formatDate(seconds * 1000, AppConstants.dateFormat.mmddhmaComma)
      : event.courierDateTime,
  };
}

export interface DeliveryOpening {
  /** The list that it was opened from. A notification leads here past the lists. */
  list: string;
}

@Component({
  selector: 'app-delivery-details',
  imports: [FooterComponent, HeaderComponent, IonContent, LoadFailureComponent, TranslatePipe],
  templateUrl: './delivery-details-page.html',
  styleUrl: './delivery-details-page.scss',
})
export class DeliveryDetailsPage {
  private readonly activity = inject(ActivityService);
  private readonly browser = inject(InAppBrowser);
  private readonly client = inject(DeliveryClient);
  private readonly user = inject(SharedService).userData();
  private readonly activatedRoute = inject(ActivatedRoute);
  private readonly params = this.activatedRoute.paramMap;

  private readonly route = toSignal(this.params);
  /**
   * Holds the HTTP context for the next request: `undefined` for one that the user waits for,
   * `unseen` for one in the background. It needs a first value, because `combineLatest` emits
   * nothing until each source has.
   */
  private readonly tries = new BehaviorSubject<HttpContext | undefined>(undefined);
  protected readonly hasFailed = signal(false);
  /**
   * The query parameters only set off a request; their values aren't read. If one navigation
   * changes both kinds of parameters, the stream can fire twice, and `switchMap` drops the earlier
   * request.
   */
  private readonly reply = toSignal(
    // The next notification of a delivery opens it again with another time in its query.
    combineLatest([this.params, this.activatedRoute.queryParamMap, this.tries]).pipe(
      switchMap(([params, , context]) => {
        // Cleared at the start of each try, so an old failure doesn't stand beside a running
        // request.
        this.hasFailed.set(false);
        const [ticketNumber, id] = [params.get('courierTicketNumber'), params.get('id')];
        // The details route also exists without its two parameters. The page then has no events,
        // sends nothing and reports no failure.
        if (!ticketNumber || !id) return of(null);
        // A blank reply counts as a failure too, and the filter keeps it from replacing the rows
        // already shown.
        return this.client.getDeliveryDetails(ticketNumber, id, context).pipe(
          tap((reply) => this.hasFailed.set(isBlank(reply))),
          filter(isPresent),
          catchError(() => {
            // Caught inside the `switchMap`: an error that reached the outer stream would end it,
            // and `retry` would do nothing from then on.
            this.hasFailed.set(true);
            // What was there before stays.
            return EMPTY;
          }),
        );
      }),
    ),
  );

  protected readonly backButtonLink = signal<string>(RoutePaths.deliveryCenter);
  protected readonly ticketNumber = computed(() => this.route()?.get('courierTicketNumber'));
  /** Newest first. */
  protected readonly deliveryData = computed(() =>
    (this.reply()?.deliveryData ?? []).map(shownEvent),
  );
  /**
   * `undefined` as long as there are no events, which the members below have to allow for.
   */
  protected readonly deliveryDetails = computed(() => this.deliveryData().at(0));
  /**
   * The name matters only to a user who may act for more than one person; for others this is
   * `false`.
   */
  protected readonly patientName = computed(
    () => mayActForSeveral(this.user) && this.deliveryDetails()?.firstname,
  );
  /**
   * False until a reply has come, so the button isn't ruled out before it is known whether there
   * is something to sign.
   */
  protected readonly hideSigninDeliveryBtn = computed(
    () => isPresent(this.reply()) && isBlank(this.deliveryDetails()?.signatureURL),
  );

  constructor() {
    // An opening without a list sets the link back to the delivery centre, so that of an earlier
    // opening doesn't linger.
    onPageEntry<DeliveryOpening>(({ list }) =>
      this.backButtonLink.set(list ?? RoutePaths.deliveryCenter),
    );
    // Nobody waits for it, and this page may lie below another one.
    injectNewsOf(StartConstants.deepLinkingStates.deliveryCenter).subscribe(() =>
      this.tries.next(unseen),
    );
  }

  protected retry(): void {
    // A `BehaviorSubject` emits even if the value is the same as before, so each call sends a new
    // request.
    this.tries.next(undefined);
  }

  /**
   * Without details there is no address to open, so the tap loads them again and isn't tracked.
   */
  protected redirectToURL(isSign = false): void {
    const details = this.deliveryDetails();
    if (!details) return this.retry();
    const { signatureURL, courierTrackingURL } = details;
    // Decoded first, then turned into a web address. If nothing usable results, no browser opens.
    const address = webAddress(decodePercent((isSign ? signatureURL : courierTrackingURL) ?? ''));
    if (address) this.browser.openOutside(address);
    // Tracked whether or not a browser was opened, with the address as the server sent it, before
    // decoding.
    this.activity.trackActivity(
      isSign
        ? {
            type: ActivityNames.signDelivery,
            name: ActivityNames.deliverySign,
            des: { data: { signatureURL }, desConstant: ActivityNames.signDeliveryDes },
          }
        : {
            type: ActivityNames.courierUrlForTicket,
            name: ActivityNames.courierTrackingUrl,
            des: { data: { courierTrackingURL }, desConstant: ActivityNames.courierTrackingDes },
          },
    );
  }
}

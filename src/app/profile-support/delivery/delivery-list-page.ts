/*
 * Shows one of the two delivery lists, chosen once from the route's type when the page is built.
 * The paged list owns the rows, the search text and the load status; entering, searching, pulling
 * down and incoming news all act on that one object. The chosen kind supplies the heading, the
 * server filter and the path that the details page receives. Choosing a row logs the view and then
 * opens the details.
 */
import { Component, computed, inject } from '@angular/core';
import { ActivatedRoute } from '@angular/router';
import { IonContent } from '@ionic/angular/ion-content';
import { IonRefresher } from '@ionic/angular/ion-refresher';
import { IonRefresherContent } from '@ionic/angular/ion-refresher-content';
import { ActivityService } from '../../core/activity/activity-service';
import { ActivityNames } from '../../core/constants/activity-names';
import { AppConstants } from '../../core/constants/app-constants';
import { RoutePaths } from '../../core/constants/route-paths';
import { StartConstants } from '../../core/constants/start-constants';
import { injectNewsOf } from '../../core/session/news-of';
import { NavController } from '../../core/ui/nav-controller';
import { ActionButtonComponent } from '../../shared-ui/action-button/action-button-component';
import { FooterComponent } from '../../shared-ui/footer/footer-component';
import { HeaderComponent } from '../../shared-ui/header/header-component';
import { ListOrGridComponent } from '../../shared-ui/list-or-grid/list-or-grid-component';
import { PagedList } from '../../shared-ui/paged-list/paged-list';
import { SearchBarComponent } from '../../shared-ui/search-bar/search-bar-component';
import { injectNewChatButton } from '../shared/new-chat-button';
import { DeliveryClient } from './delivery-client';
import type { DeliveryOpening } from './delivery-details-page';
import { deliveryKindOf } from './delivery-kinds';
import type { DeliveryTicket } from './delivery.records';

/** The pending or the completed deliveries. */
@Component({
  selector: 'app-delivery-types',
  imports: [
    ActionButtonComponent,
    FooterComponent,
    HeaderComponent,
    IonContent,
    IonRefresher,
    IonRefresherContent,
    ListOrGridComponent,
    SearchBarComponent,
  ],
  template: `
    <app-header headerTitle="MENU.DELIVERY_CENTER" />
    <div class="filters">
      <app-search-bar (seachAction)="searchDelivery($event.text)" (closeSearch)="loadDelivery()" />
    </div>
    <ion-content>
      <ion-refresher #refresher slot="fixed" (ionRefresh)="pullRefresh(refresher)">
        <ion-refresher-content />
      </ion-refresher>
      <app-list-or-grid
        [list]="deliveries"
        [subHead]="kind.subHead"
        [extraData]="extraData()"
        (itemBtnClick)="selectAction($event.item)"
      />
    </ion-content>
    <app-action-button [button]="button" />
    <app-footer backButtonLink="delivery-center" />
  `,
  styleUrl: '../../../theme/list-page.scss',
})
export class DeliveryListPage {
  private readonly activity = inject(ActivityService);
  private readonly client = inject(DeliveryClient);
  private readonly navigation = inject(NavController);

  /** The route's guard lets no other type through, and each type gets a page of its own. */
  protected readonly kind = deliveryKindOf(inject(ActivatedRoute).snapshot.paramMap.get('type'))!;
  protected readonly button = injectNewChatButton();
  /**
   * One list serves both searching and browsing, with the empty string as the query for
   * everything.
   */
  protected readonly deliveries = new PagedList<DeliveryTicket, string>({
    idOf: ({ id }) => id,
    pageSize: AppConstants.defaultLimit,
    keepsPlace: true,
    // The closure reads the kind at each fetch, so it must be set before the first load; the field
    // above sees to that.
    fetchPage: (request) => this.client.getDelivery(this.kind.deliveryStatus, request),
  });
  /**
   * The search text is taken from the list's own query, so what the rows are told was searched
   * can't drift from what was asked for.
   */
  protected readonly extraData = computed(() => ({
    type: AppConstants.delivery,
    trackBy: 'id',
    search: { text: this.deliveries.query() },
  }));

  /**
   * Injection works only while the page is being constructed, hence the subscription here and not
   * in the enter hook.
   */
  constructor() {
    injectNewsOf(StartConstants.deepLinkingStates.deliveryCenter).subscribe(
      () => void this.deliveries.refreshQuietly(),
    );
  }

  /**
   * Ionic keeps a page alive beneath the one opened from it, so this runs again on the way back.
   * Only a list that was never loaded starts with the empty query; otherwise a refresh is used, as
   * a plain load would drop the user's search.
   */
  ionViewWillEnter(): void {
    // The courier goes on while the user looks at one of them.
    if (this.deliveries.status() === 'idle') this.loadDelivery();
    else void this.deliveries.refresh();
  }

  /**
   * Also runs when the search bar is closed, where the empty query replaces the last search.
   */
  protected loadDelivery(): void {
    void this.deliveries.load('');
  }

  /**
   * The load is started without waiting, so the search is logged whatever its outcome.
   */
  protected searchDelivery(searchText: string): void {
    void this.deliveries.load(searchText);
    this.activity.trackActivity({
      type: ActivityNames.delivery,
      name: ActivityNames.searchDelivery,
      des: { data: { searchText }, desConstant: ActivityNames.searchDeliveryDes },
    });
  }

  protected async pullRefresh(refresher: IonRefresher): Promise<void> {
    // The refresher is completed only after the new rows are in; the other order would take the
    // spinner away too early.
    await this.deliveries.refresh();
    await refresher.complete();
  }

  /**
   * Both the ticket number and the event's id go into the address, in that order. For ticket T5
   * with id 9 the last two segments are T5 and 9.
   */
  protected selectAction({ courierTicketNumber: ticketNumber, id }: DeliveryTicket): void {
    this.activity.trackActivity({
      type: ActivityNames.viewDeliveryDetails,
      name: ActivityNames.deliveryDetailsPageView,
      des: { data: { ticketNumber, uId: id }, desConstant: ActivityNames.viewDeliveryDetailsDes },
    });
    // The declared type ties this state to what the details page expects; it carries the path of
    // the list the user came from.
    const state: DeliveryOpening = { list: this.kind.path };
    void this.navigation.navigateForward([RoutePaths.deliveryDetails, ticketNumber, id], { state });
  }
}

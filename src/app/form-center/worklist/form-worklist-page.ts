/*
 * Shows one worklist, chosen by the route's `type`, and keeps it fresh. The `Worklist` object
 * holds the rows and the search, while the page decides when it loads: on each entry, on a pull,
 * and when a push or socket event reports a change while the page is in view. Navigation state can
 * also ask for the unfiltered list. `FormReminder` and `WorklistActions` are provided here, so
 * each page has its own instances.
 */
import { Component, computed, inject, viewChild } from '@angular/core';
import { takeUntilDestroyed } from '@angular/core/rxjs-interop';
import { ActivatedRoute, Router } from '@angular/router';
import { IonContent } from '@ionic/angular/ion-content';
import { IonRefresher } from '@ionic/angular/ion-refresher';
import { IonRefresherContent } from '@ionic/angular/ion-refresher-content';
import { filter, merge } from 'rxjs';
import { AppConstants } from '../../core/constants/app-constants';
import { SocketEvents } from '../../core/constants/socket-events';
import { StartConstants } from '../../core/constants/start-constants';
import { latestNavigation } from '../../core/helpers/latest-navigation';
import { onPageEntry } from '../../core/helpers/navigation-state';
import { injectNewsOf } from '../../core/session/news-of';
import { SocketService } from '../../core/socket/socket-service';
import { SharedService } from '../../core/state/shared-service';
import { TenantSettings } from '../../core/state/tenant-settings';
import { TranslatePipe } from '../../core/ui/translate-pipe';
import { ActionButtonComponent } from '../../shared-ui/action-button/action-button-component';
import type { DataListExtraData } from '../../shared-ui/data-list/data-list-extra-data';
import { FooterComponent } from '../../shared-ui/footer/footer-component';
import { HeaderComponent } from '../../shared-ui/header/header-component';
import { ListOrGridComponent } from '../../shared-ui/list-or-grid/list-or-grid-component';
import { OtherDaysComponent } from '../../shared-ui/search-bar/other-days-component';
import { SearchBarComponent } from '../../shared-ui/search-bar/search-bar-component';
import { SitesComponent } from '../../shared-ui/sites/sites-component';
import { SendFormButton } from '../send-form-button';
import { FormReminder } from './form-reminder';
import { Worklist } from './worklist';
import { WorklistActions } from './worklist-actions';
import { type WorklistState, findTab } from './worklist-tabs';

/** One of the five worklists. */
@Component({
  selector: 'app-form-types',
  imports: [
    ActionButtonComponent,
    FooterComponent,
    HeaderComponent,
    IonContent,
    IonRefresher,
    IonRefresherContent,
    ListOrGridComponent,
    OtherDaysComponent,
    SearchBarComponent,
    SitesComponent,
    TranslatePipe,
  ],
  providers: [FormReminder, WorklistActions],
  templateUrl: './form-worklist-page.html',
  styleUrl: '../../../theme/list-page.scss',
})
export class FormWorklistPage {
  private readonly settings = inject(TenantSettings);
  private readonly shared = inject(SharedService);
  protected readonly sendButton = inject(SendFormButton);

  /** The route's guard has refused any other type. */
  protected readonly tab = findTab(inject(ActivatedRoute).snapshot.params['type'])!;
  /**
   * Must stay below `tab`, since field initializers run from top to bottom.
   */
  protected readonly worklist = new Worklist(this.tab);

  /**
   * Read once when the page is made; it does not follow later changes of the connection.
   */
  protected readonly networkOnline = navigator.onLine;
  protected readonly siteLabel = this.settings.getSiteLabelBasedOnMultiAdmission('SITES');
  protected readonly hasSiteFilter = this.settings.hasSeveralSites;
  protected readonly button = computed(() => this.sendButton.config(this.tab.formType));
  /**
   * Computed, so the list gets a new record when the searched text or period changes, and both
   * always match what the worklist reports.
   */
  protected readonly extraData = computed<DataListExtraData>(() => ({
    image: 'icon/forms/form-grid.png',
    type: AppConstants.forms,
    trackBy: 'id',
    formType: this.tab.formType,
    search: { text: this.worklist.searchedText(), date: this.worklist.searchedPeriod() },
  }));

  private readonly searchBar = viewChild(SearchBarComponent);
  /**
   * Set by the two Ionic hooks below and read by the event stream in the constructor.
   */
  private isInView = false;

  constructor() {
    const router = inject(Router);
    onPageEntry<WorklistState>(({ showsAll }) => {
      // The way back brings the same state again, but the user may have searched meanwhile.
      const isReturn =
        latestNavigation(router)?.trigger === 'popstate' && this.worklist.list.status() !== 'idle';
      // Going back to a list that has loaded keeps the user's search. If the list is still idle,
      // even a 'popstate' entry applies `showsAll`, as there is no search to lose yet.
      if (!showsAll || isReturn) return;
      this.worklist.showAll();
      // The search bar keeps its own text, so it is cleared along with the worklist. It is
      // undefined until the view has been rendered.
      this.searchBar()?.clear();
    });
    // Counts of other kinds pass through the same stream, as do form counts that did not come from
    // polling; neither should reload the list.
    const formsChanged = this.shared.messageFormCountUpdated.pipe(
      filter(
        ({ countType, isPolling }) => countType === AppConstants.countTypes.forms && !!isPolling,
      ),
    );
    // Built in the constructor because `inject` and `takeUntilDestroyed` without an argument need
    // an injection context. The latter ends the subscription with the page.
    merge(
      formsChanged,
      inject(SocketService).subscribeEvent(SocketEvents.formAllowEditPolling),
      injectNewsOf(StartConstants.deepLinkingStates.formsCenter),
    )
      .pipe(
        // A page under another one loads anew when it is shown again.
        filter(() => this.isInView),
        takeUntilDestroyed(),
      )
      .subscribe(() => this.worklist.reloadQuietly());
  }

  /**
   * Ionic keeps a page alive under the one on top of it, so `ngOnInit` would not run on the way
   * back; this hook does, and makes up for events that were skipped meanwhile.
   */
  ionViewWillEnter(): void {
    this.isInView = true;
    this.worklist.initializeFormPage();
  }

  ionViewWillLeave(): void {
    this.isInView = false;
  }

  /**
   * The refresher is completed only after the reload, so its spinner shows for as long as the rows
   * are loading.
   */
  protected async pullRefresh(refresher: IonRefresher): Promise<void> {
    await this.worklist.reload();
    await refresher.complete();
  }
}

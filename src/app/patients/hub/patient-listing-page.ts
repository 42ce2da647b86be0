/*
 * Lists and searches the hub's patients and opens the chosen one. The search text is kept in
 * persistent storage, which `searchData` writes. Entering the page and pulling to refresh both
 * read it back through `restoreSearch`, which brings the search field and the filter notice in
 * line before the list loads. A pull in progress is ended through `endPull`, whether its delay
 * runs out or the page is left or destroyed first.
 */
import { Component, DestroyRef, computed, inject, signal } from '@angular/core';
import { IonContent } from '@ionic/angular/ion-content';
import { IonRefresher } from '@ionic/angular/ion-refresher';
import { IonRefresherContent } from '@ionic/angular/ion-refresher-content';
import { ConfigKeys } from '../../core/constants/config-keys';
import { RoutePaths } from '../../core/constants/route-paths';
import { storageKeys } from '../../core/constants/storage-keys';
import { isBlank } from '../../core/helpers/blank';
import { formatCalendarDay } from '../../core/helpers/dates';
import { TenantSettings } from '../../core/state/tenant-settings';
import { PersistentService } from '../../core/storage/persistent-service';
import { CommonService } from '../../core/ui/common-service';
import { NavController } from '../../core/ui/nav-controller';
import { TranslatePipe } from '../../core/ui/translate-pipe';
import { FooterComponent } from '../../shared-ui/footer/footer-component';
import { HeaderComponent } from '../../shared-ui/header/header-component';
import { ListStateComponent } from '../../shared-ui/paged-list/list-state-component';
import { PagedList } from '../../shared-ui/paged-list/paged-list';
import { CountYearPipe } from '../../shared-ui/pipes/count-year-pipe';
import { SearchRowComponent } from '../shared/search-row-component';
import { HubClient, PatientHubRow, rowsPerWindow } from './hub-client';
import { genderLabel } from './patient-facts';

const refreshDelayMs = 2000;

/** The first page of the patient activity hub. Its search outlives the page and the app. */
@Component({
  selector: 'app-patient-listing',
  imports: [
    CountYearPipe,
    FooterComponent,
    HeaderComponent,
    IonContent,
    IonRefresher,
    IonRefresherContent,
    ListStateComponent,
    SearchRowComponent,
    TranslatePipe,
  ],
  templateUrl: './patient-listing-page.html',
  styleUrl: './patient-listing-page.scss',
})
export class PatientListingPage {
  private readonly common = inject(CommonService);
  private readonly hub = inject(HubClient);
  private readonly navCtrl = inject(NavController);
  private readonly persistent = inject(PersistentService);
  private readonly settings = inject(TenantSettings);

  protected readonly birthDay = formatCalendarDay;
  protected readonly genderLabel = genderLabel;
  protected readonly isSearch = signal(false);
  protected readonly typedText = signal('');
  /**
   * The query is the bare search text. The page size comes from the hub client's module, so that
   * the list and the requests agree on what a full page is.
   */
  protected readonly list = new PagedList<PatientHubRow, string>({
    idOf: ({ id }) => id,
    pageSize: rowsPerWindow,
    fetchPage: ({ query, page }) => this.hub.searchPatients(query, page),
  });
  protected readonly searchText = computed(() => this.list.query() ?? '');

  /**
   * Set only while a pull waits for its delay. It clears itself when called, so the callers
   * needn't know whether another has already ended the pull.
   */
  private endPull?: () => void;

  constructor() {
    inject(DestroyRef).onDestroy(() => {
      this.endPull?.();
      this.list.clear();
    });
  }

  /**
   * Ionic calls this at each entry, also on the return to a page kept in its stack, when the
   * constructor doesn't run again.
   */
  ionViewWillEnter(): void {
    void this.list.load(this.restoreSearch());
  }

  ionViewWillLeave(): void {
    this.endPull?.();
  }

  /**
   * Blank input becomes an empty text and removes the stored entry, so the next visit starts
   * unfiltered. Other text is stored as typed, without trimming.
   */
  protected searchData(typed: string): void {
    const searchText = isBlank(typed) ? '' : typed;
    const key = storageKeys.searchPatientActivityHub;
    if (searchText) this.persistent.setPersistentData(key, { searchText });
    else this.persistent.removePersistentData(key);
    // The notice is meant for a search that comes back from storage, so a search made just now
    // turns it off.
    this.common.notifySearchFilterApplied(false);
    void this.list.load(searchText);
  }

  /**
   * `endPull` is assigned after the timer has started, which is early enough: the callback can't
   * run before this method returns. Leaving during the delay cancels the timer, so no refresh
   * follows.
   */
  protected doRefresh(refresher: IonRefresher): void {
    const timer = setTimeout(() => {
      // The spinner closes before the request starts, so it shows the delay and doesn't wait for
      // the hub's answer.
      this.endPull?.();
      void this.list.refresh(this.restoreSearch());
    }, refreshDelayMs);
    this.endPull = () => {
      clearTimeout(timer);
      void refresher.complete();
      this.endPull = undefined;
    };
  }

  /**
   * With both settings on, the page that links to demographics and documents opens; otherwise the
   * demographics open directly.
   */
  protected viewProfile({ id }: PatientHubRow): void {
    const offersBoth =
      this.settings.isEnableConfig(ConfigKeys.enableDemographicProfile) &&
      this.settings.isEnableConfig(ConfigKeys.enableDocumentCenter);
    const page = offersBoth
      ? RoutePaths.pahActivityProfile
      : RoutePaths.pahActivityDemographicProfile;
    void this.navCtrl.navigateForward(page + id);
  }

  /** Shows the stored search and says so, or nobody would know why patients are missing. */
  private restoreSearch(): string {
    const stored = this.persistent.getPersistentData<{ searchText?: string }>(
      storageKeys.searchPatientActivityHub,
    );
    const searchText = stored?.searchText ?? '';
    // These run for an empty search too, so that one removed since the last visit also clears the
    // field and the notice.
    this.typedText.set(searchText);
    this.isSearch.set(searchText !== '');
    this.common.notifySearchFilterApplied(searchText !== '');
    return searchText;
  }
}

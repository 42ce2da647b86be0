import {
  Component,
  ElementRef,
  OnChanges,
  OnInit,
  SimpleChanges,
  computed,
  inject,
  input,
  output,
  signal,
  viewChild,
} from '@angular/core';
import { AppConstants } from '../../core/constants/app-constants';
import { ConfigKeys } from '../../core/constants/config-keys';
import { isPresent } from '../../core/helpers/blank';
import { SharedService } from '../../core/state/shared-service';
import { TenantSettings } from '../../core/state/tenant-settings';
import { UserSite } from '../../core/state/user-data';
import { TranslatePipe } from '../../core/ui/translate-pipe';
import { nameSites, searchSites, storedSiteIds, toSiteIds } from './site-choice';

type SiteIds = readonly (number | string)[];

/**
 * Chooses the sites that a list, a search or a new record is about. Organisations with one site see
 * nothing of it.
 */
@Component({
  selector: 'app-sites',
  imports: [TranslatePipe],
  templateUrl: './sites-component.html',
  styleUrl: './sites-component.scss',
})
export class SitesComponent implements OnChanges, OnInit {
  /** Shows the choice, but lets nobody change it. */
  readonly disableFilter = input(false);
  readonly selectedSiteIds = input<SiteIds | null>();
  /** The sites to choose a home site from, as of the next change of `selectedSiteIds`. */
  readonly listHomeSiteIds = input<SiteIds | null>([]);
  readonly singleSiteSelection = input(false);
  readonly mandatory = input(false);
  /** Chooses one of `listHomeSiteIds` as the place where somebody belongs. */
  readonly isHomeSiteEnabled = input(false);
  readonly showSitesTitle = input(true);
  /** Turning true clears the choice. */
  readonly isReset = input(false);
  readonly siteLabel = input('LABELS.SITES');
  /** Offered in place of the user's own sites. */
  readonly availableSites = input<readonly UserSite[] | null>([]);
  /** Offers the sites whose people the user may write to. */
  readonly crossSiteCommunication = input(false);

  /** The choice, each time the user closes the list. */
  readonly filterSites = output<readonly number[]>();
  /** What a page starts with, before the user touches anything. */
  // eslint-disable-next-line @angular-eslint/no-output-on-prefix
  readonly onLoadSites = output<readonly number[]>();

  private readonly settings = inject(TenantSettings);
  private readonly user = inject(SharedService).userData();
  private readonly field = viewChild<ElementRef<HTMLElement>>('field');

  protected readonly multisiteFilter = computed(
    () => this.settings.getConfigValue(ConfigKeys.enableMultiSite) === AppConstants.enableMultiSite,
  );
  protected readonly dropDown = signal(false);
  protected readonly searchKey = signal('');
  protected readonly siteIds = signal<readonly number[]>([]);
  private readonly mySitesAll = signal<readonly UserSite[]>([]);
  private readonly homeSites = signal<readonly UserSite[]>([]);
  private siteIdsAll: readonly number[] = [];

  protected readonly mySites = computed(() =>
    searchSites(this.isHomeSiteEnabled() ? this.homeSites() : this.mySitesAll(), this.searchKey()),
  );
  protected readonly placeholder = computed(() =>
    this.isHomeSiteEnabled() ? 'LABELS.SELECT_HOME_SITE' : 'LABELS.SELECT_SITES',
  );
  protected readonly siteNames = computed(() => nameSites(this.siteIds(), this.mySitesAll()));

  constructor() {
    this.setSites(this.user?.mySites ?? []);
  }

  ngOnChanges({ selectedSiteIds, availableSites, isReset }: SimpleChanges<SitesComponent>): void {
    const chosen = this.selectedSiteIds();
    if (selectedSiteIds && chosen) {
      if (this.isHomeSiteEnabled()) this.listHomeSites();
      else this.siteIds.set(toSiteIds(chosen));
    }
    const sites = this.availableSites();
    if (availableSites && sites) {
      if (chosen) this.siteIds.set(toSiteIds(chosen));
      this.setSites(sites);
    }
    if (isReset && this.isReset()) this.resetSites();
  }

  ngOnInit(): void {
    const usual = this.getSelectedSites();
    const chosen = this.selectedSiteIds();
    this.siteIds.set(chosen ? toSiteIds(chosen) : this.singleSiteSelection() ? [] : usual);
    this.homeSites.set([]);
    this.onLoadSites.emit(usual);

    const crossSites = this.user?.enabledCrosssites;
    if (this.crossSiteCommunication() && isPresent(crossSites)) {
      this.mySitesAll.set(crossSites);
      this.siteIds.set(toSiteIds(crossSites.map(({ id }) => id)));
      this.onLoadSites.emit(this.siteIds());
    }
  }

  protected isChosen({ id }: UserSite): boolean {
    return this.siteIds().includes(Number(id));
  }

  protected toggle(): void {
    if (this.dropDown()) this.doneSites();
    else this.dropDown.set(true);
  }

  protected toggleSite(site: UserSite): void {
    const id = Number(site.id);
    if (this.isChosen(site)) {
      this.siteIds.update((ids) => ids.filter((each) => each !== id));
    } else if (this.singleSiteSelection()) {
      this.siteIds.set([id]);
      this.doneSites();
    } else {
      this.siteIds.update((ids) => [...ids, id]);
    }
  }

  protected allMySites(): void {
    this.siteIds.set(this.siteIdsAll);
  }

  protected resetSites(): void {
    this.siteIds.set([]);
  }

  protected doneSites(): void {
    this.dropDown.set(false);
    // The button that had the focus goes with the list.
    this.field()?.nativeElement.focus();
    this.filterSites.emit(this.siteIds());
  }

  private setSites(sites: readonly UserSite[]): void {
    this.mySitesAll.set(sites);
    this.siteIdsAll = toSiteIds([...this.siteIdsAll, ...sites.map(({ id }) => id)]);
    // Where one site is to be chosen, none is no sign for all.
    if (this.siteIds().length === 0 && !this.singleSiteSelection()) {
      this.siteIds.set(this.getSelectedSites());
    }
  }

  private getSelectedSites(): readonly number[] {
    return (!this.singleSiteSelection() && storedSiteIds()) || this.siteIdsAll;
  }

  /** A home site that is no longer among them is given up. */
  private listHomeSites(): void {
    const offered = toSiteIds(this.listHomeSiteIds() ?? []);
    this.homeSites.set((this.user?.mySites ?? []).filter(({ id }) => offered.includes(Number(id))));
    if (!offered.includes(this.siteIds()[0]!)) this.resetSites();
  }
}

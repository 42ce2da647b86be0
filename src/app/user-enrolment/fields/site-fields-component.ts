/*
 * Keeps the home site among the chosen sites. The first picker sets `siteIds`, from which
 * `chosenSites` derives what the second one offers, and a change in either picker ends in the same
 * filter before `homeSiteIds` is set.
 */
import { Component, computed, inject, model } from '@angular/core';
import { SitesComponent } from '../../shared-ui/sites/sites-component';
import { EnrolmentSettings } from '../flows/enrolment-settings';

/** The sites of a colleague or partner, and which of them is their home site. */
@Component({
  selector: 'app-site-fields',
  imports: [SitesComponent],
  template: `
    <div class="pair">
      <app-sites
        class="as-field"
        [mandatory]="true"
        [selectedSiteIds]="siteIds()"
        (filterSites)="getSiteIds($event)"
      />
      <app-sites
        class="as-field"
        siteLabel="LABELS.HOME_SITE"
        [singleSiteSelection]="true"
        [availableSites]="chosenSites()"
        [selectedSiteIds]="homeSiteIds()"
        (filterSites)="getHomeSiteIds($event)"
      />
    </div>
  `,
  styleUrl: './form-styles.scss',
})
export class SiteFieldsComponent {
  readonly siteIds = model.required<number[]>();
  /** One, or none. */
  readonly homeSiteIds = model.required<number[]>();

  private readonly settings = inject(EnrolmentSettings);

  /**
   * `includes` compares strictly and `siteIds` holds numbers, hence the conversion of `id`.
   */
  protected readonly chosenSites = computed(() =>
    this.settings.mySites().filter(({ id }) => this.siteIds().includes(Number(id))),
  );

  protected getSiteIds(ids: readonly number[]): void {
    this.siteIds.set([...ids]);
    // Must run after `siteIds` is set, since the filter reads it. With sites 1 and 2 and home site
    // 2, choosing only site 1 leaves no home site.
    this.getHomeSiteIds(this.homeSiteIds());
  }

  protected getHomeSiteIds(ids: readonly number[]): void {
    this.homeSiteIds.set(ids.filter((id) => this.siteIds().includes(id)));
  }
}

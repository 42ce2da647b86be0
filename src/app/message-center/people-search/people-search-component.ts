import { AfterViewInit, Component, OnInit, input } from '@angular/core';
import { IonContent } from '@ionic/angular/ion-content';
import { TranslatePipe } from '../../core/ui/translate-pipe';
import { ListLoaderComponent } from '../../shared-ui/list-loader/list-loader-component';
import { ListStateComponent } from '../../shared-ui/paged-list/list-state-component';
import { SearchBarRecipientsComponent } from '../../shared-ui/search-bar-recipients/search-bar-recipients-component';
import { SitesComponent } from '../../shared-ui/sites/sites-component';
import { PeopleSearch } from './people-search';

/**
 * The body of a picker: site selector, search bar, and the rows between its tags with the list's
 * state below them. What carries `filter` goes under the search bar, such as tabs.
 */
@Component({
  selector: 'app-people-search',
  imports: [
    IonContent,
    ListLoaderComponent,
    ListStateComponent,
    SearchBarRecipientsComponent,
    SitesComponent,
    TranslatePipe,
  ],
  templateUrl: './people-search-component.html',
  styleUrl: './people-search-component.scss',
})
export class PeopleSearchComponent<Row> implements OnInit, AfterViewInit {
  readonly search = input.required<PeopleSearch<Row>>();
  /** Says before the first search what can be found. */
  readonly idleText = input('MESSAGES.FINDS_PEOPLE');
  readonly emptyText = input('MESSAGES.NO_MATCHES_FOUND');
  /** Names what is loading, in place of skeleton rows. */
  readonly loadingText = input('');
  readonly placeholder = input<string>();
  readonly showSites = input(true);
  readonly showSearch = input(true);
  readonly sitesLocked = input(false);
  readonly singleSite = input(false);
  readonly crossSite = input(false);

  /** Read once: the selector keeps the user's choice by itself. */
  protected presetSites?: readonly number[];

  ngOnInit(): void {
    this.presetSites = this.search().siteIds();
  }

  /** By now the site selector has told its sites. Rows that the owner has put there stay. */
  ngAfterViewInit(): void {
    const search = this.search();
    if (search.list.status() === 'idle') search.restart(search.searchText());
  }

  protected initialSiteData(siteIds: readonly number[]): void {
    // The selector for colleagues of other sites starts with all of them, whatever it is given.
    if (!this.presetSites || this.crossSite()) this.search().presetSites(siteIds);
  }
}

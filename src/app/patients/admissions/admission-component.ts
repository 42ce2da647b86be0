/*
 * Lists a patient's admissions page by page and closes the modal with the one chosen, or with ''
 * for none. The list begins with the rows handed in or, if there are none, with a request of its
 * own. Search text and sites are kept in plain fields, and `query` gathers them with the inputs
 * when a load starts. A new text or another choice of sites therefore loads the list from its
 * first page, while further pages go on with the query they began with.
 */
import { Component, DestroyRef, OnInit, computed, inject, input } from '@angular/core';
import { IonContent } from '@ionic/angular/ion-content';
import { map } from 'rxjs';
import { AppConstants } from '../../core/constants/app-constants';
import { AdmissionRecord } from '../../core/people/admission-choice';
import { TenantSettings } from '../../core/state/tenant-settings';
import { Modals } from '../../core/ui/modals';
import { TranslatePipe } from '../../core/ui/translate-pipe';
import { HeaderPlainComponent } from '../../shared-ui/header/header-plain-component';
import { ListStateComponent } from '../../shared-ui/paged-list/list-state-component';
import { PagedList } from '../../shared-ui/paged-list/paged-list';
import {
  RecipientSearch,
  SearchBarRecipientsComponent,
} from '../../shared-ui/search-bar-recipients/search-bar-recipients-component';
import { SitesComponent } from '../../shared-ui/sites/sites-component';
import { admissionDay, toPage } from './admission-rules';
import { AdmissionListQuery, AdmissionService, patientStartNewChat } from './admission-service';

type SiteIds = readonly (number | string)[];

/** The modal in which one of a patient's admissions is chosen; `AdmissionChoice` opens it. */
@Component({
  selector: 'app-admission',
  imports: [
    HeaderPlainComponent,
    IonContent,
    ListStateComponent,
    SearchBarRecipientsComponent,
    SitesComponent,
    TranslatePipe,
  ],
  templateUrl: './admission-component.html',
  styleUrl: './admission-component.scss',
})
export class AdmissionComponent implements OnInit {
  readonly from = input('');
  readonly patientID = input.required<number | string>();
  /** Chosen before. */
  readonly admissionID = input<number | string>('');
  readonly siteIds = input([], { transform: readSiteIds });
  /** The first page, when the caller has fetched it. */
  readonly initialAdmissions = input<readonly AdmissionRecord[]>([]);

  private readonly admissions = inject(AdmissionService);
  private readonly modals = inject(Modals);
  private readonly settings = inject(TenantSettings);

  protected readonly admissionDay = admissionDay;
  protected readonly startsChat = computed(() => this.from() === patientStartNewChat);
  protected readonly showSiteSelection = computed(
    () => this.settings.hasSeveralSites && !this.startsChat(),
  );
  protected readonly list = new PagedList<AdmissionRecord, AdmissionListQuery>({
    idOf: ({ admissionId }) => admissionId,
    pageSize: AppConstants.offset,
    // The inner `page` is the one in the reply and hides the number that was asked for; `toPage`
    // gets the reply's.
    fetchPage: ({ query, page }) =>
      this.admissions
        .getAdmissionList({ ...query, currentPage: page })
        .pipe(map(({ content, page }) => toPage({ content: content.map(withParticipant), page }))),
  });

  private searchText = '';
  /** What the next search asks for; the pages of this one keep their own. */
  private sites: SiteIds = [];
  /**
   * Stays true once set, as the modal closes just once in the life of this component.
   */
  private isClosing = false;

  constructor() {
    inject(DestroyRef).onDestroy(() => this.list.clear());
  }

  /**
   * The inputs have no values yet in the constructor, so the first query can't be built before
   * this point. `sites` has to be set first, because `query` reads it.
   */
  ngOnInit(): void {
    this.sites = this.siteIds();
    const atHand = this.initialAdmissions();
    // Rows from the caller take the place of the first request. The query goes with them, so that
    // later pages ask for the same patient and sites.
    if (atHand.length > 0) this.list.startWith(this.query(), atHand);
    else void this.list.load(this.query());
  }

  protected search({ value }: RecipientSearch): void {
    this.searchText = value;
    void this.list.load(this.query());
  }

  /** One site that the caller named stays. */
  protected adoptSites(usual: SiteIds): void {
    // With no site or several named, the usual ones replace them: '5' stays as it is, while '5,7'
    // gives way. Nothing is loaded here, so the change counts from the next search on.
    if (this.sites.length !== 1) this.sites = usual;
  }

  protected filterSites(chosen: SiteIds): void {
    this.sites = chosen;
    void this.list.load(this.query());
  }

  /**
   * Compared as texts, since an id may be 5 in one place and '5' in the other. The default ''
   * marks no admission that has an id.
   */
  protected isCurrent({ admissionId }: AdmissionRecord): boolean {
    return String(admissionId) === String(this.admissionID());
  }

  protected close(admission: AdmissionRecord | '' = ''): void {
    // A second tap would close the modal below, in which the choice is wanted.
    if (this.isClosing) return;
    this.isClosing = true;
    void this.modals.close(admission);
  }

  /**
   * Built anew for each load, so a later change of `sites` or `searchText` doesn't reach a query
   * already handed to the list.
   */
  private query(): AdmissionListQuery {
    return {
      patientId: this.patientID(),
      from: this.from(),
      searchKey: this.searchText,
      siteIds: this.sites,
      showSiteSelection: this.showSiteSelection(),
    };
  }
}

/**
 * Takes a list or a text with commas, as an array turns into such a text: [5, 7] and '5,7' both
 * give ['5', '7']. Null and '' give an empty list, because the filter drops the empty piece that
 * `split` leaves.
 */
function readSiteIds(siteIds: AdmissionListQuery['siteIds']): SiteIds {
  return String(siteIds ?? '')
    .split(',')
    .filter(Boolean);
}

/**
 * Makes a copy with 1 or 0 for whether `participant` is set, so the fetched record stays as it
 * came.
 */
function withParticipant(admission: AdmissionRecord): AdmissionRecord {
  return { ...admission, isParticipant: admission.participant ? 1 : 0 };
}

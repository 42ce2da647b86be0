/*
 * Lists the people a signature request can go to or be about, and closes its modal with the one
 * who was tapped. `recipientType` puts it in one of three modes, patients, staff or recipients,
 * which decide the starting sites, the search that is asked and whether the site filter is locked.
 * The start, a search and a change of sites each set the signals first and then call `restart`,
 * which hands a query to the paged list. The list fetches through `fetchPage`, and `lines` turns
 * its rows into what is shown.
 */
import { Component, OnInit, computed, inject, input, signal } from '@angular/core';
import { IonContent } from '@ionic/angular/ion-content';
import { ActivityService } from '../../core/activity/activity-service';
import { ActivityNames } from '../../core/constants/activity-names';
import { AppConstants } from '../../core/constants/app-constants';
import { ConfigKeys } from '../../core/constants/config-keys';
import type { Id } from '../../core/helpers/ids';
import { toNumberArray } from '../../core/helpers/lists';
import { oneAtATime } from '../../core/helpers/one-at-a-time';
import { SharedService } from '../../core/state/shared-service';
import { TenantSettings } from '../../core/state/tenant-settings';
import { Modals } from '../../core/ui/modals';
import { TextService } from '../../core/ui/text-service';
import { TranslatePipe } from '../../core/ui/translate-pipe';
import { HeaderPlainComponent } from '../../shared-ui/header/header-plain-component';
import { PagedList } from '../../shared-ui/paged-list/paged-list';
import {
  type RecipientSearch,
  SearchBarRecipientsComponent,
} from '../../shared-ui/search-bar-recipients/search-bar-recipients-component';
import { storedSiteIds, toSiteIds } from '../../shared-ui/sites/site-choice';
import { SitesComponent } from '../../shared-ui/sites/sites-component';
import type { SignatureRequestType } from '../records';
import { RecipientPickers } from '../recipient-pickers/recipient-pickers';
import { chooserIds } from './chooser-ids';
import type { ListedPerson, PersonChoice } from './chooser.records';
import { allSites } from './filing-rules';
import { PeopleListComponent, peopleTitle } from './people-list-component';
import { type PersonLine, personLines, withSite } from './person-lines';
import { type PeopleQuery, SignerSearch, idOfPerson, idOfRow } from './signer-search';

/** Chooses the recipient, the associated patient or the delegated staff member of a request. */
@Component({
  selector: 'app-document-center-recipients',
  imports: [
    HeaderPlainComponent,
    IonContent,
    PeopleListComponent,
    SearchBarRecipientsComponent,
    SitesComponent,
    TranslatePipe,
  ],
  templateUrl: './document-center-recipients-component.html',
  styleUrl: './chooser.scss',
})
export class DocumentCenterRecipientsComponent implements OnInit {
  readonly recipientType = input.required<string>();
  readonly documentType = input.required<SignatureRequestType>();
  readonly sites = input<readonly Id[]>();
  readonly admissionId = input<string>();
  readonly selectedAssociatePatient = input<ListedPerson>();
  readonly isBeforeDocument = input(false);

  private readonly activities = inject(ActivityService);
  private readonly modals = inject(Modals);
  private readonly pickers = inject(RecipientPickers);
  private readonly search = inject(SignerSearch);
  private readonly settings = inject(TenantSettings);
  private readonly texts = inject(TextService);
  /**
   * Read once, when the component is created; a later change of the user isn't noticed here.
   */
  private readonly user = inject(SharedService).userData();

  private readonly isMultiSite = this.settings.isEnableConfig(ConfigKeys.enableMultiSite);
  private readonly mySites = toSiteIds((this.user?.mySites ?? []).map(({ id }) => id));
  /**
   * When true, the recipients' site filter is locked, and a chosen patient's own site is returned
   * in place of the filter's.
   */
  private readonly patientDecidesSite = computed(
    () => this.isMultiSite && this.documentType().allowAssociatePatient,
  );

  protected readonly addPatient = computed(
    () => this.recipientType() === AppConstants.patientValue,
  );
  protected readonly isStaff = computed(() => this.recipientType() === AppConstants.associate);
  /**
   * Any type other than the patient and associate values counts as a recipient, unknown ones
   * included.
   */
  protected readonly isRecipient = computed(() => !this.addPatient() && !this.isStaff());
  protected readonly headerTitle = computed(() => peopleTitle(this.recipientType()));

  protected readonly selectedSiteIds = signal<readonly number[]>([]);
  protected readonly searchKeyword = signal('');
  protected readonly siteFilterLabel = computed(() =>
    this.addPatient() ? this.settings.getSiteLabelBasedOnMultiAdmission('SITES') : 'LABELS.SITES',
  );
  protected readonly isDisabledSite = computed(
    () => this.isStaff() || (this.isRecipient() && this.patientDecidesSite()),
  );
  /**
   * With 7 and 9 as the user's sites, a staff list locked to 9 shows the selector, and one locked
   * to 12 hides it.
   */
  protected readonly siteFilterShow = computed(() => {
    if (this.isRecipient() && this.mySites.length === 1) return false;
    // A locked selector without a site to name would be an empty box.
    return !this.isDisabledSite() || this.selectedSiteIds().some((id) => this.mySites.includes(id));
  });
  /**
   * True while a recipient search still lacks its site, which can happen because `initialSites`
   * may start with none.
   */
  protected readonly needsSite = computed(
    () => this.isRecipient() && this.isMultiSite && this.selectedSiteIds().length === 0,
  );

  protected readonly list = new PagedList<ListedPerson, PeopleQuery>({
    fetchPage: ({ query, page }) => this.fetchPage(query, page),
    idOf: idOfRow,
    pageSize: AppConstants.defaultLimit,
  });
  protected readonly lines = computed(() => {
    // The staff come all at once, and are narrowed here.
    const wanted = this.isStaff() ? this.searchKeyword().toLowerCase() : '';
    // An empty keyword is part of any name, so it keeps all rows. Someone without a name drops out
    // as soon as a keyword narrows the staff.
    const people = this.list
      .rows()
      .filter(({ displayName }) => (displayName ?? '').toLowerCase().includes(wanted));
    return personLines(this.texts, people, {
      textOf: ({ displayName, displayText, sitename }) =>
        withSite(this.isStaff() ? displayName : displayText, this.isMultiSite ? sitename : ''),
      checksContact: this.isRecipient(),
      showsContacts: true,
    });
  });

  /**
   * The new patient becomes this chooser's own result, so both modals close in turn. If none was
   * added, the chooser stays open.
   */
  protected readonly showAddPatient = oneAtATime(async () => {
    const added = await this.pickers.addPatient({ page: 'docCenter' });
    if (added) void this.modals.close(added, chooserIds.people);
  });

  ngOnInit(): void {
    // Must come before `restart`, which reads the selected sites for its query.
    this.selectedSiteIds.set(this.initialSites());
    // Recipients are listed without a search only if there is no choice of site to make:
    // multi-site is off, or the user has exactly one site.
    this.restart(!this.isMultiSite || this.mySites.length === 1);
  }

  /**
   * An action other than `add` and `search` also takes over the keyword and restarts, but leaves
   * recipients unlisted and isn't tracked.
   */
  protected searchOperations({ do: action, value }: RecipientSearch): void {
    if (action === 'add') return void this.showAddPatient();
    this.searchKeyword.set(value);
    this.restart(action === 'search');
    if (action !== 'search') return;
    this.activities.trackActivity({
      type: ActivityNames.signatureRequest,
      name: ActivityNames.searchRecipients,
      des: {
        data: { displayName: this.user?.displayName, keyWord: value },
        desConstant: ActivityNames.searchRecipientsDes,
      },
    });
  }

  /**
   * The keyword belonged to the old sites, so it goes too. Recipients then wait for a new search,
   * while patients are fetched again at once.
   */
  protected filterSitesData(siteIds: readonly number[]): void {
    this.selectedSiteIds.set(siteIds);
    this.searchKeyword.set('');
    this.restart(false);
  }

  /**
   * `selectedSite` and `selectedSites` differ only for a patient who decides the site: a patient
   * of site 7 picked under the filter 7 and 9 gives `[7]` and `[7, 9]`.
   */
  protected viewForm({ person, alternateIndex }: PersonLine): void {
    const selectedSites = [...this.selectedSiteIds()];
    const isOfPatient = this.addPatient() && this.patientDecidesSite();
    void this.modals.close(
      {
        dismissed: true,
        alternateIndex,
        selectedSite: isOfPatient ? toNumberArray(person.siteId) : selectedSites,
        selectedSites,
        data: person,
      } satisfies PersonChoice,
      chooserIds.people,
    );
  }

  protected goBack(): void {
    void this.modals.close(undefined, chooserIds.people);
  }

  /**
   * The order of the checks matters: staff keep the sites they were given even if the user has
   * just one. For recipients of a type with an associated patient, the first given site counts, so
   * 7 and 12 become `[7]`, and `allSites` stands in if none was given. Otherwise the empty list
   * makes the user choose.
   */
  private initialSites(): readonly number[] {
    if (this.addPatient()) return storedSiteIds() ?? this.mySites;
    const given = toSiteIds(this.sites() ?? []);
    if (this.isStaff()) return given;
    if (this.mySites.length === 1) return this.mySites;
    return this.patientDecidesSite() ? [given[0] ?? allSites] : [];
  }

  /** Patients and staff are always listed; recipients otherwise wait for a search. */
  private restart(listsRecipients: boolean): void {
    const query = { text: this.searchKeyword(), siteIds: this.selectedSiteIds() };
    if (listsRecipients || !this.isRecipient()) void this.list.load(query);
    else this.list.startWith(query, []);
  }

  /**
   * The staff search gets neither the text nor the sites of the query, which is why `lines`
   * filters by name.
   */
  private fetchPage(query: PeopleQuery, page: number) {
    const [type, admissionId] = [this.documentType(), this.admissionId()];
    if (this.addPatient()) return this.search.patients(query, page);
    if (this.isStaff()) return this.search.delegatedStaff(type, admissionId);
    // A patient passed in for a type that doesn't allow one is ignored, so the signers aren't
    // filtered by them.
    const patient = type.allowAssociatePatient ? this.selectedAssociatePatient() : undefined;
    // Only the list of patients gives a `patientId`, the add-patient screen does not.
    const filterByPatientId = patient && Number(patient.patientId ?? idOfPerson(patient));
    return this.search.signers(type, { ...query, admissionId, filterByPatientId });
  }
}

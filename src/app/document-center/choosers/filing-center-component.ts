/*
 * Leads from a request type to one chosen file. `mode` decides what has to be asked first: a
 * person, a site or nothing. The routes end in `getFileDetailsBySite` or, for a tenant, in
 * `openExistingFileList`; the former works out the site and its folder mapping, and both open the
 * file list through `showExistingFileList`, which closes this modal with the file and the choices
 * that led to it. `selectedSiteIds` and `searchKey` are the shared state: the site filter and the
 * search bar write them, and `query` reads them for a new listing.
 */
import { Component, DestroyRef, OnInit, computed, inject, input, signal } from '@angular/core';
import { IonContent } from '@ionic/angular/ion-content';
import { AppConstants } from '../../core/constants/app-constants';
import { ConfigKeys } from '../../core/constants/config-keys';
import { FolderType } from '../../core/constants/enumerations';
import type { SiteFolder } from '../../core/graphql/graphql-requests';
import { oneAtATime } from '../../core/helpers/one-at-a-time';
import { AdmissionChoice, type AdmissionRecord } from '../../core/people/admission-choice';
import { SharedService } from '../../core/state/shared-service';
import { TenantSettings } from '../../core/state/tenant-settings';
import { CommonService } from '../../core/ui/common-service';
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
import type {
  ExistingFileItem,
  FileListing,
  FilingCenterResult,
  ListedPerson,
} from './chooser.records';
import { ExistingFileListComponent } from './existing-file-list-component';
import { allSites, filingMode, isPatientRow, mappingData, siteOfChoice } from './filing-rules';
import { PeopleListComponent, peopleTitle } from './people-list-component';
import { filingRecipientText, personLines, withSite } from './person-lines';
import { type PeopleQuery, SignerSearch, idOfPerson, idOfRow } from './signer-search';
import { SiteFolders } from './site-folders';

interface Choice {
  person?: ListedPerson;
  alternateIndex?: number;
  admission?: AdmissionRecord;
}

const { onBehalf, recipients } = AppConstants.signatureRequestActionType;
const patientsPerPage = 20;

/** Asks for what decides the folder, a person or a site, and then for a file of that folder. */
@Component({
  selector: 'app-filing-center',
  imports: [
    HeaderPlainComponent,
    IonContent,
    PeopleListComponent,
    SearchBarRecipientsComponent,
    SitesComponent,
    TranslatePipe,
  ],
  templateUrl: './filing-center-component.html',
  styleUrl: './chooser.scss',
})
export class FilingCenterComponent implements OnInit {
  readonly selectedItem = input.required<SignatureRequestType>();
  readonly selectedFolderType = input.required<FolderType>();

  private readonly admissions = inject(AdmissionChoice);
  private readonly common = inject(CommonService);
  private readonly destroyRef = inject(DestroyRef);
  private readonly folders = inject(SiteFolders);
  private readonly modals = inject(Modals);
  private readonly pickers = inject(RecipientPickers);
  private readonly search = inject(SignerSearch);
  private readonly settings = inject(TenantSettings);
  private readonly texts = inject(TextService);

  private readonly mySites = toSiteIds(
    (inject(SharedService).userData()?.mySites ?? []).map(({ id }) => id),
  );
  /**
   * In patient mode this is never empty, since `takeSites` puts `allSites` in place of an empty
   * selection. In the other modes, empty means that no site is chosen.
   */
  private readonly selectedSiteIds = signal<readonly number[]>([allSites]);

  protected readonly mode = computed(() => {
    const isMultiSite = this.settings.isEnableConfig(ConfigKeys.enableMultiSite);
    return filingMode(this.selectedItem(), isMultiSite, this.mySites.length);
  });
  protected readonly addPatient = computed(() => this.mode() === 'patient');
  private readonly isRecipient = computed(() => this.mode() === 'recipient');
  protected readonly asksForPerson = computed(
    () => this.addPatient() || this.isRecipient() || this.mode() === 'associate',
  );
  protected readonly title = computed(() =>
    this.asksForPerson() ? peopleTitle(this.mode()) : 'TITLES.CHOOSE_FILLING_CENTER',
  );
  protected readonly siteLabel = computed(() =>
    this.addPatient() ? this.settings.getSiteLabelBasedOnMultiAdmission('SITES') : 'LABELS.SITES',
  );
  /**
   * A recipient search hides the filter when the user has exactly one site, which `ngOnInit` then
   * selects; with none or several it is shown.
   */
  protected readonly siteFilterShow = computed(() =>
    this.isRecipient() ? this.mySites.length !== 1 : this.asksForPerson() || this.mode() === 'site',
  );
  /**
   * Recipients appear once a site with a non-zero id is selected: `[]` and `[0]` hide them, `[0,
   * 12]` shows them.
   */
  protected readonly showsPeople = computed(() =>
    this.isRecipient() ? this.selectedSiteIds().some(Boolean) : this.asksForPerson(),
  );
  protected readonly searchKey = signal('');
  protected readonly noResult = signal('');

  protected readonly list = new PagedList<ListedPerson, PeopleQuery>({
    fetchPage: ({ query, page }) => this.fetchPage(query, page),
    idOf: idOfRow,
    pageSize: patientsPerPage,
  });
  /**
   * Just the recipient mode checks who can be reached and lists contacts, so in the other modes a
   * line's `alternateIndex` stays -1.
   */
  protected readonly lines = computed(() =>
    personLines(this.texts, this.list.rows(), {
      textOf: (person) =>
        this.isRecipient()
          ? filingRecipientText(this.texts, person)
          : withSite(person.displayText ?? person.displayName, person.sitename),
      checksContact: this.isRecipient(),
      showsContacts: this.isRecipient(),
    }),
  );

  protected readonly selectItem = oneAtATime(
    async (person: ListedPerson, alternateIndex?: number) => {
      // An admission is asked for only when multi-admission is on and the row is a patient's;
      // otherwise the person alone leads to the files.
      if (!this.settings.isMultiAdmissionsEnabled || !isPatientRow(person)) {
        return this.getFileDetailsBySite({ person, alternateIndex });
      }
      // A selection without a non-zero id falls back to the user's own sites, and just a single
      // site narrows the admissions. With own sites `[4]` and a selection of `[0]`, `[4]` is sent;
      // with `[4, 7]` selected, `siteIds` is left undefined.
      const sites = this.selectedSiteIds().some(Boolean) ? this.selectedSiteIds() : this.mySites;
      const admission = await this.admissions.chooseAdmission({
        // A caregiver's row names the patient, whose admissions they are, as `careGiver`.
        userId: person.careGiver?.userId ?? idOfPerson(person),
        siteIds: sites.length === 1 ? sites : undefined,
      });
      // Closing the admission chooser without a choice leaves the list as it was, so another
      // person can be tapped.
      if (admission) await this.getFileDetailsBySite({ person, alternateIndex, admission });
    },
  );

  protected readonly showAddPatient = oneAtATime(async () => {
    const added = await this.pickers.addPatient({ page: 'docCenter' });
    if (added?.recipient) await this.selectItem(added.recipient as ListedPerson);
  });

  ngOnInit(): void {
    // The selection is set before the first listing, because `query` reads it at that moment.
    if (this.addPatient()) this.takeSites(storedSiteIds() ?? []);
    if (this.isRecipient() && this.mySites.length === 1) this.takeSites(this.mySites);
    // Staff are loaded at once, even with no search text. `listPeople` would give them an empty
    // list here, as outside patient mode it wants a text first.
    if (this.mode() === 'associate') void this.list.load(this.query());
    else if (this.asksForPerson()) this.listPeople();
  }

  /** Not earlier: a modal that is still opening would take the focus from the one above it. */
  ionViewDidEnter(): void {
    if (this.mode() === 'ownSite') void this.getFileDetailsBySite({});
    if (this.mode() === 'tenant') void this.openExistingFileList();
  }

  /**
   * A new selection makes the people found so far stale, so they are listed again. In site mode
   * the selection is itself the choice and leads on to the files; clearing it opens nothing.
   */
  protected filterSitesData(siteIds: readonly number[]): void {
    this.takeSites(siteIds);
    if (this.asksForPerson()) this.listPeople();
    else if (siteIds.length) void this.getFileDetailsBySite({});
  }

  /**
   * `add` leaves the search text as it was. Any other action stores the text first, so that
   * `listPeople` finds it through `query`, and asks for a site if none is selected.
   */
  protected searchOperations({ do: action, value }: RecipientSearch): void {
    if (action === 'add') return void this.showAddPatient();
    this.searchKey.set(value);
    if (this.selectedSiteIds().length) this.listPeople();
    else this.askForSite();
  }

  protected cancel(): void {
    void this.modals.close({ dismissed: false }, chooserIds.filingCenter);
  }

  private takeSites(siteIds: readonly number[]): void {
    this.selectedSiteIds.set(this.addPatient() && !siteIds.length ? [allSites] : siteIds);
  }

  private query(): PeopleQuery {
    return { text: this.searchKey(), siteIds: this.selectedSiteIds() };
  }

  /**
   * Patients can be listed without a text. The other modes need both a text and a site; short of
   * either, the list is given no rows instead of being loaded.
   */
  private listPeople(): void {
    const query = this.query();
    if (this.addPatient() || (query.text && query.siteIds.length)) void this.list.load(query);
    else this.list.startWith(query, []);
  }

  private fetchPage(query: PeopleQuery, page: number) {
    if (this.addPatient()) return this.search.patients(query, page);
    return this.search.signers(
      this.selectedItem(),
      query,
      this.isRecipient() ? recipients : onBehalf,
    );
  }

  private async openExistingFileList(): Promise<void> {
    const folder = this.selectedItem().toFilingCenter;
    // No site is passed on this route, so the result carries empty site lists. A document folder
    // needs no filing center folder and is therefore tested first.
    if (this.selectedFolderType() === FolderType.documentFolder) {
      await this.showExistingFileList('documents');
    } else if (folder) {
      await this.showExistingFileList('getTenantFilingCenterContent', { folder });
    } else {
      this.noResult.set(this.texts.translate('MESSAGES.NO_ITEM_FOUND'));
    }
  }

  private readonly getFileDetailsBySite = oneAtATime(async (choice: Choice) => {
    const { person, admission } = choice;
    const site = siteOfChoice({
      mySites: this.mySites,
      selectedSites: this.selectedSiteIds(),
      person,
      admissionSite: admission?.siteId,
    });
    // Documents are found by site and tag, so no folder mapping is fetched for them.
    if (this.selectedFolderType() === FolderType.documentFolder) {
      return this.showExistingFileList('documents', {}, site, choice);
    }
    // Cleared before the wait, so a message from the last selection doesn't stand beside the new
    // lookup.
    this.noResult.set('');
    const admissionId = String(admission?.admissionId ?? '');
    const mapping = await this.folders.fcmMapping(this.selectedItem(), site, admissionId);
    // The modal can be closed during the lookup; without this check a file list would open for a
    // chooser that is gone.
    if (this.destroyRef.destroyed) return;
    // `unknownSite` is an answer of its own, apart from a mapping and from none: the user gets a
    // message about what to choose instead of a file list.
    if (!mapping) {
      // Where there is nothing to choose, nothing else is on the page.
      if (this.mode() === 'ownSite') this.cancel();
    } else if (mapping !== 'unknownSite') {
      await this.showExistingFileList('getSiteTenantFilingCenterContent', mapping, site, choice);
    } else if (this.mode() === 'site') {
      this.noResult.set(this.texts.translate('MESSAGES.SEARCH_FOR_RECIPIENTS'));
    } else {
      this.askForSite();
    }
  });

  private async showExistingFileList(
    graphQLQuery: FileListing,
    mapping: SiteFolder = {},
    site?: number,
    { person, alternateIndex = -1, admission }: Choice = {},
  ): Promise<void> {
    const picked = await this.modals.ask<{ item?: ExistingFileItem }>({
      id: chooserIds.files,
      label: 'TITLES.SELECT_DOCUMENT',
      component: ExistingFileListComponent,
      componentProps: {
        graphQLQuery,
        payload: { siteIds: site ?? allSites, tagId: this.selectedItem().tagGuid },
        fcmMappingData: mapping,
        selectedFolderType: this.selectedFolderType(),
      },
    });
    // Leaving the file list without a file closes this chooser as well, and its caller gets
    // nothing.
    if (!picked?.item) return this.cancel();
    // `selectedSite` holds the one site used for the folder, `selectedSites` the whole filter
    // selection. For a person of site 7 and a filter of `[4, 7]` they are `[7]` and `[4, 7]`.
    void this.modals.close(
      {
        item: picked.item,
        dismissed: true,
        selectedRecipients: person,
        alternateIndex,
        admission,
        selectedSite: site === undefined ? [] : [site],
        selectedSites: site === undefined ? [] : [...this.selectedSiteIds()],
        fcmMappingData: mappingData(mapping),
      } satisfies FilingCenterResult,
      chooserIds.filingCenter,
    );
  }

  private askForSite(): void {
    this.common.showMessage('LABELS.SELECT_SITES');
  }
}

import {
  Component,
  DestroyRef,
  Injector,
  OnChanges,
  SimpleChanges,
  computed,
  effect,
  inject,
  input,
  output,
  signal,
} from '@angular/core';
import { AppConstants } from '../../core/constants/app-constants';
import { RoutePaths } from '../../core/constants/route-paths';
import { oneAtATime } from '../../core/helpers/one-at-a-time';
import { NavController } from '../../core/ui/nav-controller';
import {
  AlternateListState,
  PatientHandOver,
  PatientPaths,
  type PatientRecord,
  PatientSearchClient,
} from '../../patients';
import { startAtTop } from '../fields/start-at-top';
import { EnrolmentSettings } from '../flows/enrolment-settings';
import { ContactFlows } from './contact-flows';
import { ContactReviewComponent } from './contact-review-component';
import { ContactStepComponent } from './contact-step-component';
import type { HandedPatient } from './patient-drafts';
import { Ending, EntryStart, PatientEntry, PatientSearchOptions } from './patient-entry';
import { PatientLoader } from './patient-loader';
import { PatientSearchComponent, isChooserPage } from './patient-search-component';
import { PatientStepComponent } from './patient-step-component';
import { QuickPatientComponent } from './quick-patient-component';

/** Finds, adds or invites a patient and their contact. It only switches between its steps. */
@Component({
  selector: 'app-invite-patient',
  imports: [
    ContactReviewComponent,
    ContactStepComponent,
    PatientSearchComponent,
    PatientStepComponent,
    QuickPatientComponent,
  ],
  templateUrl: './invite-patient-component.html',
  styles: ':host { display: block; }',
})
export class InvitePatientComponent implements OnChanges {
  /** Search options, or the record of a patient to start with. It is never written to. */
  readonly userDetails = input.required<PatientSearchOptions | HandedPatient>();
  /** These three come back in the record with which the quick form closes its modal. */
  readonly otherDetails = input<unknown>();
  readonly formFacing = input<unknown>();
  readonly tagId = input<unknown>();

  /** True while the contact's step or the review shows. */
  readonly hideTabEvent = output<boolean>();
  /** A search for a form or a document found patients, which the host is to list. */
  readonly searchRequest = output<{ page: string; searchKey: string }>();

  private readonly contacts = inject(ContactFlows);
  private readonly handOver = inject(PatientHandOver);
  private readonly settings = inject(EnrolmentSettings);
  private readonly searches = inject(PatientSearchClient);
  private readonly loader = inject(PatientLoader);
  private readonly navigation = inject(NavController);
  private readonly injector = inject(Injector);

  private readonly shown = signal<PatientEntry | 'search' | 'quick'>('search');
  protected readonly entry = computed(() => {
    const shown = this.shown();
    return shown instanceof PatientEntry ? shown : undefined;
  });
  protected readonly step = computed(() => this.entry()?.step() ?? this.shown());

  protected readonly searchOptions = computed<PatientSearchOptions>(() => {
    const details = this.userDetails();
    if (!('userid' in details)) return details;
    return this.handOver.userPage() === RoutePaths.add
      ? AppConstants.addUserOptions
      : AppConstants.defaultPatientSearchOptions;
  });

  /** Outlives the review, which is built anew after a step back. */
  protected readonly finalSubmit = oneAtATime((entry: PatientEntry) =>
    this.contacts.finalSubmit(entry),
  );

  constructor() {
    startAtTop(this.step);
    const isAboutContact = computed(() => this.step() === 'contact' || this.step() === 'review');
    effect(() => this.hideTabEvent.emit(isAboutContact()));
    // An entry that ends after the user has left must lead nowhere.
    inject(DestroyRef).onDestroy(() => this.shown.set('search'));
  }

  ngOnChanges({ userDetails }: SimpleChanges<InvitePatientComponent>): void {
    if (!userDetails) return;
    const record = this.userDetails();
    if (!('userid' in record)) return this.shown.set('search');
    const context = this.handOver.contextOf(record.userid);
    const entry = this.begin({ record, context, inviteFromAdd: this.handOver.inviteFromAdd() });
    if (entry.step() === 'patient') void this.loader.getPatientData(entry);
  }

  hasUnsavedInput(): boolean {
    return !!this.entry()?.hasUnsavedInput();
  }

  /** A new patient's first step follows on the search; all others are entered from another page. */
  stepBack(): boolean {
    const entry = this.entry();
    if (!entry || entry.previousPage()) return !!entry;
    if (entry.inviteByAddPatient()) void entry.cancel();
    return entry.inviteByAddPatient();
  }

  /** False when the search shows already. */
  backToSearch(): boolean {
    const wasElsewhere = this.shown() !== 'search';
    this.shown.set('search');
    return wasElsewhere;
  }

  protected confirmOk(searchSiteIds: number[]): void {
    if (isChooserPage(this.searchOptions().page)) this.shown.set('quick');
    else this.begin({ searchSiteIds });
  }

  private begin(start: Partial<EntryStart>): PatientEntry {
    const isInvitePage = this.searchOptions().page !== RoutePaths.add;
    const entry: PatientEntry = new PatientEntry(
      {
        ...start,
        isInvitePage,
        tenantId: this.settings.user()?.tenantId,
        needsMrn: this.settings.isMRNFieldMandatory(),
      },
      this.injector,
      (ending) => this.leave(entry, ending),
    );
    this.shown.set(entry);
    return entry;
  }

  private leave(entry: PatientEntry, ending: Ending): void {
    if (entry !== this.shown()) return;
    this.backToSearch();
    this.searches.forgetRows();
    if (ending === 'invite') return this.openInvitation(entry);
    const { isInvitePage, inviteFromAdd } = entry.start;
    const leadsBack = !entry.inviteByAddPatient() && this.settings.hasAlternateContacts();
    if (ending === 'contacts' || (leadsBack && (inviteFromAdd || !isInvitePage))) {
      this.openContactList(entry);
    } else if (leadsBack) {
      void this.navigation.navigateBack(PatientPaths.search);
    }
  }

  private openInvitation({ context, record }: PatientEntry): void {
    if (!context || !record) return;
    this.handOver.handOverPatient(context, record as PatientRecord, AppConstants.patientValue);
    void this.navigation.navigateForward(RoutePaths.inviteUser);
  }

  private openContactList({ context }: PatientEntry): void {
    if (!context) return;
    this.handOver.setContext(context);
    // The list belongs to the add page, also when an invitation led away from it.
    this.handOver.userPage.set(RoutePaths.add);
    const patientId = context.patientNewInfo.userid;
    const state: AlternateListState = { patientId, alternateInviteFromDetails: false };
    void this.navigation.navigateBack(PatientPaths.alternateContacts, { state });
  }
}

/*
 * Shows one patient's admissions in a searchable list that loads page by page. A new patient, a
 * new search text or a new period all end in load, which gathers the current signals into a query
 * for the paged list. The list then asks the admission service for a page, and toPage turns the
 * reply into rows and a total. Since load reads the signals and takes no arguments, they must be
 * set before it runs. Opening a row passes the admission and a reduced patient record to the
 * details page as navigation state.
 */
import { NgTemplateOutlet } from '@angular/common';
import {
  Component,
  DestroyRef,
  computed,
  effect,
  inject,
  input,
  signal,
  untracked,
} from '@angular/core';
import { map } from 'rxjs';
import { AppConstants } from '../../core/constants/app-constants';
import { RecordStatus } from '../../core/constants/enumerations';
import { RoutePaths } from '../../core/constants/route-paths';
import { isBlank } from '../../core/helpers/blank';
import { getFilterDateRange } from '../../core/helpers/filter-date-range';
import { AdmissionRecord } from '../../core/people/admission-choice';
import { emptyDateRange } from '../../core/state/date-filter';
import { TenantSettings } from '../../core/state/tenant-settings';
import { NavController } from '../../core/ui/nav-controller';
import { TranslatePipe } from '../../core/ui/translate-pipe';
import { ListStateComponent } from '../../shared-ui/paged-list/list-state-component';
import { PagedList } from '../../shared-ui/paged-list/paged-list';
import {
  DateFilterChange,
  SearchBarComponent,
} from '../../shared-ui/search-bar/search-bar-component';
import { PatientHandOver } from '../hand-over/patient-hand-over';
import { NamedPatient } from '../shared/patient-record';
import { admissionDay, noDataText, toPage } from './admission-rules';
import { AdmissionSearch, AdmissionService } from './admission-service';

/** What the details page of an admission is opened with. */
export interface AdmissionDetailsState {
  admission: AdmissionRecord;
  patientID: number | string;
  patientActivityDetails?: NamedPatient | null;
}

/** The admissions of one patient, newest first, for a page to embed. */
@Component({
  selector: 'app-admission-list',
  imports: [ListStateComponent, NgTemplateOutlet, SearchBarComponent, TranslatePipe],
  templateUrl: './admission-list-component.html',
  styleUrl: './admission-list-component.scss',
})
export class AdmissionListComponent {
  readonly patientID = input<number | string | null>();
  readonly patientActivityDetails = input<NamedPatient | null>();

  private readonly admissions = inject(AdmissionService);
  private readonly handOver = inject(PatientHandOver);
  private readonly navCtrl = inject(NavController);
  private readonly settings = inject(TenantSettings);

  protected readonly admissionDay = admissionDay;
  protected readonly admissionRecordStatus = RecordStatus;
  protected readonly monthTypes = AppConstants.monthTypes.admissions;
  protected readonly selectedDateOptions = signal<number>(
    AppConstants.filterSelectedOptions.lastThreeMonth,
  );
  protected readonly dateRange = signal(emptyDateRange());
  private readonly searchText = signal('');

  /** The details lie in the activity hub, which refuses patients. */
  protected readonly opensDetails = computed(() => !this.settings.loggedUserIsPatient());
  protected readonly noDataText = computed(() =>
    noDataText(this.searchText(), this.selectedDateOptions()),
  );
  /**
   * The query has no currentPage because the list supplies the page number and fetchPage adds it
   * to the request. An error thrown by toPage fails the fetch, so a failed reply is not taken for
   * an empty result.
   */
  protected readonly list = new PagedList<AdmissionRecord, Omit<AdmissionSearch, 'currentPage'>>({
    idOf: ({ admissionId }) => admissionId,
    fetchPage: ({ query, page }) =>
      this.admissions.searchAdmissions({ ...query, currentPage: page }).pipe(map(toPage)),
  });

  constructor() {
    effect(() => {
      // Reading the input here makes it the effect's one dependency, and the effect's first run
      // makes the first load. Without untracked, the signals that load reads would count too, and
      // a search would load twice: by its own call and through the effect.
      this.patientID();
      untracked(() => this.load());
    });
    inject(DestroyRef).onDestroy(() => this.list.clear());
  }

  protected search(text: string): void {
    this.searchText.set(text);
    this.load();
  }

  protected filterDates({ text, dates }: DateFilterChange): void {
    this.selectedDateOptions.set(text);
    // A change without dates keeps the earlier range, which load still passes on beside the chosen
    // option.
    if (dates) this.dateRange.set(dates);
    this.load();
  }

  protected open(admission: AdmissionRecord): void {
    // Without a patient record the three fields are undefined and the details still open.
    const { displayName, dateOfBirth, patientIdentity } = this.patientActivityDetails() ?? {};
    // The id is taken from the list's query and not from the input, so it belongs to the rows on
    // show. The assertion relies on a row being there to open, which takes an earlier load.
    const state: AdmissionDetailsState = {
      admission,
      patientID: this.list.query()!.patientId,
      // The browser keeps this with its history, and a user's own record holds the session token.
      patientActivityDetails: { displayName, dateOfBirth, patientIdentity },
    };
    void this.navCtrl.navigateForward(RoutePaths.pahActivityAdmissionDetails, {
      state: this.handOver.stamped(state),
    });
  }

  private load(): void {
    const patientId = this.patientID();
    // Without a patient there is nothing to ask for, and the previous patient's rows must not
    // stay.
    if (isBlank(patientId)) return this.list.clear();
    void this.list.load({
      patientId,
      searchText: this.searchText(),
      ...getFilterDateRange(this.selectedDateOptions(), this.dateRange(), true),
    });
  }
}

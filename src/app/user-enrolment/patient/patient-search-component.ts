/*
 * Runs the patient search form and passes its outcome on. On submit the chosen sites are stored in
 * the hand-over, the client is queried, and showResult decides between a message, an event to the
 * host and a move to a result page. What is passed on is the search text, not the rows, which are
 * only checked for being empty or not. The site choice is shared: the search stores it, and the
 * add action emits it so that the next step can start from the same sites.
 */
import { Component, DestroyRef, inject, input, output, signal } from '@angular/core';
import { takeUntilDestroyed } from '@angular/core/rxjs-interop';
import { ActivityService } from '../../core/activity/activity-service';
import { ActivityNames } from '../../core/constants/activity-names';
import { AppConstants } from '../../core/constants/app-constants';
import { ConfigKeys } from '../../core/constants/config-keys';
import { RoutePaths } from '../../core/constants/route-paths';
import { oneAtATime } from '../../core/helpers/one-at-a-time';
import { logError } from '../../core/http/log-error';
import { SharedService } from '../../core/state/shared-service';
import { TenantSettings } from '../../core/state/tenant-settings';
import { NavController } from '../../core/ui/nav-controller';
import { Questions } from '../../core/ui/questions';
import { TextService } from '../../core/ui/text-service';
import { TranslatePipe } from '../../core/ui/translate-pipe';
import { PatientHandOver, PatientPaths, PatientSearchClient } from '../../patients';
import { FieldComponent } from '../../shared-ui/field/field-component';
import { SitesComponent } from '../../shared-ui/sites/sites-component';
import { UserMessage, somethingWentWrong } from '../flows/invitation';
import type { PatientSearchOptions } from './patient-entry';

/** The form center and the document center host the search in a modal, and list the rows there. */
export function isChooserPage(page: string): boolean {
  return page === 'form' || page === 'document';
}

@Component({
  selector: 'app-patient-search',
  imports: [FieldComponent, SitesComponent, TranslatePipe],
  templateUrl: './patient-search-component.html',
  styleUrl: '../fields/form-styles.scss',
})
export class PatientSearchComponent {
  readonly options = input.required<PatientSearchOptions>();
  /** The text that found patients, where the host lists them. */
  readonly found = output<string>();
  /** With the sites of the search. */
  readonly addPatient = output<number[]>();

  private readonly client = inject(PatientSearchClient);
  private readonly handOver = inject(PatientHandOver);
  private readonly tenant = inject(TenantSettings);
  private readonly shared = inject(SharedService);
  private readonly questions = inject(Questions);
  private readonly activities = inject(ActivityService);
  private readonly navigation = inject(NavController);
  private readonly destroyRef = inject(DestroyRef);
  private readonly texts = inject(TextService);

  protected readonly siteLabel = this.tenant.getSiteLabelBasedOnMultiAdmission('SITES');
  protected readonly siteIds = signal<readonly number[]>([]);
  protected readonly searchPatient = signal('');
  protected readonly noUserMessage = signal<UserMessage | undefined>(undefined);

  /**
   * With progress note integration on, the user has to accept a warning first, and a falsy answer
   * ends here with nothing emitted. With it off, the sites go out at once.
   */
  protected readonly addPatientDetails = oneAtATime(async () => {
    if (this.tenant.isEnableConfig(ConfigKeys.enableProgressNoteIntegration)) {
      const warning = this.texts.translate('MESSAGES.INVITE_ADD_PATIENT_WARN');
      const message = AppConstants.userWarning.replace(
        AppConstants.userWarningReplaceWith,
        warning,
      );
      if (!(await this.questions.ask({ message, deed: this.options().buttonText }))) return;
    }
    // A copy, because the signal holds a readonly array while the output hands out a mutable one.
    // A listener that changes its list leaves siteIds as it was.
    this.addPatient.emit([...this.siteIds()]);
  });

  protected searchPatients(event: Event): void {
    event.preventDefault();
    // Trimmed once and reused for the query, the message, the emitted text and the activity, so
    // that they agree: ' Reed ' is 'Reed' in all of them.
    const searchKey = this.searchPatient().trim();
    const isChooser = isChooserPage(this.options().page);
    const { associatedPatientSearch, operationSearch } = AppConstants;
    // The last message goes before the new request starts, or it would stand there as if it were
    // the answer to the new search.
    this.noUserMessage.set(undefined);
    // Held as one string: [3, 7] becomes '3,7', and no choice becomes an empty string. It is set
    // before the answer comes, so it stays set even when the search fails.
    this.handOver.patientSearchSiteIds.set(this.siteIds().join(','));
    const query = this.client.queryFor(
      searchKey,
      isChooser ? associatedPatientSearch : operationSearch,
    );
    // Destroying the component ends the subscription, so a late answer cannot navigate or emit on
    // behalf of a page the user has left.
    this.client
      .search(query, { loader: true })
      .pipe(takeUntilDestroyed(this.destroyRef))
      .subscribe({
        next: (rows) => this.showResult(searchKey, rows.length > 0),
        error: (error: unknown) => {
          // Not "nobody was found": the user would add the patient a second time.
          this.noUserMessage.set(somethingWentWrong);
          logError(error);
        },
      });
    // Outside the subscription on purpose of order: the search is tracked when it is submitted,
    // whether it then finds patients, finds nobody or fails.
    this.activities.trackActivity({
      type: isChooser ? ActivityNames.forms : ActivityNames.userCenter,
      name: ActivityNames.patientSearch,
      des: {
        data: { displayName: this.shared.userData()?.displayName, keyWord: searchKey },
        desConstant: ActivityNames.patientSearchDesUserCenter,
      },
    });
  }

  private showResult(searchKey: string, hasRows: boolean): void {
    const { page, buttonText } = this.options();
    if (!hasRows) {
      // buttonText is a translation key, so it is translated here before it becomes part of
      // another translated message.
      const params = { searchKey, buttonKey: this.texts.translate(buttonText) };
      this.noUserMessage.set({ key: 'MESSAGES.NO_USER_MESSAGE', params });
    } else if (isChooserPage(page)) {
      this.found.emit(searchKey);
    } else {
      // The add page leads to its own result path; other pages that are not choosers share the
      // second one. The search text is the last segment in both.
      const path = page === RoutePaths.add ? PatientPaths.searchToAdd : PatientPaths.search;
      void this.navigation.navigateForward([path, searchKey]);
    }
  }
}

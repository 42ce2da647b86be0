/*
 * Shows the rows from RecipientSource and takes the user from a tap to a closed modal. A list of
 * patients without a footer action closes with the tapped patient; otherwise taps go into
 * RecipientSelection, and the footer hands what is ticked to SendFlow or to the offline download.
 * The mode that chooserMode derives from the request tells which of these applies. With multi
 * admissions on, a tap for a patient form asks for the admission and then sends at once. What
 * opens a question or ends the chooser goes through once.
 */
import { NgTemplateOutlet } from '@angular/common';
import { AfterViewInit, Component, computed, inject, input } from '@angular/core';
import { IonContent } from '@ionic/angular/ion-content';
import { ActivityNames } from '../../../core/constants/activity-names';
import { AppConstants } from '../../../core/constants/app-constants';
import { ConfigKeys } from '../../../core/constants/config-keys';
import { oneAtATime } from '../../../core/helpers/one-at-a-time';
import { AdmissionChoice } from '../../../core/people/admission-choice';
import { TenantSettings } from '../../../core/state/tenant-settings';
import { CommonService } from '../../../core/ui/common-service';
import { Modals } from '../../../core/ui/modals';
import { TranslatePipe } from '../../../core/ui/translate-pipe';
import { RecipientPickers } from '../../../document-center';
import { AccordionChipsComponent } from '../../../shared-ui/accordion-chips/accordion-chips-component';
import { HeaderPlainComponent } from '../../../shared-ui/header/header-plain-component';
import { ListStateComponent } from '../../../shared-ui/paged-list/list-state-component';
import { PagedList } from '../../../shared-ui/paged-list/paged-list';
import {
  type RecipientSearch,
  SearchBarRecipientsComponent,
} from '../../../shared-ui/search-bar-recipients/search-bar-recipients-component';
import { SitesComponent } from '../../../shared-ui/sites/sites-component';
import { FormActivities } from '../../form-activities';
import { OfflineDownload } from '../../offline/offline-download';
import { type ChooserRequest, chooserModalId, chooserMode } from './chooser-request';
import type { ContactEntry, RecipientEntry } from './recipient-entries';
import { type Chosen, RecipientSelection } from './recipient-selection';
import { type RecipientQuery, RecipientSource } from './recipient-source';
import { SendFlow } from './send-flow';
import { SendQuestions } from './send-questions';

const { patientValue, staffValue } = AppConstants;

const actionLabels = {
  send: 'BUTTONS.SEND',
  next: 'BUTTONS.NEXT',
  download: 'BUTTONS.DOWNLOAD',
} as const;

/** Lists the patients whom a form can be about, or the people to whom it can go. */
@Component({
  selector: 'app-recipients',
  imports: [
    AccordionChipsComponent,
    HeaderPlainComponent,
    IonContent,
    ListStateComponent,
    NgTemplateOutlet,
    SearchBarRecipientsComponent,
    SitesComponent,
    TranslatePipe,
  ],
  providers: [OfflineDownload, SendFlow, SendQuestions],
  templateUrl: './recipients-component.html',
  styleUrl: './recipients-component.scss',
})
export class RecipientsComponent implements AfterViewInit {
  readonly request = input.required<ChooserRequest>();

  private readonly activities = inject(FormActivities);
  private readonly admissions = inject(AdmissionChoice);
  private readonly common = inject(CommonService);
  private readonly flow = inject(SendFlow);
  private readonly modals = inject(Modals);
  private readonly offline = inject(OfflineDownload);
  private readonly pickers = inject(RecipientPickers);
  private readonly questions = inject(SendQuestions);
  private readonly settings = inject(TenantSettings);
  private readonly source = inject(RecipientSource);

  protected readonly actionLabels = actionLabels;
  protected readonly hasAdmissions = this.settings.isMultiAdmissionsEnabled;
  /**
   * Links reach people without an account, so with them the reason is a missing way to reach the
   * person, not a missing account.
   */
  protected readonly whyNotContactable = this.settings.isEnableConfig(ConfigKeys.enableApplessModel)
    ? 'LABELS.OUT_OF_REACH'
    : 'LABELS.NEEDS_ACCOUNT';
  /**
   * Computed, not read once: a required input has no value yet while the fields are set up, and
   * reading it then throws.
   */
  protected readonly mode = computed(() => chooserMode(this.request()));
  private readonly isPatientFacing = computed(() => this.request().formFacing === patientValue);
  protected readonly siteLabel = computed(() =>
    this.mode().listsPatients || this.isPatientFacing()
      ? this.settings.getSiteLabelBasedOnMultiAdmission('SITE')
      : 'LABELS.SITE',
  );

  /**
   * Made here rather than injected, so each opened chooser starts with nothing ticked.
   */
  protected readonly selection = new RecipientSelection();
  protected readonly list = new PagedList<RecipientEntry, RecipientQuery>({
    fetchPage: ({ query, page }) => this.source.fetchPage(this.request(), query, page),
    idOf: ({ id }) => id,
  });
  protected siteIds: readonly number[] = [];

  /** Whatever opens over the chooser or ends it. */
  private readonly once = oneAtATime((run: () => Promise<unknown>) => run().then(() => undefined));

  /** By now the site filter has told its sites. */
  ngAfterViewInit(): void {
    if (this.mode().listsPatients) this.load('');
  }

  protected filterSites(siteIds: readonly number[]): void {
    this.siteIds = siteIds;
    // A changed filter repeats the last search, so that the rows fit the new sites; without a
    // search to repeat, the keyword is empty.
    this.load(this.list.query()?.searchKeyword ?? '');
  }

  protected searchOperations({ do: operation, value }: RecipientSearch): void {
    if (operation === 'add') return this.showAddPatient();
    // A patient form keeps its ticks over a reset; the others start afresh.
    if (operation === 'reset' && !this.isPatientFacing()) this.selection.clearAll();
    // An emptied search box clears the rows instead of searching without a keyword.
    if (value) this.load(value);
    else this.list.clear();
    if (operation === 'search') this.trackSearch(value);
  }

  protected tap(box: HTMLInputElement, entry: RecipientEntry, contact?: ContactEntry): void {
    // The toggle method changes the selection before its first await, so the tick can be read back
    // right after this call.
    void this.once(() => this.toggle(entry, contact));
    // The browser has flipped it, also where the tap counts for nothing.
    box.checked = this.selection.isTicked((contact ?? entry).id);
  }

  protected refuse(): void {
    this.common.showToast({ message: 'ERROR_MESSAGES.USER_CANT_BE_SELECTED', color: 'dark' });
  }

  protected choosePatient({ id, row }: RecipientEntry): void {
    void this.once(async () => {
      const { form, formFacing: facing, tagId } = this.request();
      // When the patient is chosen before the form, no admission is asked for, and the result
      // carries an empty form object.
      const asksAdmission = this.hasAdmissions && !!form;
      const admission = asksAdmission ? await this.chooseAdmission(id) : undefined;
      // Closing the question for the admission leaves the chooser open as it was.
      if (!row || (asksAdmission && !admission)) return;
      const admissionId = admission?.admissionId;
      const copyOfRecipient = await this.questions.openCompletedDocumentRecipientsModal(
        form,
        row,
        admissionId,
      );
      // Only undefined stops here; any other answer, even an empty one, goes on into the result.
      if (copyOfRecipient === undefined) return;
      // The spread adds the key only with an admission, so that an admissionId the form already
      // has isn't overwritten with undefined.
      const chosenForm = { ...form, ...(admission && { admissionId }) };
      await this.close({ form: chosenForm, recipient: row, facing, tagId, copyOfRecipient });
    });
  }

  protected showAddPatient(): void {
    const { form, tagId, formFacing } = this.request();
    void this.once(async () => {
      const added = await this.pickers.addPatient({ page: 'formCenter', form, tagId, formFacing });
      if (added) await this.close(added);
    });
  }

  protected finish(): void {
    // The actions 'send' and 'next' take the same way: SendFlow works out from the request whether
    // staff fill in the form first.
    void this.once(() => (this.mode().action === 'download' ? this.download() : this.send()));
  }

  protected close(result?: object): Promise<void> {
    return this.modals.close(result, chooserModalId);
  }

  private load(searchKeyword: string): void {
    void this.list.load({ searchKeyword, siteIds: this.siteIds });
  }

  private async toggle(entry: RecipientEntry, contact?: ContactEntry): Promise<void> {
    const added = this.selection.toggle(entry, contact);
    const isForPatient = this.isPatientFacing() || this.mode().listsPatients;
    if (!added || !this.hasAdmissions || !isForPatient) return;
    // The patient's id and not the ticked one: for a contact "34--61" the admission is that of
    // patient 61.
    const admission = await this.chooseAdmission(entry.patientId);
    // Without an admission the new row can't stay ticked, and clearAll drops the earlier ticks
    // along with it.
    if (!admission) return this.selection.clearAll();
    this.selection.setAdmission(added.id, admission);
    // Called directly and not by finish, which would enter once again while this tap is still
    // running in it.
    if (this.isPatientFacing()) await this.send();
  }

  private chooseAdmission(userId: string) {
    return this.admissions.chooseAdmission({ userId, siteIds: this.siteIds });
  }

  private async send(): Promise<void> {
    const { form } = this.request();
    const chosen = this.chosen();
    // SendFlow takes the first recipient without a check, so an empty selection must stop here.
    if (!form || chosen.length === 0) return;
    await this.flow.sendFormRecipients({
      ...this.request(),
      form,
      chosen,
      close: (result) => this.close(result),
      clearAll: () => this.selection.clearAll(),
      remove: (id) => this.selection.remove(id),
    });
  }

  private async download(): Promise<void> {
    const { form } = this.request();
    // Each chosen row keeps its own admission, renamed to the keys that the download takes;
    // without one, admission stays undefined.
    const recipients = this.chosen().map(({ id, entry, admission }) => ({
      id,
      row: entry.row ?? {},
      admission: admission && {
        admissionId: admission.admissionId,
        admissionName: admission.admissionName,
        admissionSiteId: admission.siteId,
        admissionSiteName: admission.siteName,
      },
    }));
    if (form) await this.offline.downloadFormRecipients(form, recipients, () => this.close());
  }

  private chosen(): Chosen[] {
    // Rows in view come first. With A and B listed and taps on C (from an earlier search), B and
    // A, the result is A, B, C.
    return this.selection.sendList(this.list.rows());
  }

  private trackSearch(text: string): void {
    const { form, formFacing } = this.request();
    // Practitioner forms, and a chooser opened before the form is known, track no search.
    if (formFacing === staffValue) {
      const data = { searchKey: text, formName: form?.name, id: form?.id };
      this.activities.track(ActivityNames.patientSearch, ActivityNames.patientSearchDes, data);
    } else if (formFacing === patientValue) {
      const { searchRecipients, searchRecipientsDes } = ActivityNames;
      this.activities.track(searchRecipients, searchRecipientsDes, { keyWord: text });
    }
  }
}

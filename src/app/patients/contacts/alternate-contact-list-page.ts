/*
 * Lists one patient's alternate contacts, either to maintain them or to pick one for an
 * invitation. On page entry listAlternateContacts settles the patient context and the mode, then
 * loads or refreshes the list; the row handlers rely on both. The patient context reaches the
 * forms and the details page through the shared hand-over, which must be filled before the
 * navigation starts. A change of status goes to the server first and is then applied to the row on
 * show, without a reload.
 */
import { Component, computed, inject, signal } from '@angular/core';
import { IonContent } from '@ionic/angular/ion-content';
import { IonIcon } from '@ionic/angular/ion-icon';
import { addIcons } from 'ionicons';
import { personAddOutline } from 'ionicons/icons';
import { map } from 'rxjs';
import { ActivityService } from '../../core/activity/activity-service';
import { AppConstants } from '../../core/constants/app-constants';
import { RoutePaths } from '../../core/constants/route-paths';
import { isPresent, isTrueValue } from '../../core/helpers/blank';
import { escapeHtml } from '../../core/helpers/escape-html';
import { toShow } from '../../core/http/awaited';
import { CommonService } from '../../core/ui/common-service';
import { Failures } from '../../core/ui/failures';
import { Questions } from '../../core/ui/questions';
import { TextService } from '../../core/ui/text-service';
import { TranslatePipe } from '../../core/ui/translate-pipe';
import { FooterComponent } from '../../shared-ui/footer/footer-component';
import { HeaderComponent } from '../../shared-ui/header/header-component';
import { ListStateComponent } from '../../shared-ui/paged-list/list-state-component';
import { PagedList } from '../../shared-ui/paged-list/paged-list';
import { SlidingRowComponent } from '../../shared-ui/row-actions/sliding-row-component';
import type { PatientDetailsState } from '../details/details-rules';
import type { PatientContext, PatientNewInfo } from '../hand-over/patient-context';
import { ContactTask, PatientHandOver } from '../hand-over/patient-hand-over';
import { PatientPaths } from '../hand-over/patient-paths';
import { PatientHeadingComponent } from '../shared/patient-heading-component';
import type { NamedPatient } from '../shared/patient-record';
import { formatInstant } from '../search/patient-row';
import type { WireNumber } from '../search/patient-search.records';
import { onPageEntry } from '../../core/helpers/navigation-state';
import { NavController } from '../../core/ui/nav-controller';
import type { AlternateContact, AlternateListState } from './alternate-contact.records';
import { AlternateContactsClient } from './alternate-contacts-client';
import {
  StatusAction,
  labelOf,
  showAlternateContactSwipeButton,
  statusActivity,
  statusChange,
} from './contact-actions';

/** One patient's alternate contacts: to keep them, or to choose one for an invitation. */
@Component({
  selector: 'app-alternate-contact-list',
  imports: [
    FooterComponent,
    HeaderComponent,
    IonContent,
    IonIcon,
    ListStateComponent,
    PatientHeadingComponent,
    SlidingRowComponent,
    TranslatePipe,
  ],
  templateUrl: './alternate-contact-list-page.html',
  styleUrl: './alternate-contact-list-page.scss',
})
export class AlternateContactListPage {
  private readonly client = inject(AlternateContactsClient);
  private readonly handOver = inject(PatientHandOver);
  private readonly common = inject(CommonService);
  private readonly activities = inject(ActivityService);
  private readonly failures = inject(Failures);
  private readonly navigation = inject(NavController);
  private readonly questions = inject(Questions);
  private readonly texts = inject(TextService);

  /** This page's own: the shared one may be another patient's by the time the user is back. */
  protected readonly context = signal<PatientContext | undefined>(undefined);
  /**
   * While true, opening a row invites the contact instead of showing the details, and the rows
   * have no swipe buttons.
   */
  protected readonly alternateInviteFromDetails = signal(false);
  /**
   * The client returns the contacts in one go, so this page is marked as the last and no further
   * one is asked for. A fetch that brings no context of its own uses toShow.
   */
  protected readonly list = new PagedList<AlternateContact, WireNumber>({
    fetchPage: ({ query, context }) =>
      this.client
        .getAlternateContacts(query, context ?? toShow)
        .pipe(map((rows) => ({ rows, isLast: true }))),
    idOf: ({ userId }) => userId,
  });
  /**
   * Wire values come as text, number or boolean, so they are normalised before a comparison: a
   * status of "1" and one of 1 must count as the same. The rows are worked out again when the list
   * or the mode changes.
   */
  protected readonly alternateListData = computed(() =>
    this.list.rows().map((contact) => ({
      contact,
      isVirtual: isTrueValue(contact.isVirtual),
      kind: isTrueValue(contact.isVirtual)
        ? 'LABELS.VIRTUAL_ALTERNATE_CONTACT'
        : 'LABELS.ENROLLED_ALTERNATE_CONTACT',
      hasDeclined: Number(contact.status) === AppConstants.alternateContactStatus.declined,
      createdOn: formatInstant(contact.created_at, AppConstants.dateFormat.mmDDYYY),
      swipeButtons: this.alternateInviteFromDetails()
        ? []
        : showAlternateContactSwipeButton(contact),
    })),
  );

  constructor() {
    addIcons({ personAddOutline });
    // Ionic can keep a page alive beneath the one opened from it, so a return need not build a new
    // instance. Listing on entry, and not just once in the constructor, brings the rows up to date
    // then.
    onPageEntry<AlternateListState>((state) => this.listAlternateContacts(state));
  }

  protected named({ firstname, lastname, dob, mrn }: PatientNewInfo): NamedPatient {
    return {
      displayName: `${firstname} ${lastname}`,
      dateOfBirth: dob,
      patientIdentity: { IdentityValue: mrn },
    };
  }

  protected open(contact: AlternateContact): void {
    if (this.alternateInviteFromDetails()) this.inviteAlternate(contact);
    else this.goToPatientDetailsPage(contact);
  }

  protected async selectAction(contact: AlternateContact, action: string): Promise<void> {
    const { firstname, lastname } = this.context()?.patientNewInfo ?? {};
    const isConfirmed = await this.questions.ask({
      message: 'MESSAGES.GOING_TO_UPDATE_USER',
      params: {
        action,
        name: `${contact.firstName} ${contact.lastName}`,
        patient: `${firstname} ${lastname}`,
      },
      deed: labelOf(action),
    });
    if (!isConfirmed) return;
    // The invitation is the one swipe action without a status to change to. Once it has branched
    // off, the cast to StatusAction holds for the remaining buttons.
    if (action === AppConstants.invite) this.inviteAlternate(contact);
    else await this.updateAlternate(contact, action as StatusAction);
  }

  protected async regAlternate(): Promise<void> {
    const warning = this.texts.translate('MESSAGES.ADD_ALTERNATE_CONTACT_WARN');
    // The warning is translated before it is put into the template, so this question gets a
    // composed text as its message, where selectAction passes a translation key with parameters.
    const message = AppConstants.userWarning.replace(AppConstants.userWarningReplaceWith, warning);
    if (await this.questions.ask({ message, deed: 'MENU.ADD_ALTERNATE_CONTACT' })) {
      this.openForm(RoutePaths.addUser, { type: AppConstants.regAlternate });
    }
  }

  protected proceedNewContactInvite(): void {
    this.openForm(RoutePaths.inviteUser, { type: AppConstants.userCaregiver });
  }

  private listAlternateContacts(state: Partial<AlternateListState>): void {
    // An entry may bring no patient id, and then the patient already listed is meant. The ids are
    // compared as text because one may be a number and the other a string: 131 and "131" are the
    // same patient.
    const patientId = state.patientId ?? this.list.query();
    const isSamePatient = String(patientId) === String(this.list.query());
    // The shared context comes first, as it may be newer. The page's own copy steps in only for
    // the same patient; otherwise a new patient's contacts would appear under the previous
    // patient's name.
    const context =
      this.handOver.contextOf(patientId) ?? (isSamePatient ? this.context() : undefined);
    this.context.set(context);
    // Without a context there is no patient to head the list or to load it for, so the rows are
    // dropped and the page is left.
    if (!context) {
      this.list.clear();
      this.navigation.back();
      return;
    }
    // The mode changes only when the state names a patient. A return without one keeps the earlier
    // mode, which a plain assignment would reset to false.
    if (isPresent(state.patientId)) {
      this.alternateInviteFromDetails.set(!!state.alternateInviteFromDetails);
    }
    // A new patient needs a load, whose userid becomes the list's query and so the id that later
    // entries are compared with. For the same patient a refresh of that query is enough.
    void (isSamePatient ? this.list.refresh() : this.list.load(context.patientNewInfo.userid));
  }

  /** The shared context while it is this patient's, since their tags may have come meanwhile. */
  private latestContext(): PatientContext | undefined {
    return this.handOver.contextOf(this.list.query()) ?? this.context();
  }

  private goToPatientDetailsPage(contact: AlternateContact): void {
    // The shared context may have moved on to another patient while this page lay beneath, so it
    // is set back before the details open.
    this.handOver.setContext(this.latestContext());
    // detailsRows reads firstname, lastname and country_code, while a contact spells them in camel
    // case. They are therefore repeated under those names beside the contact's own fields.
    const state = this.handOver.stamped<PatientDetailsState>({
      patient: {
        ...contact,
        tenantId: String(contact.tenantId),
        firstname: contact.firstName,
        lastname: contact.lastName,
        country_code: contact.countryCode ?? '',
      },
      displayData: {
        header: this.texts.translate('TITLES.EDIT_ALTERNATE_CONTACT'),
        title: this.texts.translate('LABELS.SELECT_PATIENT_ALTERNATE_CONTACT_TEXT'),
        userPage: AppConstants.alternateContact,
      },
    });
    void this.navigation.navigateForward(PatientPaths.details, { state });
  }

  private async updateAlternate(contact: AlternateContact, action: StatusAction): Promise<void> {
    const change = statusChange(contact, action);
    // There are three outcomes: no reply leads to a quiet refresh, a reply without a status shows
    // the failure, and only a reply with a status is tracked and applied to the row.
    const reply = await this.failures.answerOf(this.client.saveAlternateContact(change));
    // Somebody else may have removed the contact.
    if (!reply) return void this.list.refreshQuietly();
    const { status: confirmation } = reply;
    if (!confirmation) {
      this.failures.show();
      return;
    }
    this.activities.trackActivity(statusActivity(contact, action));
    // The row is looked up again because the list may have changed during the wait. Building on
    // the current row keeps its newer fields, and a contact that is no longer listed is not put
    // back.
    const row = this.list.find(contact.userId);
    if (action === AppConstants.delete) this.list.remove(contact.userId);
    else if (row) this.list.replace({ ...row, status: change.status });
    // The confirmation is a sentence from the server, so it is escaped to have any markup in it
    // appear as plain text.
    this.common.showMessage(escapeHtml(String(confirmation)), { isFailure: false });
  }

  private inviteAlternate(contact: AlternateContact): void {
    // Only a virtual contact can be invited. An enrolled one gets a notice, and the page stays as
    // it is.
    if (!isTrueValue(contact.isVirtual)) {
      this.common.showToast({ message: 'MESSAGES.ALREADY_ENROLLED_CONTACT', color: 'dark' });
      return;
    }
    // The question stays open while the browser's Back button leads to another patient's list.
    if (!this.list.find(contact.userId)) return;
    // The patient's virtual data is spread last and so wins over a contact field of the same name.
    // Without such data the contact goes unchanged.
    const selected = { ...contact, ...this.latestContext()?.virtualPatientdata };
    this.openForm(RoutePaths.inviteUser, {
      type: AppConstants.userCaregiver,
      alternateContacts: [selected],
      selectedAlternateContact: selected,
    });
    // Assigned on each invitation, false included, so that a true left in the shared hand-over by
    // an earlier one does not linger.
    this.handOver.inviteFromAdd.set(this.handOver.userPage() === RoutePaths.add);
  }

  private openForm(path: string, task: ContactTask): void {
    // The route carries no state, so the form depends on the context and task handed over just
    // before the navigation. Without a context nothing is handed over and no form opens.
    const context = this.latestContext();
    if (!context) return;
    this.handOver.handOverContact(context, task);
    void this.navigation.navigateForward(path);
  }
}

import { Injector, WritableSignal, signal } from '@angular/core';
import { FieldTree, disabled, form, hidden } from '@angular/forms/signals';
import { AppConstants } from '../../core/constants/app-constants';
import { isBlank } from '../../core/helpers/blank';
import { isSameId } from '../../core/helpers/ids';
import { isSameRecord } from '../../core/helpers/objects';
import type { UserSite } from '../../core/state/user-data';
import { UnsavedInput } from '../../core/unsent/unsaved-input';
import type {
  AlternateContact,
  PatientContext,
  PatientNewInfo,
  PatientRecord,
} from '../../patients';
import { birthDateRule } from '../../shared-ui/field/field-rules';
import type { DuplicateUser, WireId } from '../enrolment.records';
import { PersonFields, clearUntyped, personRules } from '../fields/person-draft';
import type { PersonForm } from '../flows/known-person';
import type { Identity } from '../flows/same-person';
import {
  ContactDraft,
  HandedPatient,
  PatientDraft,
  StoredPatient,
  contactDraftOf,
  patientDraftOf,
} from './patient-drafts';

/** One of the search option records of `AppConstants`. */
export interface PatientSearchOptions {
  readonly type: string;
  /** "invite", "add", "form" or "document". */
  readonly page: string;
  readonly messageText: string;
  readonly buttonText: string;
}

/** "contacts" and "invite" lead on with the patient; "back" to where the entry began. */
export type Ending = 'back' | 'contacts' | 'invite';

export interface EntryStart {
  isInvitePage: boolean;
  /** Without it a new patient is typed in. */
  record?: HandedPatient;
  context?: PatientContext;
  /** The invitation began in the contact list of the add page. */
  inviteFromAdd?: boolean;
  /** The signed-in user's. */
  tenantId?: WireId;
  /** The clinic takes no patient without an MRN. */
  needsMrn?: boolean;
  /** The sites of the search before it. */
  searchSiteIds?: number[];
}

/**
 * One patient's way through the form. Each patient gets a new one, so nothing is left over from the
 * last, and a late reply lands in an entry that no longer shows.
 */
export class PatientEntry implements PersonForm {
  record: Partial<PatientRecord & PatientNewInfo> | undefined;
  /** A new patient: nobody was handed over, or the user has put somebody else in their place. */
  readonly inviteByAddPatient: WritableSignal<boolean>;
  /** A contact is signed up for an existing patient, whose own details stay as they are. */
  readonly inputDisable: boolean;
  /** The record that a save updates. A patient of another branch has none here. */
  virtualPatientId: WireId;

  readonly step: WritableSignal<'patient' | 'contact' | 'review'>;
  readonly empty = patientDraftOf();
  readonly invitePatientForm: FieldTree<PatientDraft>;
  readonly caregiverDetailsForm: FieldTree<ContactDraft>;

  private firstStep: 'patient' | 'contact';
  /** Both drafts as they would stand without the user. */
  private untouched: { patient: PatientDraft; contact: ContactDraft };

  /** A handed-over patient is saved only when their record is there. */
  readonly recordState = signal<'ready' | 'loading' | 'failed'>('ready');
  readonly patientDetails = signal<StoredPatient | undefined>(undefined);
  readonly admissionSites = signal<readonly UserSite[] | undefined>(undefined);

  /** What the contact list is told about the patient, once they exist. */
  context: PatientContext | undefined;
  readonly inviteUserDetails = signal<DuplicateUser | undefined>(undefined);
  sentLast?: Identity;
  /** The patient whom the contact is for, where they exist already. */
  patientUid: WireId | undefined;
  /** A new contact whom an earlier try may have stored. */
  triedContact?: ContactDraft;
  /** The patient was added without one, and the form only offers the next step. */
  isContactOptional = false;
  /** The enrolled alternate contact who holds the user name that was typed. */
  alternateContactId: WireId | undefined;

  constructor(
    readonly start: EntryStart,
    private readonly injector: Injector,
    readonly end: (ending: Ending) => void,
  ) {
    const record = (this.record = start.record as PatientEntry['record']);
    const { userCaregiver, regAlternate, editAlternate } = AppConstants;
    const isForeign = record?.tenantid !== undefined && !isSameId(record.tenantid, start.tenantId);
    const isAboutContact = record?.type === regAlternate || record?.type === editAlternate;
    this.inviteByAddPatient = signal(!record);
    this.inputDisable = record?.type === userCaregiver;
    this.virtualPatientId = (!isForeign && record?.userid) || '';
    this.patientUid = record?.userid;
    this.context = start.context;
    if (start.record && 'tenantid' in start.record) this.inviteUserDetails.set(start.record);
    this.firstStep = isAboutContact ? 'contact' : 'patient';
    this.step = signal(this.firstStep);

    const patient = { ...patientDraftOf(record), isCaregiverSignup: this.inputDisable };
    const contact = contactDraftOf(record?.selectedAlternateContact);
    this.untouched = { patient, contact };
    this.invitePatientForm = form(
      signal<PatientDraft>(patient),
      (path) => {
        personRules(path);
        birthDateRule(path.dob);
        for (const field of [path.firstName, path.lastName, path.dob, path.zipCode]) {
          disabled(field, () => this.inputDisable);
        }
        disabled(path.mrnForPatient, () => !this.inviteByAddPatient() && !this.lacksMrn());
        for (const field of [path.mobile, path.email, path.userName]) {
          hidden(field, ({ valueOf }) => valueOf(path.isCaregiverSignup));
        }
      },
      { injector },
    );
    this.caregiverDetailsForm = form(
      signal(contact),
      (path) => {
        personRules(path);
        hidden(path.userName, () => !start.isInvitePage);
      },
      { injector },
    );
  }

  get fields(): PersonFields {
    return this.invitePatientForm;
  }

  /** The contact list hands the patient over again, and the next save would undo these tags. */
  keepSavedTags(): void {
    if (!this.context) return;
    const selectedTag = this.invitePatientForm.tags().value();
    const userTags = selectedTag.map(({ tagId }) => tagId).join(',');
    const patientNewInfo = { ...this.context.patientNewInfo, userTags };
    this.context = { ...this.context, patientNewInfo, selectedTag };
  }

  /** What the form holds, and what it would hold without the user. */
  patientInput(): Record<'loaded' | 'input', PatientDraft> {
    return { loaded: this.untouched.patient, input: this.invitePatientForm().value() };
  }

  /**
   * The record has changed since it was handed over.
   * @param latest the draft as the server would fill it now
   * @param draft the same with the user's own changes
   */
  renewPatient(latest: PatientDraft, draft: PatientDraft): void {
    this.untouched.patient = latest;
    this.invitePatientForm().value.set(draft);
    const { firstName: firstname, lastName: lastname, dob } = latest;
    this.inviteUserDetails.update((known) => known && { ...known, firstname, lastname, dob });
  }

  /** The form is about a new patient by now. */
  forgetKnown(): void {
    const { siteIds } = this.invitePatientForm;
    // Whoever is picked next must not move to the last one's site.
    const site = siteIds().dirty() ? {} : { siteIds: siteIds().value() };
    this.untouched.patient = { ...this.empty, ...site };
    this.inviteByAddPatient.set(true);
    this.record = this.context = undefined;
    this.virtualPatientId = '';
    this.inviteUserDetails.set(undefined);
    this.patientDetails.set(undefined);
    this.admissionSites.set(undefined);
    this.recordState.set('ready');
  }

  contactInput(): Record<'loaded' | 'input', ContactDraft> {
    return { loaded: this.untouched.contact, input: this.caregiverDetailsForm().value() };
  }

  /** An answer that gets lost doesn't tell whether they were stored. */
  noteSentContact(): void {
    this.triedContact = this.caregiverDetailsForm().value();
    this.caregiverDetailsForm().reset();
  }

  /** The contact was stored after all, and is changed from now on. */
  goOnWith(contact: AlternateContact): void {
    this.record = { ...this.record, selectedAlternateContact: contact };
    this.untouched.contact = this.triedContact ?? this.untouched.contact;
  }

  /** The form is about another contact by now. */
  forgetContact(): void {
    this.record = { ...this.record, selectedAlternateContact: undefined };
    this.triedContact = undefined;
    const { userName } = this.caregiverDetailsForm;
    const before = userName().value();
    clearUntyped(this.caregiverDetailsForm, contactDraftOf());
    // The enrolled contact was found by it.
    if (userName().value() !== before) this.alternateContactId = undefined;
  }

  /** As `renewPatient`, for a contact who is listed already. */
  renewContact(latest: ContactDraft, draft: ContactDraft): void {
    this.untouched.contact = latest;
    this.caregiverDetailsForm().value.set(draft);
  }

  /** Who has a new address signs in with it, and must not get back the old one. */
  renewUserName({ username, userName }: Pick<PatientRecord, 'username' | 'userName'>): void {
    this.record = { ...this.record, username, userName };
    this.inviteUserDetails.update((known) => known && { ...known, username });
  }

  /** For what the app fills in by itself. */
  fillPatient(change: (draft: PatientDraft) => PatientDraft): void {
    this.invitePatientForm().value.update(change);
    this.untouched.patient = change(this.untouched.patient);
  }

  /** The patient is saved, and no step leads back to adding them again. */
  goOnToContact(): void {
    this.untouched.patient = this.invitePatientForm().value();
    this.firstStep = 'contact';
    this.isContactOptional = true;
    this.step.set('contact');
  }

  hasUnsavedInput(): boolean {
    const { patient, contact } = this.untouched;
    return !(
      isSameRecord(this.invitePatientForm().value(), patient) &&
      isSameRecord(this.caregiverDetailsForm().value(), contact)
    );
  }

  /** False at the first step. */
  previousPage(): boolean {
    if (this.step() === this.firstStep) return false;
    this.step.update((step) => (step === 'review' ? 'contact' : 'patient'));
    return true;
  }

  /** The user gives the entry up. */
  async cancel(): Promise<void> {
    if (await this.injector.get(UnsavedInput).mayLeave(this)) this.end('back');
  }

  /** An existing patient's MRN stays as it is, but one that is missing would bar every save. */
  private lacksMrn(): boolean {
    const stored = this.patientDetails()?.patientIdentity?.IdentityValue ?? this.record?.mrn;
    return !!this.start.needsMrn && !this.inputDisable && isBlank(stored);
  }
}

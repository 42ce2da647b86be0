/*
 * Holds the draft of a tagging in signals: the selected tags and one patient with an admission.
 * Labels, locks and the need for a patient are computed from these and from the params, so a
 * change of tags can also change what saving demands. Choosing tags, patient or admission opens a
 * further dialog and writes its answer back into the signals. Saving checks the draft, turns it
 * into a choice, asks the record system where needed and closes the modal with the choice as its
 * result. Leaving to tick more messages closes it with a history instead, from which a later
 * opening can start.
 */
import { Component, OnInit, computed, inject, input, signal } from '@angular/core';
import { IonContent } from '@ionic/angular/ion-content';
import { IonIcon } from '@ionic/angular/ion-icon';
import { addIcons } from 'ionicons';
import { informationCircle } from 'ionicons/icons';
import { Privileges } from '../../core/constants/privileges';
import { isPresent } from '../../core/helpers/blank';
import { oneAtATime } from '../../core/helpers/one-at-a-time';
import { AdmissionChoice } from '../../core/people/admission-choice';
import { TaggedUserSearch } from '../../core/people/tagged-user-search';
import { PermissionService } from '../../core/permissions/permission-service';
import { TenantSettings } from '../../core/state/tenant-settings';
import { CommonService } from '../../core/ui/common-service';
import { generateLabel } from '../../core/ui/display-names';
import { Failures } from '../../core/ui/failures';
import { Modals } from '../../core/ui/modals';
import { TextService } from '../../core/ui/text-service';
import { TranslatePipe } from '../../core/ui/translate-pipe';
import { AdmissionService } from '../../patients';
import { FieldComponent } from '../../shared-ui/field/field-component';
import { HeaderPlainComponent } from '../../shared-ui/header/header-plain-component';
import { PeopleSearch } from '../people-search/people-search';
import { IntegrationCheck } from './integration-check';
import { TagPatientPickerComponent } from './tag-patient-picker-component';
import type {
  MessageTag,
  TagAdmission,
  TagModalParams,
  TagModalResult,
  TagPatient,
} from './tag-records';
import { TagDraft, missingChoice, someTagHas, toTagChoice } from './tag-rules';
import { TagService } from './tag-service';

/** Chooses tags, and the patient and admission that they need. It stores nothing itself. */
@Component({
  selector: 'app-tag',
  imports: [FieldComponent, HeaderPlainComponent, IonContent, IonIcon, TranslatePipe],
  providers: [IntegrationCheck],
  templateUrl: './tag-component.html',
  styleUrl: './tag-component.scss',
})
export class TagComponent implements OnInit {
  readonly params = input.required<TagModalParams>();

  private readonly admissions = inject(AdmissionChoice);
  private readonly admissionRecords = inject(AdmissionService);
  private readonly common = inject(CommonService);
  private readonly failures = inject(Failures);
  private readonly integration = inject(IntegrationCheck);
  private readonly modals = inject(Modals);
  private readonly permissions = inject(PermissionService);
  private readonly tags = inject(TagService);
  private readonly texts = inject(TextService);
  private readonly users = inject(TaggedUserSearch);

  protected readonly isMultiAdmissionsEnabled = inject(TenantSettings).isMultiAdmissionsEnabled;
  protected readonly selectedTags = signal<readonly MessageTag[]>([]);
  /** With the chosen admission in it. */
  protected readonly patient = signal<TagPatient | undefined>(undefined);

  /**
   * Holds the promise, not the list, so that the early load and a tap during it share one request.
   */
  private options?: Promise<MessageTag[] | undefined>;
  /**
   * One search for the life of the modal. The picker gets it as an input, so rows and text survive
   * its closing, and selectMultiple can still read them.
   */
  private readonly patientSearch = new PeopleSearch<TagPatient>({
    fetchPage: (page) => this.users.getAssociatedPatientsByTagId({ ...page, tagId: '' }),
    needsText: true,
  });

  protected readonly allTagsAsString = computed(() =>
    this.selectedTags()
      .map(({ name }) => name)
      .join(', '),
  );
  /**
   * False whenever integration tags are not allowed, even if a selected tag is patient-facing;
   * save then asks for no patient.
   */
  protected readonly listHasPatientFacing = computed(
    () => this.params().allowIntegrationTags && someTagHas(this.selectedTags(), 'patientFacing'),
  );
  /**
   * One tag that requires approval is enough to make this false. With no tags selected it is true.
   */
  private readonly autoApprove = computed(
    () => !someTagHas(this.selectedTags(), 'approvalRequired'),
  );
  protected readonly patientLabel = computed(() => {
    const patient = this.patient();
    return patient ? patient.formattedDisplayName || generateLabel(this.texts, patient) : '';
  });
  /**
   * Without multi-patient tagging, a patient that is set can't be exchanged. The save step passes
   * this on as isPatientPreset, which keeps the patient in the result even if no selected tag
   * needs one.
   */
  protected readonly disabledPatientSelection = computed(
    () => !!this.patient() && !this.params().allowMultiPatientTagging,
  );
  /**
   * Looks at the admission from the params, not at the one in the patient signal: an admission
   * that the user picked here can still be changed.
   */
  protected readonly disabledAdmissionSelection = computed(
    () => this.disabledPatientSelection() && isPresent(this.params().admissionDetails.admissionId),
  );
  protected readonly integrationHint = this.isMultiAdmissionsEnabled
    ? 'MESSAGES.ONLY_TAGS_WITHOUT_INTEGRATION_MA'
    : 'MESSAGES.ONLY_TAGS_WITHOUT_INTEGRATION';

  constructor() {
    addIcons({ informationCircle });
  }

  ngOnInit(): void {
    const { chatRoomPatient, admissionDetails, ...params } = this.params();
    // Tags that were chosen for one patient's messages may not be allowed for those ticked since.
    if (params.integrationEnabled === params.allowIntegrationTags) {
      // With integrationEnabled true in the history and allowIntegrationTags false now, the
      // selection starts empty. Without a history the value is undefined, which equals neither, so
      // nothing is restored then either.
      this.selectedTags.set(params.tagedItems ?? []);
    }
    if (chatRoomPatient && !params.allowMultiPatientTagging) {
      // The admission details are spread last and so win over admission fields that the patient
      // record carries.
      this.patient.set({ ...chatRoomPatient, ...admissionDetails });
      // Not awaited: the patient shows at once, and the name of the admission is filled in later.
      void this.setAdmissionName(admissionDetails);
    }
    // Rows from a history come before the room's patient. An empty list from a history is kept as
    // it is, and the search is then not started with anything.
    const patients = params.patients ?? (chatRoomPatient ? [chatRoomPatient] : []);
    if (patients.length > 0) this.patientSearch.startWith(params.searchText ?? '', patients);
    // Loads the tags ahead of the first tap; chooseTags awaits the same promise.
    void this.fetchTags();
  }

  protected readonly chooseTags = oneAtATime(async () => {
    const chosen = await this.tags.chooseTags((await this.fetchTags()) ?? [], {
      chosen: this.selectedTags(),
      buttons: { selectAll: false, clearAll: false, done: true },
    });
    // Undefined means that the list was left without an answer and keeps the selection. An empty
    // array is an answer and clears it.
    if (chosen) this.selectedTags.set(chosen);
  });

  protected readonly choosePatient = oneAtATime(async () => {
    // Where the room has no patient, everyone may search. Where it has one, searching for others
    // takes the privilege.
    const enableSearch =
      !this.params().chatRoomPatient ||
      this.permissions.userHasPermission(Privileges.patientSelectioninMessageTagging);
    const result = await this.modals.ask<TagPatient>({
      component: TagPatientPickerComponent,
      componentProps: {
        search: this.patientSearch,
        enableSearch,
        selectedUser: this.patient()?.userId,
      },
      label: 'TITLES.SELECT_PATIENT',
    });
    this.patient.set(result);
  });

  protected readonly chooseAdmission = oneAtATime(async () => {
    const patient = this.patient();
    if (!patient) return;
    // For a caregiver's row with userId 80 and id 61, the admissions of 61 are offered while no
    // tag requires approval, and those of 80 otherwise. Rows without an id use userId.
    const admission = await this.admissions.chooseAdmission({
      userId: (this.autoApprove() && patient.id) || patient.userId,
      admissionId: patient.admissionId ?? '',
    });
    if (!admission) return;
    const { admissionId, admissionName } = admission;
    this.patient.set({ ...patient, admissionId, admissionName });
  });

  protected async save(): Promise<void> {
    // A snapshot of the signals, so that the check and the result rest on the same values even if
    // something changes during the await below.
    const draft: TagDraft = {
      tags: this.selectedTags(),
      patient: this.patient(),
      patientLabel: this.patientLabel(),
      needsPatient: this.listHasPatientFacing(),
      isPatientPreset: this.disabledPatientSelection(),
      isMultiAdmissionsEnabled: this.isMultiAdmissionsEnabled,
    };
    const missing = missingChoice(draft);
    if (missing) return this.common.showMessage(missing);
    const choice = toTagChoice(draft);
    // A tag that waits for approval reaches the record system only later.
    const needsCheck = draft.needsPatient && this.autoApprove();
    // The question to the server is skipped unless a patient-facing tag is selected and none
    // requires approval. If allows answers false, the modal stays open with the draft untouched.
    if (!needsCheck || (await this.integration.allows(choice))) this.close(choice);
  }

  protected selectMultiple(): void {
    // allowIntegrationTags is stored as integrationEnabled, so that ngOnInit can tell on reopening
    // whether the rule has changed since.
    const history = {
      tagedItems: this.selectedTags(),
      patients: this.patientSearch.list.rows(),
      chatRoomPatient: this.params().chatRoomPatient,
      integrationEnabled: this.params().allowIntegrationTags,
      searchText: this.patientSearch.searchText(),
    };
    this.close({ selectMultiple: true, history });
  }

  protected close(result?: TagModalResult): void {
    void this.modals.close(result);
  }

  /** Once; after a failure the next tap on the tags tries again. */
  private async fetchTags(): Promise<MessageTag[] | undefined> {
    const withoutIntegration = !this.params().allowIntegrationTags;
    const tags = await (this.options ??= this.tags.fetchTags({
      withoutIntegration,
      forOwnAudience: true,
    }));
    // Forgets the failed attempt; otherwise the stored promise would answer undefined for as long
    // as the modal lives.
    if (!tags) this.options = undefined;
    return tags;
  }

  private async setAdmissionName({
    admissionId,
    admissionName,
  }: Partial<TagAdmission>): Promise<void> {
    // A request is made only for an admission that has an id but no name yet, and only with
    // multi-admissions on.
    if (!admissionId || admissionName || !this.isMultiAdmissionsEnabled) return;
    const name = (await this.failures.answerOf(this.admissionRecords.getAdmission(admissionId)))
      ?.admissionName;
    // Reads the patient afresh after the await, so an admission chosen meanwhile isn't overwritten
    // by an old copy; only the name is replaced. Without a patient the signal stays undefined.
    this.patient.update((patient) => patient && { ...patient, admissionName: name });
  }
}

/*
 * Keeps the pending chat in one `choice` signal and gathers its parts through a row of modals.
 * Switching tabs replaces the choice with an empty one and points the shared `RecipientSearch` at
 * the same tab. The recipient sheet, the admission chooser and the topic chooser then each
 * remember the choice they were opened for, wait for an answer and hand both to `amend`, which
 * stores the answer only if that choice is still the current one. The tabs are rebuilt at the
 * start and whenever settings are updated, and either one begins the choice anew. `startChat`
 * checks the choice for gaps before it goes to `ChatStarter`, while `startRoleChat` needs no
 * choice at all.
 */
import { Component, OnInit, computed, inject, input, signal } from '@angular/core';
import { takeUntilDestroyed } from '@angular/core/rxjs-interop';
import { IonContent } from '@ionic/angular/ion-content';
import { AppConstants } from '../../core/constants/app-constants';
import { ChatIdentifierKey, ChatWithType } from '../../core/constants/chat-enumerations';
import { ConfigKeys } from '../../core/constants/config-keys';
import type { Id } from '../../core/helpers/ids';
import { oneAtATime } from '../../core/helpers/one-at-a-time';
import { AdmissionChoice } from '../../core/people/admission-choice';
import { UserRow } from '../../core/people/user-row';
import { PermissionService } from '../../core/permissions/permission-service';
import { SharedService } from '../../core/state/shared-service';
import { TenantSettings } from '../../core/state/tenant-settings';
import { CommonService } from '../../core/ui/common-service';
import { Failures } from '../../core/ui/failures';
import { getPatientDisplayName } from '../../core/ui/display-names';
import { Modals } from '../../core/ui/modals';
import { TextService } from '../../core/ui/text-service';
import { TranslatePipe } from '../../core/ui/translate-pipe';
import { FieldComponent } from '../../shared-ui/field/field-component';
import { HeaderPlainComponent } from '../../shared-ui/header/header-plain-component';
import {
  Segment,
  SegmentBarComponent,
  segment,
} from '../../shared-ui/segment-bar/segment-bar-component';
import {
  ChatTab,
  GroupChoice,
  OnBehalf,
  PdgChoice,
  TabChoice,
  emptyChoice,
  hasTopics,
  isAboutPatient,
  isGroup,
  missingChoice,
  patientIdOf,
  withAdmission,
} from './chat-choice';
import { ChatStarter } from './chat-starter';
import { chatTabs, tabTexts } from './chat-tabs';
import { RoleRow } from './new-chat.records';
import { RecipientSearch } from './recipient-search';
import { RecipientSheetComponent, recipientSheetId } from './recipient-sheet-component';
import { roleLabel } from './row-labels';
import { SelectTopicComponent, SelectTopicResult } from './select-topic-component';

/** The new-chat modal: a tab for each kind of chat, or the roles that a patient may write to. */
@Component({
  selector: 'app-choose-recipients',
  imports: [FieldComponent, HeaderPlainComponent, IonContent, SegmentBarComponent, TranslatePipe],
  providers: [ChatStarter, RecipientSearch],
  templateUrl: './choose-recipients-component.html',
  styleUrl: './new-chat.scss',
})
export class ChooseRecipientsComponent implements OnInit {
  /**
   * Handed to the recipient search at each change of tab. When it has any rows, they are listed
   * instead of a search on the server.
   */
  readonly staffList = input<readonly UserRow[]>([]);
  readonly roleList = input<readonly RoleRow[]>([]);
  readonly associatedPatient = input<Id>();
  readonly admissionDetails = input<{ admissionId?: Id }>({});

  private readonly admissions = inject(AdmissionChoice);
  private readonly common = inject(CommonService);
  private readonly failures = inject(Failures);
  private readonly permissions = inject(PermissionService);
  private readonly recipients = inject(RecipientSearch);
  private readonly settings = inject(TenantSettings);
  private readonly shared = inject(SharedService);
  private readonly starter = inject(ChatStarter);
  private readonly texts = inject(TextService);
  private readonly modals = inject(Modals);

  protected readonly tabTexts = tabTexts;
  protected readonly tabs = signal<readonly Segment[]>([]);
  protected readonly choice = signal(emptyChoice(ChatWithType.PATIENT));

  /**
   * Depends on the user's data as well as on the input, because a role is labelled with its
   * organisation only when that is not the user's own.
   */
  protected readonly roles = computed(() =>
    this.roleList().map((role) => ({
      id: role.roleId,
      label: roleLabel(role, { tenantId: this.shared.userData()?.tenantId }),
    })),
  );
  /**
   * Staff and partners are joined by bare commas, so Ann and Bob read "Ann,Bob" and nobody gives
   * an empty text. The other kinds give undefined until a person or group is chosen.
   */
  protected readonly displayText = computed(() => {
    const choice = this.choice();
    if ('users' in choice) return choice.users.map(({ name }) => name).join(',');
    return isAboutPatient(choice) ? choice.person?.label : choice.group?.groupName;
  });
  /** The choice, while its admission or its topic is to be shown. */
  protected readonly forAdmission = computed(() => {
    const choice = this.choice();
    // An admission belongs to a patient, so there is nothing to show until a person has been
    // picked, nor while the tenant works without multiple admissions.
    return this.settings.isMultiAdmissionsEnabled && isAboutPatient(choice) && choice.person
      ? choice
      : undefined;
  });
  protected readonly forTopic = computed(() => {
    const choice = this.choice();
    return isGroup(choice) && hasTopics(choice, this.settings.isMultiAdmissionsEnabled)
      ? choice
      : undefined;
  });

  constructor() {
    // `takeUntilDestroyed()` without an argument needs an injection context, which is why the
    // subscription is made in the constructor and not in `ngOnInit`.
    this.shared.configValuesUpdated.pipe(takeUntilDestroyed()).subscribe(() => {
      // Comes before the tabs are rebuilt: an open sheet reads its tab live from the shared
      // search, and the next call switches that tab.
      this.common.closeAllAlert(recipientSheetId);
      this.updateConfigPermissions();
    });
  }

  ngOnInit(): void {
    this.updateConfigPermissions();
  }

  /**
   * Whatever was chosen on the former tab is dropped, even when the same tab is opened again. Both
   * calls must get the same tab, since the sheet takes its kind from `recipients` and its title
   * from `choice`.
   */
  protected segmentChanged(tab: string): void {
    this.choice.set(emptyChoice(tab as ChatTab));
    this.recipients.open(tab as ChatTab, this.staffList());
  }

  protected readonly openSheet = oneAtATime(async () => {
    // Read before the wait, so that `amend` can tell afterwards whether the choice has been
    // replaced meanwhile.
    const choice = this.choice();
    // The sheet ticks these users from the outset. For patients and groups it starts with none,
    // because there a single row is picked afresh.
    const inputs = {
      recipients: this.recipients,
      chosenUsers: 'users' in choice ? choice.users : [],
    };
    const title = tabTexts[choice.kind].sheetTitle;
    this.amend(
      choice,
      await this.modals.ask<TabChoice>({
        component: RecipientSheetComponent,
        label: title,
        componentProps: inputs,
        id: recipientSheetId,
      }),
    );
  });

  protected readonly selectAdmission = oneAtATime(async () => {
    const choice = this.forAdmission();
    if (!choice?.person) return;
    const admission = await this.admissions.chooseAdmission({
      userId: patientIdOf(choice.person),
      from: choice.kind === ChatWithType.PATIENT_GROUP ? choice.kind : '',
    });
    // A dismissed chooser gives no admission. The undefined then passes through `&&`, and `amend`
    // leaves the choice alone.
    this.amend(choice, admission && withAdmission(choice, admission));
  });

  protected readonly presentTopicModal = oneAtATime(async () => {
    const choice = this.forTopic();
    if (!choice) return;
    const inputs = this.topicInputs(choice);
    const result = await this.modals.ask<SelectTopicResult>({
      component: SelectTopicComponent,
      label: 'TITLES.CHOOSE_TOPIC',
      componentProps: inputs,
    });
    // A topic from the list is taken over whole, with its room. Without one, the typed name
    // becomes a topic that has only a subject: "Diet" gives `{ subject: 'Diet' }`.
    this.amend(
      choice,
      result && { ...choice, topic: result.topic ?? { subject: result.newTopicName } },
    );
  });

  protected startChat(): void {
    const choice = this.choice();
    // Either the text key of the first thing to complain about or a falsy value when the choice is
    // complete. The key is translated by itself and then put into the general message.
    const missing = missingChoice(choice, this.settings.isMultiAdmissionsEnabled);
    if (!missing) {
      // Only staff and partner choices have `users`, and only they take the patient and admission
      // that the modal was opened with. The other kinds start with what was picked in them.
      void this.starter.start('users' in choice ? { ...choice, ...this.onBehalf() } : choice);
      return;
    }
    const text = this.texts.translate(missing);
    this.failures.show(
      this.texts.translate('VALIDATION_MESSAGES.MANDATORY_SELECTION_WITH_PARAMS', { text }),
    );
  }

  protected startRoleChat(roleId: Id): void {
    // The default applies when the modal was opened without a patient: the user then writes on
    // their own behalf.
    const { associatedPatient = this.shared.userData()?.userId, admissionId } = this.onBehalf();
    void this.starter.start({ kind: ChatWithType.ROLE, roleId, associatedPatient, admissionId });
  }

  protected goBack(): void {
    void this.modals.close();
  }

  /**
   * Runs in `ngOnInit` and again at each update of the settings. Since it ends by opening the
   * start tab, an update also clears what the user has picked so far.
   */
  private updateConfigPermissions(): void {
    const { shown, start } = chatTabs({
      holds: (privilege) => this.permissions.userHasPermission(privilege),
      allowsVirtualPatients: this.settings.isEnableConfig(ConfigKeys.allowVirtualPatient),
      defaultCategory: this.settings.getConfigValue(ConfigKeys.defaultCategoryOfChatWindowPopup),
    });
    // The spread comes first so that the `id` from `tabTexts` wins over one that `segment` may
    // have set.
    this.tabs.set(
      shown.map((tab) => ({ ...segment(tab, tabTexts[tab].tab), id: tabTexts[tab].id })),
    );
    this.segmentChanged(start);
  }

  /** New settings may have reset the choice while a chooser was open for it. */
  private amend(before: TabChoice, after: TabChoice | undefined): void {
    // Compared by identity, not by content. If the sheet was opened for choice A and new settings
    // have put B in its place, the answer for A is thrown away, as it may belong to a tab that is
    // no longer there.
    if (after && this.choice() === before) this.choice.set(after);
  }

  private onBehalf(): OnBehalf {
    // With multiple admissions switched off, the admission is left out even if the modal was given
    // one: `{ admissionId: 7 }` becomes undefined.
    const { admissionId } = this.settings.isMultiAdmissionsEnabled ? this.admissionDetails() : {};
    return { associatedPatient: this.associatedPatient(), admissionId };
  }

  /**
   * `identifier` names the property of `selectedGroup` under which the topic chooser finds its id,
   * so the two must be changed together.
   */
  private topicInputs(choice: GroupChoice | PdgChoice) {
    if (choice.kind === ChatWithType.MESSAGE_GROUP) {
      return { selectedGroup: choice.group, identifier: ChatIdentifierKey.MESSAGE_GROUP };
    }
    // A discussion group has no name of its own here and gets the patient's. The assertions rest
    // on `forTopic`: `hasTopics` must let such a choice through only when its person and row are
    // set.
    const groupName = getPatientDisplayName(this.texts, choice.row!, AppConstants.patientValue);
    return {
      selectedGroup: { groupName, userId: patientIdOf(choice.person!) },
      identifier: ChatIdentifierKey.DEFAULT,
      admissionId: choice.admission?.admissionId,
    };
  }
}

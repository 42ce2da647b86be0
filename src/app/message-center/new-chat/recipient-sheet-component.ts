/*
 * Shows the search of the open tab in a sheet and turns what is tapped into a finished
 * `TabChoice`. Staff and partners are ticked into a local list that `done` returns, whereas a tap
 * on a patient or group closes the sheet at once through `goToChat`. A patient with alternate
 * contacts first leads to a second modal, which settles who is written to. Each way out ends in
 * `close`, and closing without a value tells the opener to keep its choice.
 */
import { Component, ElementRef, computed, inject, input, linkedSignal } from '@angular/core';
import { IonIcon } from '@ionic/angular/ion-icon';
import { addIcons } from 'ionicons';
import { chevronForwardOutline, timeOutline } from 'ionicons/icons';
import { AppConstants } from '../../core/constants/app-constants';
import { ChatWithType } from '../../core/constants/chat-enumerations';
import { ConfigKeys } from '../../core/constants/config-keys';
import { isPresent } from '../../core/helpers/blank';
import type { Id } from '../../core/helpers/ids';
import { oneAtATime } from '../../core/helpers/one-at-a-time';
import { UserRow } from '../../core/people/user-row';
import { TenantSettings } from '../../core/state/tenant-settings';
import { CommonService } from '../../core/ui/common-service';
import { Modals } from '../../core/ui/modals';
import { TranslatePipe } from '../../core/ui/translate-pipe';
import { AccordionChipsComponent } from '../../shared-ui/accordion-chips/accordion-chips-component';
import { HeaderPlainComponent } from '../../shared-ui/header/header-plain-component';
import { PeopleSearchComponent } from '../people-search/people-search-component';
import { ChosenPerson, ChosenUser, TabChoice } from './chat-choice';
import { tabTexts } from './chat-tabs';
import { ChooseContactsComponent, ChooseContactsResult } from './choose-contacts-component';
import { RecipientOption, RecipientSearch } from './recipient-search';
import { refuseUnreachable } from './refuse-unreachable';
import { contactLabel, patientLabel } from './row-labels';

/**
 * Both the opener and `close` use this id, so the sheet can be addressed while another modal lies
 * above it.
 */
export const recipientSheetId = 'recipient-sheet';

const { PATIENT, STAFF, PARTNER, MESSAGE_GROUP } = ChatWithType;

/** Finds whom a new chat is with, and closes with the tab's new `TabChoice`. */
@Component({
  selector: 'app-recipient-sheet',
  imports: [
    AccordionChipsComponent,
    HeaderPlainComponent,
    IonIcon,
    PeopleSearchComponent,
    TranslatePipe,
  ],
  templateUrl: './recipient-sheet-component.html',
  styleUrl: './new-chat.scss',
})
export class RecipientSheetComponent {
  readonly recipients = input.required<RecipientSearch>();
  readonly chosenUsers = input<readonly ChosenUser[]>([]);

  private readonly common = inject(CommonService);
  private readonly host = inject<ElementRef<HTMLElement>>(ElementRef);
  private readonly settings = inject(TenantSettings);
  private readonly modals = inject(Modals);

  private readonly tab = computed(() => this.recipients().tab());
  /**
   * A writable copy that starts from the input. Ticks change only this copy, and the opener learns
   * of them when the sheet closes.
   */
  private readonly users = linkedSignal(this.chosenUsers);

  protected readonly texts = computed(() => tabTexts[this.tab()]);
  protected readonly isMultiple = computed(() => this.tab() === STAFF || this.tab() === PARTNER);
  /**
   * Ids become strings here, as they may come as numbers or as strings; `isChosen` relies on it.
   */
  protected readonly chips = computed(() =>
    this.users().map(({ userId, name }) => ({ id: String(userId), displayName: name })),
  );

  constructor() {
    addIcons({ chevronForwardOutline, timeOutline });
  }

  /** Nothing is listed before a search. */
  ionViewDidEnter(): void {
    this.host.nativeElement.querySelector<HTMLElement>('#search-recipients')?.focus();
  }

  protected isChosen(id: Id): boolean {
    return this.chips().some((chip) => chip.id === String(id));
  }

  /**
   * Asks for two things: the tenant's workflow must be the one with alternate contacts, and the
   * row must be a patient who has some.
   */
  protected leadsToContacts({ user }: RecipientOption): boolean {
    const workflow = this.settings.getConfigValue(ConfigKeys.defaultPatientsWorkflow);
    return workflow === AppConstants.workflowAlternateContact && this.hasContacts(user);
  }

  protected readonly goToChat = oneAtATime(
    async ({ user, group, label, isDisabled }: RecipientOption) => {
      // Checked before anything else, so a refused row opens no contacts and the sheet stays open
      // for another pick.
      if (isDisabled) return refuseUnreachable(this.common);
      if (!user) return this.close({ kind: MESSAGE_GROUP, group });
      // On a caregiver's row `userId` is the caregiver and `caregiver_userid` the patient. The row
      // "61--62" therefore gives user 61 on behalf of patient 62.
      const associatedPatient = isPresent(user.caregiver_userid)
        ? user.caregiver_userid
        : undefined;
      const person = this.hasContacts(user)
        ? await this.alternateContactModal(user)
        : { userId: user.userId, associatedPatient, label };
      // The contacts chooser was dismissed; the sheet stays open with its list.
      if (!person) return;
      // Staff and partner rows are meant for `toggle`, so any tab but the patients' is taken for a
      // discussion group here. Its choice also keeps the row, from which the topic chooser's title
      // is made later.
      this.close(
        this.tab() === PATIENT
          ? { kind: PATIENT, person }
          : { kind: ChatWithType.PATIENT_GROUP, person, row: user },
      );
    },
  );

  /**
   * The stored name is the plain display name and not the row's longer label, because it is shown
   * in the chips and in the field of the new-chat modal.
   */
  protected toggle({ id, user }: RecipientOption): void {
    if (this.isChosen(id)) this.remove(id);
    else this.users.update((users) => [...users, { userId: id, name: user?.displayname ?? '' }]);
  }

  protected remove(id: Id): void {
    // Compared as strings, so that 61 also removes "61".
    this.users.update((users) => users.filter(({ userId }) => String(userId) !== String(id)));
  }

  protected clearAll(): void {
    this.users.set([]);
  }

  /**
   * On the tabs where one row is picked there is nothing to hand over, and the undefined leaves
   * the opener's choice untouched.
   */
  protected done(): void {
    const kind = this.tab();
    this.close(kind === STAFF || kind === PARTNER ? { kind, users: this.users() } : undefined);
  }

  /** Staff and partners that were ticked are given up; any other choice stays as it was. */
  protected goBack(): void {
    // Must come before `done`, which reads the users: staff and partners then close with an empty
    // list.
    this.clearAll();
    this.done();
  }

  /**
   * Limited to the patient tab, so a discussion group goes straight to the patient even if they
   * have contacts.
   */
  private hasContacts(user: UserRow | undefined): boolean {
    return this.tab() === PATIENT && isPresent(user?.alternateContacts);
  }

  private async alternateContactModal(userEntity: UserRow): Promise<ChosenPerson | undefined> {
    const title = 'TITLES.CHOOSE_CONTACTS';
    const result = await this.modals.ask<ChooseContactsResult>({
      component: ChooseContactsComponent,
      label: title,
      componentProps: {
        userEntity,
      },
    });
    // Dismissed without a pick, which `goToChat` takes as a sign to do nothing.
    if (!result) return undefined;
    // The patient was picked in person, so there is no `associatedPatient`: nobody acts for them.
    if (result.patientSelected) {
      return { userId: result.selectedUser.userId, label: patientLabel(result.selectedUser) };
    }
    // A contact is written to about the patient. The patient's name goes first in the label, as in
    // "Maria: George (Son)".
    const { userId, patientId: associatedPatient } = result.selectedUser;
    // Somebody may be a contact of several patients.
    const label = `${userEntity.displayname}: ${contactLabel(result.selectedUser)}`;
    return { userId, associatedPatient, label };
  }

  /** By its id: the contacts chooser may still be closing above it. */
  private close(choice?: TabChoice): void {
    void this.modals.close(choice, recipientSheetId);
  }
}

/*
 * Shows a patient and their alternate contacts as rows and hands the tapped one back as the result
 * of the modal. Every way out runs through `close`, which turns down a person who can't be
 * contacted. Such rows are styled as disabled but still take taps, so that a tap can be answered
 * with a refusal. Leaving by the header closes the sheet without a result.
 */
import { Component, computed, inject, input } from '@angular/core';
import { IonContent } from '@ionic/angular/ion-content';
import { oneAtATime } from '../../core/helpers/one-at-a-time';
import { AlternateContactRow, UserRow } from '../../core/people/user-row';
import { UserService } from '../../core/people/user-service';
import { CommonService } from '../../core/ui/common-service';
import { Modals } from '../../core/ui/modals';
import { TranslatePipe } from '../../core/ui/translate-pipe';
import { HeaderPlainComponent } from '../../shared-ui/header/header-plain-component';
import { refuseUnreachable } from './refuse-unreachable';
import { contactLabel, patientLabel } from './row-labels';

/**
 * `patientSelected` tells the two shapes apart: after checking it, a caller has the right row type
 * for `selectedUser`.
 */
export type ChooseContactsResult =
  | { patientSelected: true; selectedUser: UserRow }
  | { patientSelected: false; selectedUser: AlternateContactRow };

/** Asks whether a chat is with the patient or with one of their alternate contacts. */
@Component({
  selector: 'app-choose-contacts',
  imports: [HeaderPlainComponent, IonContent, TranslatePipe],
  template: `
    <app-header-plain headerTitle="TITLES.CHOOSE_CONTACTS" (close)="goBack()" />
    <ion-content>
      <button
        type="button"
        id="choose-user"
        class="row"
        [class.disabled-user]="!users.isUserContactable(userEntity())"
        (click)="choosePatient()"
      >
        <span>
          <b>{{ patientName() }}</b>
          @if (!users.isUserContactable(userEntity())) {
            <small class="why">{{ 'LABELS.OUT_OF_REACH' | translate }}</small>
          }
        </span>
      </button>
      @for (contact of userEntity().alternateContacts; track contact.userId) {
        <button
          type="button"
          id="choose-user"
          class="row indented"
          [class.disabled-user]="!users.isUserContactable(contact)"
          (click)="chooseAlternateUser(contact)"
        >
          <span>
            {{ contactLabel(contact) }}
            @if (!users.isUserContactable(contact)) {
              <small class="why">{{ 'LABELS.OUT_OF_REACH' | translate }}</small>
            }
          </span>
        </button>
      } @empty {
        <p class="note">{{ 'MESSAGES.NO_DATA_FOUND' | translate }}</p>
      }
    </ion-content>
  `,
  styleUrl: './new-chat.scss',
})
export class ChooseContactsComponent {
  readonly userEntity = input.required<UserRow>();

  private readonly common = inject(CommonService);
  private readonly modals = inject(Modals);
  protected readonly users = inject(UserService);

  protected readonly contactLabel = contactLabel;
  /**
   * Only the type of passwordStatus matters, not its value: false still leads to patientLabel,
   * while a missing, null or text status leads to the plain displayname.
   */
  protected readonly patientName = computed(() => {
    const patient = this.userEntity();
    return typeof patient.passwordStatus === 'boolean'
      ? patientLabel(patient)
      : patient.displayname;
  });

  protected choosePatient(): void {
    void this.close({ patientSelected: true, selectedUser: this.userEntity() });
  }

  protected chooseAlternateUser(contact: AlternateContactRow): void {
    // Pairs the contact with the patient: contactId 5 and patientId 61 give [{ userId: 5,
    // associatedId: 61 }]. The pair goes on a copy, so the contact's row inside the input stays
    // unchanged.
    const createdWidth = [{ userId: contact.contactId, associatedId: contact.patientId }];
    void this.close({ patientSelected: false, selectedUser: { ...contact, createdWidth } });
  }

  /**
   * No result is passed, so the check for reachability is skipped and the sheet can be left in any
   * case.
   */
  protected goBack(): void {
    void this.close();
  }

  /** A second tap would close the sheet below as well. */
  private readonly close = oneAtATime(async (result?: ChooseContactsResult) => {
    // A refusal leaves the sheet open, so the user can pick somebody else. The check belongs here
    // rather than in the template because the disabled look alone stops no click.
    if (result && !this.users.isUserContactable(result.selectedUser))
      refuseUnreachable(this.common);
    else await this.modals.close(result);
  });
}

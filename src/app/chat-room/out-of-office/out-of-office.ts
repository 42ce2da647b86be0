/*
 * Draws a banner about the other members who are away or have left a message. Computed signals
 * lead from the participants and the logged-in user to the absences, and from those to text and
 * colour, while visibility is a linked signal that the user can switch off. With more than one
 * absence, a button opens the whole list in a modal.
 */
import { Component, computed, inject, input, linkedSignal } from '@angular/core';
import { oneAtATime } from '../../core/helpers/one-at-a-time';
import { SharedService } from '../../core/state/shared-service';
import { Modals } from '../../core/ui/modals';
import { TranslatePipe } from '../../core/ui/translate-pipe';
import type { ChatParticipant } from '../chat-records';
import { absencesOf, oooMessage } from './absences';

/** The banner above the composer that tells who won't answer soon. */
@Component({
  selector: 'app-out-of-office',
  imports: [TranslatePipe],
  template: `
    @if (showOooMessage()) {
      <div class="banner" role="status" [class.away]="offlineStatus()">
        <p>
          @if (oooUsers().length > 1) {
            <button type="button" class="list" (click)="presentList()">
              {{ 'LABELS.TWO_OR_MORE' | translate }}
            </button>
            &ngsp;
          }
          {{ text().key | translate: text().params }}
        </p>
        <button
          type="button"
          class="close"
          [attr.aria-label]="'BUTTONS.CLOSE' | translate"
          (click)="closeOooStatusNotification()"
        ></button>
      </div>
    }
  `,
  styleUrl: './out-of-office.scss',
})
export class OutOfOffice {
  readonly chatParticipants = input<readonly ChatParticipant[]>([]);

  private readonly modals = inject(Modals);
  private readonly shared = inject(SharedService);

  /**
   * Without user data the reader's id is NaN, which differs from every member's id, so nobody is
   * left out as the reader.
   */
  protected readonly oooUsers = computed(() =>
    absencesOf(this.chatParticipants(), Number(this.shared.userData()?.userId)),
  );
  protected readonly text = computed(() => oooMessage(this.oooUsers()));
  protected readonly offlineStatus = computed(() => this.oooUsers().some(({ isAway }) => isAway));
  /** A closed banner comes back with the next list of members. */
  protected readonly showOooMessage = linkedSignal(() => this.oooUsers().length > 0);

  protected closeOooStatusNotification(): void {
    // This holds until oooUsers yields a new array. absencesOf builds one at each run, so even a
    // list with the same people brings the banner back.
    this.showOooMessage.set(false);
  }

  protected readonly presentList = oneAtATime(async () => {
    // The list component is imported at the tap, so the page doesn't load it up front.
    await this.modals.show({
      component: import('./out-of-office-list').then((m) => m.OutOfOfficeList),
      componentProps: { oooUsers: this.oooUsers() },
      label: 'LABELS.OUT_OF_OFFICE_TITLE',
    });
  });
}

import { Component, DestroyRef, computed, inject } from '@angular/core';
import { IonIcon } from '@ionic/angular/ion-icon';
import { addIcons } from 'ionicons';
import { peopleOutline } from 'ionicons/icons';
import { oneAtATime } from '../../core/helpers/one-at-a-time';
import { Modals } from '../../core/ui/modals';
import { TranslatePipe } from '../../core/ui/translate-pipe';
import { RoomMembers } from '../members/room-members';
import { Room } from '../page/room';

/** Tells how many are in the room, and opens the list of them. */
@Component({
  selector: 'app-participants-button',
  imports: [IonIcon, TranslatePipe],
  template: `
    @if (isShown()) {
      <button
        type="button"
        [attr.aria-label]="'BUTTONS.PARTICIPANTS_COUNT' | translate: { count: count() }"
        (click)="presentUserPopover()"
      >
        <ion-icon name="people-outline" aria-hidden="true" />
        <span>{{ count() }}</span>
      </button>
    }
  `,
  styles: `
    @use 'control-styles' as control;

    button {
      @include control.icon-button;

      width: auto;
      gap: 4px;
      padding: 0 8px;
    }

    span {
      font-size: 0.875rem;
    }
  `,
})
export class ParticipantsButton {
  private readonly members = inject(RoomMembers);
  private readonly modals = inject(Modals);
  private readonly room = inject(Room);

  protected readonly count = computed(() => this.members.roomUsers().length);
  /** Those who got a broadcast or a masked message don't learn who else did. */
  protected readonly isShown = computed(
    () => this.count() > 0 && !this.room.isBroadcast() && !this.room.canReplyForMaskedMessage(),
  );
  private sheet?: HTMLIonModalElement;

  constructor() {
    addIcons({ peopleOutline });
    // The sheet must not stay over the page that follows, such as after a tap on a notification.
    inject(DestroyRef).onDestroy(() => void this.sheet?.dismiss());
  }

  protected readonly presentUserPopover = oneAtATime(async () => {
    this.sheet = await this.modals.create({
      id: 'chatroom-users',
      component: import('./chatroom-users-component').then((m) => m.ChatroomUsersComponent),
      componentProps: this.members.userListComponentProps(),
      initialBreakpoint: 1,
      breakpoints: [0.5, 0.75, 1],
      handleBehavior: 'cycle',
      backdropDismiss: false,
      label: 'LABELS.PARTICIPANTS_ROLES',
    });
    await this.sheet.present();
  });
}

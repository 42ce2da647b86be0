/*
 * Shows a short label that tells a patient discussion group from a chat with a patient. Patients
 * themselves see none, and an empty text hides the element along with its padding.
 */
import { Component, computed, inject } from '@angular/core';
import { TranslatePipe } from '../../core/ui/translate-pipe';
import { Room } from '../page/room';
import { RoomSwitches } from '../page/room-switches';

/** A patient's chat and the staff's discussion of that patient have the same title. */
@Component({
  selector: 'app-room-kind',
  imports: [TranslatePipe],
  template: `{{ kind() | translate }}`,
  styles: `
    :host {
      padding-inline: 4px;
      color: var(--vorabel-text-secondary);
      font-size: 0.875rem;
      line-height: 1.2;

      &:empty {
        display: none;
      }
    }
  `,
})
export class RoomKind {
  private readonly room = inject(Room);
  private readonly switches = inject(RoomSwitches);

  protected readonly kind = computed(() => {
    if (this.switches.isPatient) return '';
    // Asked before `isWithPatient()`, so a room for which both hold is labelled as a discussion
    // group.
    if (this.room.isPdg()) return 'GENERAL.PATIENT_DISCUSSION_GROUP';
    return this.room.isWithPatient() ? 'GENERAL.PATIENT' : '';
  });
}

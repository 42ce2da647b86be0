/*
 * Names the patient whom the chat is about, for users who may act for several people; for others
 * the template renders no paragraph. The name is computed from the room's patient data and the
 * signed-in user's data.
 */
import { Component, computed, inject } from '@angular/core';
import { mayActForSeveral } from '../../core/people/acts-for-several';
import { SharedService } from '../../core/state/shared-service';
import { TranslatePipe } from '../../core/ui/translate-pipe';
import { Room } from '../page/room';

/** Two patients' chats are with the same nurses. It stays in view while somebody writes. */
@Component({
  selector: 'app-patient-line',
  imports: [TranslatePipe],
  template: `
    @if (patient(); as name) {
      <p>{{ 'GENERAL.PATIENT' | translate }}: {{ name }}</p>
    }
  `,
  styles: `
    :host {
      flex: none;
      background: var(--vorabel-tint);
    }
    p {
      max-width: var(--chat-width);
      margin: 0 auto;
      padding: 4px 12px;
      font-weight: 600;
      overflow-wrap: anywhere;
    }
  `,
})
export class PatientLine {
  private readonly room = inject(Room);
  private readonly shared = inject(SharedService);

  protected readonly patient = computed(() => {
    // Until there is patient data, the empty object leaves both names undefined, and no line is
    // shown.
    const { caregiver_displayname: caredFor, displayName } = this.room.chatRoomPatientData() ?? {};
    // The cared-for person's name goes first; `displayName` stands in when that is missing or
    // empty.
    return mayActForSeveral(this.shared.userData()) && (caredFor || displayName);
  });
}

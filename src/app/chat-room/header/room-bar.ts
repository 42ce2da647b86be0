import { Component, inject } from '@angular/core';
import { TenantSettings } from '../../core/state/tenant-settings';
import { CallButton } from '../calls/call-button';
import { LinkModeButton } from '../link-mode/link-mode-button';
import { ParticipantsButton } from '../participants/participants-button';

/** The bar below the title: the filter, the subject, and what can be done with the room. */
@Component({
  selector: 'app-room-bar',
  imports: [CallButton, LinkModeButton, ParticipantsButton],
  templateUrl: './room-bar.html',
  styleUrl: './room-bar.scss',
})
export class RoomBar {
  protected readonly showRoomActions = !inject(TenantSettings).isAppLessHomeLoggedIn();
}

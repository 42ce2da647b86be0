import { Component, inject } from '@angular/core';
import { TenantSettings } from '../../core/state/tenant-settings';

/** The bar below the title: the filter, the subject, and what can be done with the room. */
@Component({
  selector: 'app-room-bar',
  imports: [],
  templateUrl: './room-bar.html',
  styleUrl: './room-bar.scss',
})
export class RoomBar {
  protected readonly showRoomActions = !inject(TenantSettings).isAppLessHomeLoggedIn();
}

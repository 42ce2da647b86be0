/*
 * Shows the state of the socket connection and the formatted time of its last activity, both
 * derived from `SocketService`, and lets the user dismiss the popover.
 */
import { Component, ViewEncapsulation, computed, inject } from '@angular/core';
import { AppConstants } from '../../core/constants/app-constants';
import { formatDate } from '../../core/helpers/dates';
import { SocketService } from '../../core/socket/socket-service';
import { CommonService } from '../../core/ui/common-service';
import { TranslatePipe } from '../../core/ui/translate-pipe';

/** Tells whether the live connection stands. */
@Component({
  selector: 'app-socket-popover',
  imports: [TranslatePipe],
  templateUrl: './socket-popover-component.html',
  styleUrl: './socket-popover-component.scss',
  // The popover around it needs a width of its own.
  encapsulation: ViewEncapsulation.None,
})
export class SocketPopoverComponent {
  private readonly common = inject(CommonService);
  private readonly socket = inject(SocketService);

  protected readonly socketStatus = computed(() => this.socket.status);
  /**
   * Without a time stamp this is an empty text, so `formatDate` is never given a missing value.
   */
  protected readonly lastActive = computed(() =>
    this.socket.timeStamp
      ? formatDate(this.socket.timeStamp, AppConstants.dateFormat.mmddyyhma)
      : '',
  );

  protected dismiss(): void {
    // The popover is addressed by this id, so it has to be opened under the same one.
    this.common.dismissPopover('socket-status');
  }
}

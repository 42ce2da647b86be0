/*
 * Shows a heading with the number of readers and below it a row for each, with avatar, name and
 * time. The times arrive in seconds and are multiplied by 1000 for the directive, so 1,700,000,000
 * becomes 1,700,000,000,000. Rows are tracked by `userid`, which should therefore occur once in
 * the list. The list scrolls within 40% of the screen's height and can take focus, so that it also
 * scrolls by keyboard.
 */
import { Component, input } from '@angular/core';
import { TranslatePipe } from '../../core/ui/translate-pipe';
import { AvatarDirective } from '../../shared-ui/avatar/avatar-directive';
import { ShortDateTimeDirective } from '../../shared-ui/pipes/short-date-time';
import type { MessageDeliveryUser } from './delivery-lists';

/** Who has read a message, and when. */
@Component({
  selector: 'app-read-popover',
  imports: [AvatarDirective, ShortDateTimeDirective, TranslatePipe],
  template: `
    <h2>{{ 'LABELS.READ_BY_USERS' | translate: { count: users().length } }}</h2>
    <ul tabindex="0">
      @for (user of users(); track user.userid) {
        <li>
          <img
            appAvatar
            alt=""
            [avatar]="user.avatar"
            [userType]="user.userType"
            [hasFullAvatarUrl]="false"
            [thumbnail]="true"
          />
          <span>{{ user.displayName }}&nbsp;</span>
          <time [appShortDateTime]="user.lastactivity * 1000"></time>
        </li>
      }
    </ul>
  `,
  styles: `
    @use 'control-styles' as control;

    h2 {
      margin: 0;
      padding: 12px 16px 8px;
      color: var(--ion-color-primary);
      font-size: 0.875rem;
      font-weight: 600;
    }

    ul {
      max-height: 40vh;
      margin: 0;
      padding: 0 16px 8px;
      overflow-y: auto;
      @include control.focus(-2px);
    }

    li {
      display: flex;
      min-height: 44px;
      align-items: center;
      gap: 8px;
    }

    img {
      width: 32px;
      height: 32px;
      border-radius: 50%;
    }

    time {
      flex: none;
      margin-left: auto;
      color: var(--vorabel-text-secondary);
      font-size: 0.875rem;
    }
  `,
})
export class ReadPopover {
  /**
   * Shown as given, without a filter, so the caller must pass readers only.
   */
  readonly users = input<readonly MessageDeliveryUser[]>([]);
}

/*
 * Shows the SMS and e-mail notification switches, each bound two ways to the `value` of its form
 * field, so that a toggle writes straight into the form passed in by the parent.
 */
import { Component, input } from '@angular/core';
import type { Fields, NotificationChoice } from './person-draft';
import { SwitchRow } from '../../shared-ui/field/switch-row';

@Component({
  selector: 'app-notification-switches',
  imports: [SwitchRow],
  template: `
    <app-switch-row
      label="LABELS.ENABLE_SMS_NOTIFICATION"
      [(isOn)]="fields().enableSmsNotifications().value"
    />
    <app-switch-row
      label="LABELS.ENABLE_EMAIIL_NOTIFICATION"
      [(isOn)]="fields().enableEmailNotifications().value"
    />
  `,
})
export class NotificationSwitches {
  readonly fields = input.required<Fields<NotificationChoice>>();
}

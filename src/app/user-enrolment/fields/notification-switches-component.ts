/*
 * Shows one switch for SMS and one for e-mail notifications, each bound two ways to the
 * `controlValue` of its form field. The form that the parent passes in holds both states, so no
 * event is emitted.
 */
import { Component, input } from '@angular/core';
import type { Fields, NotificationChoice } from './person-draft';
import { SwitchRowComponent } from '../../shared-ui/field/switch-row-component';

@Component({
  selector: 'app-notification-switches',
  imports: [SwitchRowComponent],
  template: `
    <app-switch-row
      label="LABELS.ENABLE_SMS_NOTIFICATION"
      [(isOn)]="fields().enableSmsNotifications().controlValue"
    />
    <app-switch-row
      label="LABELS.ENABLE_EMAIIL_NOTIFICATION"
      [(isOn)]="fields().enableEmailNotifications().controlValue"
    />
  `,
})
export class NotificationSwitchesComponent {
  readonly fields = input.required<Fields<NotificationChoice>>();
}

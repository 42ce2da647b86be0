/*
 * Lets the user name either follow the e-mail address or be typed by hand. Switch and input work
 * on the same form fields in both directions: toggling rewrites the user name, and a finished edit
 * of the user name sets the switch.
 */
import { Component, input } from '@angular/core';
import { FormField } from '@angular/forms/signals';
import { FieldComponent } from '../../shared-ui/field/field-component';
import type { Fields, PersonDraft } from './person-draft';
import { SwitchRowComponent } from '../../shared-ui/field/switch-row-component';

@Component({
  selector: 'app-user-name-field',
  imports: [FieldComponent, FormField, SwitchRowComponent],
  template: `
    <app-switch-row
      label="LABELS.USE_USERNAME_SAME_AS_EMAIL"
      [isOn]="fields().isUserameSameAsEmail().value()"
      (isOnChange)="toggleUsernameSameAsEmail($event)"
    />
    <app-field eager [label]="label()" [mandatory]="mandatory()" [field]="fields().userName">
      <input
        type="email"
        autocomplete="off"
        [formField]="fields().userName"
        (change)="onUsernameChange()"
      />
    </app-field>
  `,
  styles: ':host { display: block; }',
})
export class UserNameFieldComponent {
  readonly fields = input.required<Fields<PersonDraft>>();
  readonly label = input('LABELS.USERNAME');
  readonly mandatory = input(false);

  protected toggleUsernameSameAsEmail(isOn: boolean): void {
    const { email, userName, isUserameSameAsEmail } = this.fields();
    isUserameSameAsEmail().controlValue.set(isOn);
    // Switching off empties the field, so that the copied address doesn't stay behind as if it had
    // been typed.
    userName().value.set(isOn ? email().value() : '');
  }

  protected onUsernameChange(): void {
    const { email, userName, isUserameSameAsEmail } = this.fields();
    // Runs on `change`, once the edit is finished. Typing the very e-mail address turns the switch
    // on, any other text turns it off, and two empty fields count as the same.
    isUserameSameAsEmail().value.set(userName().value() === email().value());
  }
}

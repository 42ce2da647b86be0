/*
 * Shows the three password fields, each with its own button to reveal the text, and passes the
 * submit on. The values, rules and the request live in `PasswordChange`; this component adds only
 * what is visible. One loop draws all the fields from `entries`, so a field is altered there and
 * not in the markup.
 */
import { Component, inject, signal } from '@angular/core';
import { FormField } from '@angular/forms/signals';
import { TranslatePipe } from '../../../core/ui/translate-pipe';
import { EyeButtonComponent } from '../../../shared-ui/eye-button/eye-button-component';
import { FieldComponent } from '../../../shared-ui/field/field-component';
import { PasswordChange } from './password-change';

@Component({
  selector: 'app-profile-password',
  imports: [EyeButtonComponent, FieldComponent, FormField, TranslatePipe],
  template: `
    <form novalidate (submit)="submit($event)">
      <div class="card">
        <h2>{{ 'LABELS.CHANGE_PASSWORD' | translate }}</h2>
        @for (entry of entries; track entry.id) {
          <app-field [label]="entry.label" [field]="entry.field">
            <input
              autocapitalize="off"
              spellcheck="false"
              [id]="entry.id"
              [type]="entry.isShown() ? 'text' : 'password'"
              [attr.autocomplete]="$first ? 'current-password' : 'new-password'"
              [formField]="entry.field"
            />
            <app-eye-button
              fieldEnd
              [isShown]="entry.isShown()"
              (click)="entry.isShown.set(!entry.isShown())"
            />
          </app-field>
        }
      </div>
      <button type="submit" class="submit" [disabled]="form().invalid()">
        {{ 'BUTTONS.UPDATE' | translate }}
      </button>
    </form>
  `,
  styleUrl: '../../shared/form-card.scss',
})
export class ProfilePasswordComponent {
  private readonly change = inject(PasswordChange);

  protected readonly form = this.change.resetPasswordForm;
  /**
   * The order counts: the template marks the first entry as the current password for password
   * managers and the others as new ones. Each entry gets a signal of its own, so revealing one
   * field leaves the other two hidden.
   */
  protected readonly entries = [
    { id: 'current-password', label: 'LABELS.CURRENT_PASSWORD', field: this.form.currentPassword },
    { id: 'new-password', label: 'LABELS.NEW_PASSWORD', field: this.form.newPassword },
    { id: 'confirm-password', label: 'LABELS.CONFIRM_PASSWORD', field: this.form.confirmPassword },
  ].map((entry) => ({ ...entry, isShown: signal(false) }));

  protected submit(event: Event): void {
    // Otherwise the browser would send the form itself and load the page anew.
    event.preventDefault();
    void this.change.resetPassword();
  }
}

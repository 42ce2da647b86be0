/*
 * Offers roles in a dropdown and keeps the chosen id in the two-way `roleId`, where an empty
 * string means no role. When the list gets the focus while `roles` is empty, `missing` is emitted,
 * so that the parent can respond.
 */
import { Component, input, model, output } from '@angular/core';
import { TranslatePipe } from '../../core/ui/translate-pipe';
import { FieldComponent } from '../../shared-ui/field/field-component';
import type { TenantRole } from '../enrolment.records';

@Component({
  selector: 'app-role-field',
  imports: [FieldComponent, TranslatePipe],
  template: `
    <app-field mandatory label="LABELS.ROLE">
      <select #list (focus)="roles().length || missing.emit()" (change)="roleId.set(list.value)">
        <option value="" [selected]="!roleId()">{{ prompt() | translate }}</option>
        @for (role of roles(); track role.id) {
          <option [value]="role.id" [selected]="roleId() === role.id.toString()">
            {{ role.name }}
          </option>
        }
      </select>
    </app-field>
  `,
  styles: ':host { display: block; }',
})
export class RoleFieldComponent {
  readonly roles = input.required<readonly Pick<TenantRole, 'id' | 'name'>[]>();
  /** The first entry, which stands for no role. */
  readonly prompt = input.required<string>();
  /**
   * Held as text, because it is compared with `role.id.toString()`: the role with id 7 shows as
   * selected for '7'.
   */
  readonly roleId = model.required<string>();
  /** The user looks for a role, and there is none to choose. */
  readonly missing = output();
}

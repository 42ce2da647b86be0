/*
 * Draws the partner step and starts its submission. The component keeps no input of its own:
 * fields, roles and the on-behalf choice come from PartnerEntry, so they survive when the step is
 * left and reopened. The labels and the visibility of the fields follow the selected role. Submit
 * leads either to the delegatee step or straight to registering the partner, both through
 * PartnerFlows.
 */
import { Component, computed, inject } from '@angular/core';
import { FormField } from '@angular/forms/signals';
import { AppConstants } from '../../core/constants/app-constants';
import { oneAtATime } from '../../core/helpers/one-at-a-time';
import { TextService } from '../../core/ui/text-service';
import { TranslatePipe } from '../../core/ui/translate-pipe';
import { FieldComponent } from '../../shared-ui/field/field-component';
import { NameFieldsComponent } from '../fields/name-fields-component';
import { ReachFieldsComponent } from '../fields/reach-fields-component';
import { RoleFieldComponent } from '../fields/role-field-component';
import { SiteFieldsComponent } from '../fields/site-fields-component';
import { SwitchRowComponent } from '../../shared-ui/field/switch-row-component';
import { UserNameFieldComponent } from '../fields/user-name-field-component';
import { UserTagsComponent } from '../fields/user-tags-component';
import { PartnerEntry } from './partner-entry';
import { PartnerFlows } from './partner-flows';

/** A field's label with the partner's role before it: "Physician's first name". */
export function roleLabel(texts: TextService, role: string | undefined, key: string): string {
  // The label is translated before it is lowered and set into the pattern, since the pattern takes
  // finished text and not a key. Without a role the label stays as translated, capitals included.
  const label = texts.translate(key);
  return role
    ? texts.translate('LABELS.FIELD_OF_ROLE', { role, label: label.toLowerCase() })
    : label;
}

@Component({
  selector: 'app-partner-step',
  imports: [
    FieldComponent,
    FormField,
    NameFieldsComponent,
    ReachFieldsComponent,
    RoleFieldComponent,
    SiteFieldsComponent,
    SwitchRowComponent,
    TranslatePipe,
    UserNameFieldComponent,
    UserTagsComponent,
  ],
  templateUrl: './partner-step-component.html',
  styleUrl: '../fields/form-styles.scss',
})
export class PartnerStepComponent {
  private readonly flows = inject(PartnerFlows);
  private readonly texts = inject(TextService);
  protected readonly entry = inject(PartnerEntry);

  protected readonly partnerGroupId = AppConstants.partnerGroupId;
  /**
   * This is the form's own value signal, not a copy. When changePartnerRole clears
   * partnerOnbehalf, submit therefore returns to the direct route as well.
   */
  protected readonly isOnBehalf = this.entry.invitePartnerForm.partnerOnbehalf().value;
  /** A picked duplicate shows also when their role is none of those offered. */
  protected readonly showsFields = computed(
    () => !!(this.entry.selectedPartnerRole() ?? this.entry.inviteUserDetails()),
  );
  /**
   * Computed, so that choosing another role renames the fields at once.
   */
  protected readonly labels = computed(() => {
    const role = this.entry.selectedPartnerRole()?.name;
    return {
      firstName: roleLabel(this.texts, role, 'LABELS.FIRST_NAME'),
      lastName: roleLabel(this.texts, role, 'LABELS.LAST_NAME'),
      onBehalf: `${this.texts.translate('LABELS.REGISTER_ON_BEHALF')} ${role}`,
    };
  });

  /**
   * The choice is read at the moment of submitting. Both routes share one oneAtATime wrapper, so
   * they count as the same action.
   */
  protected readonly submit = oneAtATime(() =>
    this.isOnBehalf() ? this.flows.gotToDelegatedStaff() : this.flows.registerUser(),
  );
}

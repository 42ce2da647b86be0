/*
 * Collects the name, contact details and role of a delegated staff member. What is typed lives in
 * the injected PartnerEntry rather than here, and submitting is left to PartnerFlows.
 */
import { Component, computed, inject } from '@angular/core';
import { oneAtATime } from '../../core/helpers/one-at-a-time';
import { TranslatePipe } from '../../core/ui/translate-pipe';
import { NameFieldsComponent } from '../fields/name-fields-component';
import { ReachFieldsComponent } from '../fields/reach-fields-component';
import { RoleFieldComponent } from '../fields/role-field-component';
import { PartnerEntry } from './partner-entry';
import { PartnerFlows } from './partner-flows';

/** The member of a provider's staff who will act for them. */
@Component({
  selector: 'app-delegatee-step',
  imports: [NameFieldsComponent, ReachFieldsComponent, RoleFieldComponent, TranslatePipe],
  templateUrl: './delegatee-step-component.html',
  styleUrl: '../fields/form-styles.scss',
})
export class DelegateeStepComponent {
  private readonly flows = inject(PartnerFlows);
  protected readonly entry = inject(PartnerEntry);

  /**
   * Reduces each role to an id and a name, the name being its displayName.
   */
  protected readonly roles = computed(() =>
    this.entry.delegatedRoles().map(({ id, displayName }) => ({ id, name: displayName })),
  );
  /**
   * Wrapped in oneAtATime so that a second press cannot start another submission alongside the
   * first.
   */
  protected readonly submit = oneAtATime(() => this.flows.delegatedStaffSubmit());
}

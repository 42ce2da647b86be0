/*
 * Holds the state of one partner entry: the current step, the partner's and the delegatee's forms,
 * and the roles offered for each. The selected role id leads to the partner's role, that role to
 * the delegating role, and the delegating role to a query for the roles it may delegate to.
 * PartnerFlows moves the step forward and fills in delegatorId, while stepBack and reset lead
 * back. After a finished submission reset clears everything, and the same instance serves the next
 * partner.
 */
import { Injectable, computed, inject, signal } from '@angular/core';
import { toObservable, toSignal } from '@angular/core/rxjs-interop';
import { form, hidden } from '@angular/forms/signals';
import { BehaviorSubject, catchError, combineLatest, map, of, startWith, switchMap } from 'rxjs';
import { AppConstants } from '../../core/constants/app-constants';
import { RoutePaths } from '../../core/constants/route-paths';
import { PeopleGraphqlService } from '../../core/graphql/people-graphql-service';
import { isSameRecord } from '../../core/helpers/objects';
import { logError } from '../../core/http/log-error';
import { UnsavedInput } from '../../core/unsent/unsaved-input';
import { PatientHandOver } from '../../patients';
import type { DelegatedRole, DuplicateUser, WireId } from '../enrolment.records';
import { emptyPerson, personRules } from '../fields/person-draft';
import { findRole, injectRoles, isPartnerRole } from '../fields/tenant-roles';
import type { PersonForm } from '../flows/known-person';
import type { Identity } from '../flows/same-person';
import type { DelegateeDraft, PartnerDraft } from './partner-requests';

const { allowEnrollmentInitiation, allowDelegation } = AppConstants.privilegeKey;

const emptyDelegatee: DelegateeDraft = { ...emptyPerson, roleId: '' };
/**
 * Serves as starting value, as target of reset and as yardstick of hasUnsavedInput. Its arrays are
 * shared with the form's value, so drafts must be replaced and never changed in place; a pushed
 * site id would otherwise turn up in the next empty form.
 */
const emptyPartner: PartnerDraft = {
  ...emptyDelegatee,
  siteIds: [],
  homeSiteIds: [],
  tags: [],
  companyNursingAgency: '',
  partnerOnbehalf: false,
  sendInvitation: false,
};

/** What the steps of the partner form share. It lives as long as the form. */
@Injectable()
export class PartnerEntry implements PersonForm {
  private readonly people = inject(PeopleGraphqlService);
  private readonly unsaved = inject(UnsavedInput);

  /**
   * Read once at construction. Every page other than the add page counts as the invite page.
   */
  readonly isInvitePage = inject(PatientHandOver).userPage() !== RoutePaths.add;
  /** Set again for the next partner, whose form starts at the top like a step. */
  readonly step = signal<'partner' | 'delegatee' | 'review'>('partner', { equal: () => false });
  readonly inviteUserDetails = signal<DuplicateUser | undefined>(undefined);
  sentLast?: Identity;
  /** The provider's user id, where the clinic knows them already. */
  delegatorId?: WireId;

  readonly invitePartnerForm = form(signal(emptyPartner), (path) => {
    personRules(path);
    // The user name field exists for the user on the invite page only.
    hidden(path.userName, () => !this.isInvitePage);
  });
  readonly fields = this.invitePartnerForm;
  readonly empty = emptyPartner;
  readonly delegatedStaffForm = form(signal(emptyDelegatee), (path) => personRules(path));

  readonly partnerRoles = injectRoles(allowEnrollmentInitiation, isPartnerRole);
  private readonly allowDelegationRoles = injectRoles(allowDelegation);
  readonly selectedPartnerRole = computed(() =>
    findRole(this.partnerRoles(), this.invitePartnerForm.roleId().value()),
  );
  /**
   * Undefined on the add page, without a selected role, or when that role is not among those
   * allowed to delegate. Both enableDelegation and the delegated roles follow from it.
   */
  private readonly delegatingRole = computed(() =>
    this.isInvitePage
      ? findRole(this.allowDelegationRoles(), this.selectedPartnerRole()?.id)
      : undefined,
  );
  readonly enableDelegation = computed(() => !!this.delegatingRole());
  /**
   * Starts with a value because combineLatest waits until each source has emitted. A further next
   * repeats the query for the same role.
   */
  private readonly delegatedRoleRequests = new BehaviorSubject(undefined);
  /**
   * switchMap drops the answer still awaited for an earlier role, so a late reply cannot fill the
   * list with that role's delegates.
   */
  readonly delegatedRoles = toSignal(
    combineLatest([toObservable(this.delegatingRole), this.delegatedRoleRequests]).pipe(
      switchMap(([role]) => (role ? this.rolesDelegatedBy(role.id) : of([]))),
    ),
    { initialValue: [] },
  );

  changePartnerRole(roleId: string): void {
    // One update replaces the whole record, so the new role never stands beside the on-behalf and
    // invitation choices made for the old one.
    this.invitePartnerForm().value.update((partner) => ({
      ...partner,
      roleId,
      partnerOnbehalf: false,
      sendInvitation: false,
    }));
    // Another role delegates to other roles.
    this.delegatedStaffForm.roleId().value.set('');
    // After a failure nobody would be offered to act for the provider.
    if (this.isInvitePage && !this.allowDelegationRoles().length) this.allowDelegationRoles.renew();
  }

  renewDelegatedRoles(): void {
    this.delegatedRoleRequests.next(undefined);
  }

  hasUnsavedInput(): boolean {
    // Covers both forms, whichever step is showing: a name typed for the delegatee still counts
    // after stepping back to the partner.
    return !(
      isSameRecord(this.invitePartnerForm().value(), emptyPartner) &&
      isSameRecord(this.delegatedStaffForm().value(), emptyDelegatee)
    );
  }

  /** False at the first step. */
  stepBack(): boolean {
    // From review the first call leads to delegatee and the second to partner; a third changes
    // nothing and returns false.
    if (this.step() === 'partner') return false;
    this.step.update((step) => (step === 'review' ? 'delegatee' : 'partner'));
    return true;
  }

  /** The user gives the entry up. */
  async cancel(): Promise<void> {
    // The entry itself would count as left, and the form goes on with the next partner.
    const given = { hasUnsavedInput: () => this.hasUnsavedInput() };
    if (await this.unsaved.mayLeave(given)) this.reset();
  }

  reset(): void {
    this.inviteUserDetails.set(undefined);
    this.sentLast = undefined;
    this.delegatorId = undefined;
    // The forms are emptied before the step is set. As the step signal treats no two values as
    // equal, setting 'partner' notifies its readers even when the partner step is already showing.
    this.invitePartnerForm().reset(emptyPartner);
    this.delegatedStaffForm().reset(emptyDelegatee);
    this.step.set('partner');
  }

  /**
   * Emits an empty list first, which removes the previous role's list while the query runs. The
   * error is caught in this inner stream, so the outer one survives, and a later role change or
   * renewal queries again. An answer whose data cannot be read in map ends as an empty list too.
   */
  private rolesDelegatedBy(roleId: WireId) {
    return this.people
      .getDelegatedRolesByRoleId<{ delegatedRole: DelegatedRole }>(Number(roleId))
      .valueChanges.pipe(
        map(({ data }) => data.getSessionTenant.delegatedRoles.map((row) => row.delegatedRole)),
        catchError((error: unknown) => {
          logError(error);
          return of([]);
        }),
        startWith([]),
      );
  }
}

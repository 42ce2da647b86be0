/*
 * Holds the form for a staff member and sends it down one of three paths: an invitation, a sign-up
 * with a password, or an addition without one. Submitting validates the draft, settles any known
 * person, validates again and then freezes the draft into facts from which the requests are built.
 * The component passes itself to the flows as a PersonForm, so they work on the same fields,
 * duplicate details and last sent identity as it does. A finished path resets the form, and any
 * other outcome leaves the input in place.
 */
import { Component, inject, signal } from '@angular/core';
import { FormField, form, hidden, validate } from '@angular/forms/signals';
import { AppConstants } from '../../core/constants/app-constants';
import { RoutePaths } from '../../core/constants/route-paths';
import { storageKeys } from '../../core/constants/storage-keys';
import { isSameRecord } from '../../core/helpers/objects';
import { oneAtATime } from '../../core/helpers/one-at-a-time';
import { TranslatePipe } from '../../core/ui/translate-pipe';
import { PatientHandOver } from '../../patients';
import { EyeButtonComponent } from '../../shared-ui/eye-button/eye-button-component';
import { FieldComponent } from '../../shared-ui/field/field-component';
import { TrimSpacesDirective } from '../../shared-ui/field/trim-spaces-directive';
import type { DuplicateUser } from '../enrolment.records';
import { NameFieldsComponent } from '../fields/name-fields-component';
import { personRules, withPicked } from '../fields/person-draft';
import { ReachFieldsComponent } from '../fields/reach-fields-component';
import { RoleFieldComponent } from '../fields/role-field-component';
import { SiteFieldsComponent } from '../fields/site-fields-component';
import { SwitchRowComponent } from '../../shared-ui/field/switch-row-component';
import { findRole, injectRoles, isPartnerRole } from '../fields/tenant-roles';
import { UserNameFieldComponent } from '../fields/user-name-field-component';
import { UserTagsComponent } from '../fields/user-tags-component';
import { AddFlow } from '../flows/add-flow';
import { EnrolmentDialogs } from '../flows/enrolment-dialogs';
import { EnrolmentSettings } from '../flows/enrolment-settings';
import { InviteUserService } from '../flows/invite-user-service';
import { KnownPerson, PersonForm, beginSending } from '../flows/known-person';
import type { Identity } from '../flows/same-person';
import { StaffDraft, emptyStaff, missingOfStaff, passwordValidator } from './staff-draft';
import { StaffFacts, staffChecks, staffInvitee, virtualStaff } from './staff-requests';
import { StaffSignUp } from './staff-sign-up';

/** Adds a colleague, with or without a password, or invites one. */
@Component({
  selector: 'app-invite-staff',
  imports: [
    EyeButtonComponent,
    FieldComponent,
    FormField,
    NameFieldsComponent,
    ReachFieldsComponent,
    RoleFieldComponent,
    SiteFieldsComponent,
    SwitchRowComponent,
    TranslatePipe,
    TrimSpacesDirective,
    UserNameFieldComponent,
    UserTagsComponent,
  ],
  templateUrl: './invite-staff-component.html',
  styleUrl: '../fields/form-styles.scss',
})
export class InviteStaffComponent implements PersonForm {
  private readonly addFlow = inject(AddFlow);
  private readonly inviting = inject(InviteUserService);
  private readonly known = inject(KnownPerson);
  private readonly accounts = inject(StaffSignUp);
  private readonly dialogs = inject(EnrolmentDialogs);
  protected readonly settings = inject(EnrolmentSettings);

  /**
   * Read once at creation, so the path stays the same for the life of the component.
   */
  protected readonly isInvitePage = inject(PatientHandOver).userPage() !== RoutePaths.add;
  protected readonly staffGroupId = AppConstants.staffGroupId;
  /**
   * Partner roles are filtered out here, so findRole cannot return one on submit either.
   */
  protected readonly staffRoles = injectRoles(
    AppConstants.privilegeKey.allowEnrollmentInitiation,
    (role) => !isPartnerRole(role),
  );
  protected readonly showEye = signal(false);

  /** The identity service has a rule for passwords; the clinic's own sign-in has none. */
  private readonly usesOkta = !!localStorage.getItem(storageKeys.oktaTokenStorage);
  readonly inviteUserDetails = signal<DuplicateUser | undefined>(undefined);
  sentLast?: Identity;

  /**
   * Field order matters: settings has to be injected before firstSiteIds runs, and this baseline
   * has to exist before the draft starts from it.
   */
  private untouched = emptyStaff(this.firstSiteIds());
  private readonly staff = signal<StaffDraft>(this.untouched);
  protected readonly inviteStaffForm = form(this.staff, (path) => {
    personRules(path);
    // Only adding without a password hides the user name. Invitations show it whatever
    // createPassword says.
    hidden(path.userName, () => !this.isInvitePage && !this.staff().createPassword);
    // An empty password passes here and is left to the list of missing fields. The rule reads the
    // whole draft, so editing a name can make an unchanged password invalid.
    validate(path.password, ({ value }) =>
      this.usesOkta && value() && !passwordValidator(this.staff())
        ? { kind: 'pattern', message: 'VALIDATION_MESSAGES.PASSWORD_REQUIREMENTS' }
        : null,
    );
  });

  /**
   * Public, like empty and sentLast, because the flows receive this component and not the form
   * alone.
   */
  readonly fields = this.inviteStaffForm;
  readonly empty = emptyStaff([]);

  protected readonly registerUser = oneAtATime(async () => {
    // Settling comes after the first validation, so it is not started for an incomplete draft. A
    // falsy outcome stops the submit.
    if (!this.validateStaff() || !(await this.known.settle(this))) return;
    // Read only now, since settling may have changed the draft.
    const staff = this.staff();
    const role = findRole(this.staffRoles(), staff.roleId);
    // What the last one's record had filled in may be missing now.
    if (!this.validateStaff() || !role) return;
    const appName = this.settings.appName(staff);
    // Later edits put a new object into the signal, so these facts keep describing what was
    // submitted.
    const facts = { staff, role, appName, clinic: this.settings.clinic() };
    await (this.isInvitePage ? this.inviteStaff(facts) : this.addStaff(facts));
  });

  hasUnsavedInput(): boolean {
    // Measured against the starting draft, not an empty one: a site filled in beforehand does not
    // count as input.
    return !isSameRecord(this.staff(), this.untouched);
  }

  protected toggleCreatePassword(createPassword: boolean): void {
    // Both passwords are cleared in either direction, so a password typed earlier does not stay in
    // the draft after the switch is turned off.
    this.staff.update((staff) => ({ ...staff, createPassword, password: '', confirmPassword: '' }));
  }

  private validateStaff(): boolean {
    const missing = missingOfStaff(this.staff(), {
      site: this.settings.isMultiSite(),
      staffId: this.settings.isStaffIdMandatory(),
      strongPassword: this.usesOkta,
    });
    return this.dialogs.accepts(this.inviteStaffForm, missing);
  }

  private async addStaff(facts: StaffFacts): Promise<void> {
    // With a password the account is signed up only after the checks are confirmed; a refusal
    // there short-circuits and nothing is sent. Without one, the add flow gets the checks and the
    // request together.
    const isAdded = facts.staff.createPassword
      ? (await this.addFlow.confirm(staffChecks(facts))) && (await this.signUp(facts))
      : await this.addFlow.add(this, staffChecks(facts), virtualStaff(facts));
    if (isAdded) this.reset();
  }

  private signUp(facts: StaffFacts): Promise<boolean> {
    // Set before the request goes out, so it is still there when the sign-up fails.
    this.sentLast = beginSending(this);
    return this.accounts.signUp(facts);
  }

  private async inviteStaff(facts: StaffFacts): Promise<void> {
    const { isFinished, picked } = await this.inviting.invite(this, staffInvitee(facts));
    if (isFinished) this.reset();
    // The picked person replaces what was typed. Their staff id and zip code are set even when
    // absent, as empty strings, so that the old entries do not end up on somebody else's record.
    if (picked) {
      this.staff.update((staff) => ({
        ...withPicked(staff, picked),
        staffId: picked.mrnForStaff ?? '',
        zipCode: picked.zip ?? '',
      }));
    }
  }

  private reset(): void {
    this.inviteUserDetails.set(undefined);
    this.sentLast = undefined;
    this.showEye.set(false);
    // The baseline is renewed together with the form and is the very same object, so
    // hasUnsavedInput starts afresh. The sites are worked out again, not copied from the last
    // draft.
    this.untouched = emptyStaff(this.firstSiteIds());
    this.inviteStaffForm().reset(this.untouched);
  }

  /** Without sites the clinic itself stands for one. */
  private firstSiteIds(): number[] {
    if (!this.settings.isMultiSite()) return [Number(this.settings.user()?.tenantId)];
    const sites = this.settings.mySites();
    // A single site is chosen in advance: one with id '7' gives [7]. With two or more, or none,
    // the list is empty and the choice is left to the user.
    return sites.length === 1 ? sites.map(({ id }) => Number(id)) : [];
  }
}

import { Injectable, computed, effect, inject, signal, untracked } from '@angular/core';
import { disabled, pattern, form as signalForm, validate } from '@angular/forms/signals';
import { AppConstants } from '../../../core/constants/app-constants';
import { ConfigKeys } from '../../../core/constants/config-keys';
import { changedFields, mergeRecord, whatArrived } from '../../../core/helpers/merge-record';
import { pick } from '../../../core/helpers/pick';
import { requireText } from '../../../core/helpers/validators';
import { TenantSettings } from '../../../core/state/tenant-settings';
import { VisitPermissionService } from '../../../schedule-center';
import { errorText } from '../../../shared-ui/field/field-error';
import { momentAt } from '../../timing/span';
import {
  type ErrorField,
  type FormErrors,
  type SectionId,
  type VisitAction,
  blockingFields,
  dateAndFileFields,
  formErrors,
} from '../rules/form-errors';
import { onRevisedChange } from '../rules/series';
import { withStatusOfStaffing } from '../rules/statuses';
import {
  type StoredVisit,
  type VisitContext,
  type VisitForm,
  type VisitSettings,
  newVisitForm,
  staffIdsOf,
} from '../rules/visit-form';
import { inputRules, inputRulesOf } from '../rules/user-changes';
import { fieldLocks, visitRights } from '../rules/visit-rights';
import { VisitAttachments } from './visit-attachments';

export type FormChange = (form: VisitForm, context: VisitContext) => VisitForm;

/** The form of one visit page, and all that follows from it. */
@Injectable()
export class VisitStore {
  private readonly attachments = inject(VisitAttachments);
  private readonly permissions = inject(VisitPermissionService);
  private readonly tenant = inject(TenantSettings);

  private readonly now = signal(Date.now());
  private readonly model = signal(newVisitForm(momentAt(this.now())));
  /** The form as it would stand without the user. */
  private readonly untouched = signal(this.model());
  private readonly storedVisit = signal<StoredVisit | undefined>(undefined);
  private readonly lastAction = signal<VisitAction | undefined>(undefined);
  private readonly touched = signal<readonly ErrorField[]>([]);
  private readonly closedSections = signal<readonly SectionId[]>(['additional-details-accordion']);

  /** Required fields don't come and go under the user's hands. */
  private readonly enableTherapyFields = this.tenant.isEnableConfig(
    ConfigKeys.visitEnableTherapyFields,
  );

  /** The instant of the hour that was tapped in the calendar; NaN without one. */
  tappedAt = NaN;

  /** The form as it was last sent, unless the server has refused it. */
  sent?: VisitForm;

  readonly form = this.model.asReadonly();
  readonly stored = this.storedVisit.asReadonly();
  /** Where saving would undo what others have changed since the form was filled. */
  readonly undone = computed(() => {
    const latest = this.stored()?.form;
    return latest ? mergeRecord(this.untouched(), this.form(), latest, inputRules).undone : [];
  });
  readonly hasChanges = computed(
    () => changedFields(this.untouched(), this.form(), inputRules).length > 0,
  );

  readonly settings = computed<VisitSettings>(() => {
    const isOn = (key: string) => this.tenant.isEnableConfig(key);
    const mileage = isOn(ConfigKeys.visitEnableTotalMileageField);
    const driveTime = isOn(ConfigKeys.visitEnableDriveTimeField);
    return {
      enableTherapyFields: this.enableTherapyFields,
      enableTotalMileageField: mileage,
      enableDriveTimeField: driveTime,
      requireTotalMileageField: mileage && isOn(ConfigKeys.visitRequireTotalMileageField),
      requireDriveTimeField: driveTime && isOn(ConfigKeys.visitRequireDriveTimeField),
    };
  });

  readonly context = computed<VisitContext>(() => ({
    stored: this.stored(),
    settings: this.settings(),
    now: this.now(),
  }));

  readonly rights = computed(() =>
    visitRights(
      this.permissions.getCreateVisitContext({
        visitData: this.stored()?.record,
        staffIds: staffIdsOf(this.form()),
      }),
      this.permissions.mayEditCompletedVisits(),
    ),
  );

  readonly locks = computed(() => fieldLocks(this.rights(), this.context()));

  readonly errors = computed<FormErrors>(() => ({
    ...formErrors(this.form(), this.context(), this.attachments.error()),
    ...this.typingErrors(),
  }));

  /** Errors show once a field was touched, or once they have kept the last action from running. */
  readonly shownErrors = computed<FormErrors>(() => {
    const action = this.lastAction();
    const blocking = action ? blockingFields(action, this.errors(), this.rights()) : [];
    const due: readonly string[] = [...dateAndFileFields, ...this.touched(), ...blocking];
    return Object.fromEntries(Object.entries(this.errors()).filter(([name]) => due.includes(name)));
  });

  /** For the fields that are typed in. All others change through `change`. */
  readonly createVisitForm = signalForm(this.model, (path) => {
    const details = [
      ...[path.phoneNumber, path.visitAddress, path.visitTitle, path.visitDetails],
      ...[path.organization, path.patientReasonForCancel, path.additionalDetails],
    ];
    for (const field of details) disabled(field, { when: () => this.locks().details });
    for (const field of [path.staffReasonForCancel, path.totalMileage]) {
      disabled(field, { when: () => this.locks().operational });
    }
    validate(path.visitTitle, requireText());
    pattern(path.phoneNumber, AppConstants.validationPattern.phoneNumberPattern, {
      message: 'VALIDATION_MESSAGES.VISIT_PHONE_DIGITS',
    });
  });
  private readonly typingErrors = computed<FormErrors>(() =>
    Object.fromEntries(
      this.createVisitForm()
        .errorSummary()
        .map((error) => [error.fieldTree().keyInParent(), errorText([error], {})]),
    ),
  );

  /** The day with which a new visit began. */
  get openedOn(): string {
    return this.untouched().startDate;
  }

  constructor() {
    // The one typed field that can split a series.
    effect(() => {
      this.createVisitForm.organization().value();
      untracked(() => this.change());
    });
  }

  /** A visit that is loaded again, such as one that has just begun, keeps what the user changed. */
  start(form: VisitForm, stored?: StoredVisit): void {
    const arrived = this.sent && whatArrived(this.sent, form, inputRules);
    this.untouched.update((before) => ({ ...before, ...arrived }));
    const rules = inputRulesOf(this.stored());
    const { record, undone } = mergeRecord(this.untouched(), this.form(), form, rules);
    const lastDay = this.stored()?.form.seriesEndDate;
    this.now.set(Date.now());
    this.storedVisit.set(stored);
    this.untouched.set({ ...form, ...pick(this.untouched(), ...undone) });
    this.model.set(withLatestEnd(record, lastDay, form.seriesEndDate));
    this.lastAction.set(undefined);
    this.touched.set([]);
  }

  /** The user has read what saving undoes, and wants it. */
  overrule(): void {
    const latest = this.stored()?.form;
    if (latest && this.undone().length) this.untouched.set(latest);
  }

  /** Without a rule it only catches up with the clock. */
  change(rule: FormChange = (form) => form): void {
    this.now.set(Date.now());
    this.model.update((before) => this.changed(before, rule));
  }

  /** For what the app fills in by itself. */
  fill(rule: FormChange): void {
    this.change(rule);
    this.untouched.update((before) => this.changed(before, rule));
  }

  dropChanges(): void {
    this.sent = undefined;
    this.model.set(this.untouched());
  }

  set(values: Partial<VisitForm>): void {
    this.change((form) => ({ ...form, ...values }));
  }

  touch(...fields: ErrorField[]): void {
    this.touched.update((before) => [...new Set([...before, ...fields])]);
  }

  /** Another action needs other fields, so the errors of the last one go. */
  noteAction(action: VisitAction): void {
    if (action !== (this.lastAction() ?? action)) this.touched.set([]);
    this.lastAction.set(action);
    this.change();
  }

  isOpen(section: SectionId): boolean {
    return !this.closedSections().includes(section);
  }

  setOpen(section: SectionId, isOpen: boolean): void {
    const others = this.closedSections().filter((each) => each !== section);
    this.closedSections.set(isOpen ? others : [...others, section]);
  }

  private changed(before: VisitForm, rule: FormChange): VisitForm {
    const context = this.context();
    const form = withStatusOfStaffing(rule(before, context), before, context);
    return onRevisedChange(form, context);
  }
}

/** A new half whose last day the user has not picked ends when the series does now. */
function withLatestEnd(form: VisitForm, before: string | undefined, until: string): VisitForm {
  const { revised } = form;
  if (revised?.until !== before || !revised || until < revised.startDate) return form;
  return { ...form, revised: { ...revised, until } };
}

/*
 * Runs a dialog that answers with a GroupChoice, or with nothing when it is closed without one.
 * Saving takes one of two paths: a single checkbox joins a group or stays alone, or a new named
 * group is made with a number of checkboxes. Input that can't be accepted leaves the dialog open.
 */
import { Component, inject, input, linkedSignal, signal } from '@angular/core';
import { FormField, form, validate } from '@angular/forms/signals';
import { IonContent } from '@ionic/angular/ion-content';
import { Failures } from '../../core/ui/failures';
import { Modals } from '../../core/ui/modals';
import { TranslatePipe } from '../../core/ui/translate-pipe';
import { FieldComponent } from '../../shared-ui/field/field-component';

/** The checkboxes to place: whether each has a label, and their group, if any. */
export interface GroupChoice {
  /**
   * Empty when the checkbox belongs to no group.
   */
  groupName: string;
  /**
   * One entry for each checkbox, so its length is also their number.
   */
  labels: boolean[];
}

/** Makes a group of checkboxes, or puts one more checkbox into a group. */
@Component({
  selector: 'app-checkbox-group',
  imports: [FieldComponent, FormField, IonContent, TranslatePipe],
  templateUrl: './checkbox-group-component.html',
  styleUrl: './checkbox-group-component.scss',
})
export class CheckboxGroupComponent {
  readonly firstView = input.required<'newGroup' | 'groups' | 'addToExisting'>();
  readonly groupNames = input.required<readonly string[]>();
  /** Of the one checkbox that may join a group. */
  readonly checkboxLabel = input(true);
  readonly multipleCheckBoxAllowed = input(false);

  private readonly failures = inject(Failures);
  private readonly modals = inject(Modals);

  /**
   * Can be changed within the dialog, and starts anew if the input changes.
   */
  protected readonly view = linkedSignal(this.firstView);
  protected readonly showGroup = signal(false);
  /**
   * Preselects the group only if there is exactly one: ['A'] gives 'A', while ['A', 'B'] gives
   * undefined and leaves the choice to the user.
   */
  protected readonly newCheckboxItem = linkedSignal(() => {
    const [first, second] = this.groupNames();
    return second === undefined ? first : undefined;
  });
  /**
   * A name of nothing but spaces counts as missing.
   */
  protected readonly newGroup = form(signal({ groupName: '' }), (path) =>
    validate(path.groupName, ({ value }) =>
      value().trim() ? undefined : { kind: 'required', message: 'MESSAGES.GROUP_NAME_REQUIRED' },
    ),
  );
  /**
   * By default one checkbox with a label and none without; where several are allowed, one of each.
   */
  protected readonly counters = [
    { id: 'withlabel', label: 'LABELS.CHECKBOX_WITH_LABEL', hasLabel: true, count: signal(1) },
    {
      id: 'withoutlabel',
      label: 'LABELS.CHECKBOX_WITHOUT_LABEL',
      hasLabel: false,
      count: linkedSignal((): number => (this.multipleCheckBoxAllowed() ? 1 : 0)),
    },
  ];

  protected save(): void {
    if (this.view() === 'addToExisting') {
      // An empty name means no group was wanted, whereas undefined means that one was wanted but
      // not chosen. Only the latter is refused.
      const groupName = this.showGroup() ? this.newCheckboxItem() : '';
      if (groupName === undefined) {
        return this.failures.show('VALIDATION_MESSAGES.CHOOSE_CHECKBOX_GROUP');
      }
      return this.close({ groupName, labels: [this.checkboxLabel()] });
    }
    const { groupName } = this.newGroup().value();
    if (this.groupNames().includes(groupName)) {
      return this.failures.show('VALIDATION_MESSAGES.GROUP_NAME_EXISTS');
    }
    // Marks the name as touched before the check, so that its error can show even if the user
    // never entered the field.
    this.newGroup().markAsTouched();
    if (this.newGroup().invalid()) return;
    // Counts of 2 with and 1 without a label give [true, true, false].
    const labels = this.counters.flatMap(({ count, hasLabel }) =>
      Array<boolean>(count()).fill(hasLabel),
    );
    this.close({ groupName, labels });
  }

  protected close(choice?: GroupChoice): void {
    void this.modals.close(choice);
  }
}

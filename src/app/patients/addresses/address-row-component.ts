/*
 * Draws one address and, while `isUpdate` is set, a form for it. The form works on its own copy in
 * `updateParams`, so typing never changes the address itself. The row sends nothing to the server:
 * it emits the edit, a removal or a given-up edit, and its list acts on them. The list in turn
 * asks `hasUnsavedInput` before it gives the row another address.
 */
import {
  Component,
  afterRenderEffect,
  computed,
  inject,
  input,
  output,
  signal,
  viewChild,
} from '@angular/core';
import { FormField, form, validate } from '@angular/forms/signals';
import { isSameRecord } from '../../core/helpers/objects';
import { requireText } from '../../core/helpers/validators';
import { TextService } from '../../core/ui/text-service';
import { TranslatePipe } from '../../core/ui/translate-pipe';
import { FieldComponent } from '../../shared-ui/field/field-component';
import { FactListComponent } from '../../shared-ui/fact-list/fact-list-component';
import {
  AddressEdit,
  PatientAddressRecord,
  addressCategories,
  addressFacts,
  addressLines,
  addressSummary,
  categoryOf,
  toEdit,
} from './address-rules';

/** One address, which unfolds. It keeps what was typed until its list takes it away. */
@Component({
  selector: 'app-address-row',
  imports: [FactListComponent, FieldComponent, FormField, TranslatePipe],
  templateUrl: './address-row-component.html',
  styleUrl: './address-row-component.scss',
})
export class AddressRowComponent {
  readonly address = input.required<PatientAddressRecord>();
  readonly isEditable = input(false);
  readonly update = output<Record<'loaded' | 'input', AddressEdit>>();
  readonly remove = output();
  readonly givenUp = output();

  private readonly texts = inject(TextService);
  private readonly firstField = viewChild(FieldComponent);

  protected readonly categories = addressCategories;
  protected readonly lines = addressLines;
  protected readonly category = computed(() => categoryOf(this.address()));
  protected readonly summary = computed(() => addressSummary(this.address()));
  protected readonly facts = computed(() =>
    addressFacts(this.address(), this.texts.translate(this.category().label)),
  );

  protected readonly isUpdate = signal(false);
  private readonly loaded = computed(() => toEdit(this.address()));
  /**
   * Starts with empty lines and the fallback category, since a required input can't be read yet
   * while fields are being set up. `toggleEdit` fills in the real address.
   */
  private readonly updateParams = signal(toEdit({ id: '' }));
  protected readonly form = form(this.updateParams, (path) => validate(path.line1, requireText()));

  /**
   * `firstField` is undefined while no field is drawn. When the form opens it changes, and the
   * effect runs after rendering, when there is an element to focus.
   */
  constructor() {
    // "Edit" stands at the end of an address, and a phone would show the end of the form.
    afterRenderEffect(() => this.firstField()?.focus());
  }

  /**
   * A form that is open but equal to its address doesn't count, so the list may replace such a
   * row.
   */
  hasUnsavedInput(): boolean {
    return this.isUpdate() && !isSameRecord(this.updateParams(), this.loaded());
  }

  protected toggleEdit(): void {
    // Done on opening and on closing alike: opening fills the form from the address as it is now,
    // and closing drops what was typed.
    this.form().reset(this.loaded());
    this.isUpdate.update((isUpdate) => !isUpdate);
    // Emitted once `isUpdate` is false, so a listener that asks for unsaved input already gets the
    // answer that there is none.
    if (!this.isUpdate()) this.givenUp.emit();
  }

  protected submit(event: Event): void {
    // Keeps the browser from submitting the form itself, which would load the page again.
    event.preventDefault();
    if (this.isUpdate()) this.update.emit({ loaded: this.loaded(), input: this.updateParams() });
  }
}

/*
 * Keeps the marks in a signal of its own, which starts from the ids passed in and starts over when
 * those change. A tap adds or removes one id there; Done closes the popover with the marked ids,
 * Cancel with none at all.
 */
import { Component, inject, input, linkedSignal } from '@angular/core';
import { IonIcon } from '@ionic/angular/ion-icon';
import { ChatThreadTypeOptions } from '../../core/constants/chat-enumerations';
import { Modals } from '../../core/ui/modals';
import { TranslatePipe } from '../../core/ui/translate-pipe';

/** Kinds of thread in a popover, which closes with the ids of the chosen ones. */
@Component({
  selector: 'app-thread-type-menu',
  imports: [IonIcon, TranslatePipe],
  template: `
    @for (type of types; track type.id) {
      <button
        type="button"
        [attr.aria-pressed]="marked().includes(type.id)"
        (click)="mark(type.id)"
      >
        <span>{{ type.label }}</span>
        @if (marked().includes(type.id)) {
          <ion-icon name="checkmark" aria-hidden="true" />
        }
      </button>
    }
    <div class="buttons">
      <button type="button" (click)="close()">{{ 'BUTTONS.CANCEL' | translate }}</button>
      <button type="button" class="main" (click)="done()">{{ 'BUTTONS.DONE' | translate }}</button>
    </div>
  `,
})
export class ThreadTypeMenuComponent {
  readonly selected = input.required<readonly number[]>();

  private readonly modals = inject(Modals);

  protected readonly types = ChatThreadTypeOptions;
  protected readonly marked = linkedSignal(() => this.selected());

  protected mark(id: number): void {
    // Builds a new array each time, since a signal takes a changed array for the same value.
    this.marked.update((ids) =>
      ids.includes(id) ? ids.filter((one) => one !== id) : [...ids, id],
    );
  }

  protected done(): void {
    const marked = this.marked();
    // Going through `types` gives the ids in the menu's order, whatever the order of the taps, and
    // drops those that the menu does not offer.
    this.close(this.types.map(({ id }) => id).filter((id) => marked.includes(id)));
  }

  protected close(ids?: readonly number[]): void {
    // Cancel passes undefined, while Done without marks passes an empty array, so the opener can
    // tell them apart.
    void this.modals.closePopover(ids);
  }
}

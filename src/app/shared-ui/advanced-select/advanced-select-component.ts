/*
 * Gives each option an entry with its own mark, narrows the entries by the search text and closes
 * the modal with the result. With several choices a tap changes just the entry's signal, and
 * `done` copies the marks into new records. With `singleSelect` the first tap closes at once, and
 * `closeWith` writes the marks onto the caller's options. Both ways end in `close`, where missing
 * data stands for leaving without an answer.
 */
import { Component, computed, inject, input, signal } from '@angular/core';
import { IonContent } from '@ionic/angular/ion-content';
import { IonIcon } from '@ionic/angular/ion-icon';
import { addIcons } from 'ionicons';
import { informationCircle } from 'ionicons/icons';
import { Modals } from '../../core/ui/modals';
import { TranslatePipe } from '../../core/ui/translate-pipe';
import { HeaderPlainComponent } from '../header/header-plain-component';
import { NearEndDirective } from '../long-list/near-end-directive';
import { RowWindow } from '../long-list/row-window';
import {
  AdvancedSelectOption,
  SelectEntry,
  findEntries,
  markOnly,
  toEntries,
  toSelectedData,
} from './select-entries';

/** The footer buttons of several-choice; a missing one does not show. */
export interface AdvancedSelectButtons {
  selectAll?: boolean;
  clearAll?: boolean;
  done?: boolean;
}

/** A modal in which the user chooses one or several of a list. `AdvancedSelect` opens it. */
@Component({
  selector: 'app-advanced-select',
  imports: [HeaderPlainComponent, IonContent, IonIcon, NearEndDirective, TranslatePipe],
  templateUrl: './advanced-select-component.html',
  styleUrl: './advanced-select-component.scss',
})
export class AdvancedSelectComponent {
  readonly options = input<readonly AdvancedSelectOption[] | null>();
  /** A finished text. */
  readonly headerTitle = input('');
  readonly showSearch = input(false);
  readonly infoMsg = input('');
  readonly buttons = input<Readonly<AdvancedSelectButtons>>({});
  /** The first choice closes the modal. */
  readonly singleSelect = input(false);
  /** With `singleSelect`: a tap on the row chooses. */
  readonly hideCheckbox = input(false);

  private readonly modals = inject(Modals);

  protected readonly searchText = signal('');
  /**
   * A new `options` value builds new entries, so ticks made until then are lost with the old ones.
   */
  protected readonly entries = computed(() => toEntries(this.options() ?? []));
  protected readonly found = computed(() => findEntries(this.entries(), this.searchText()));
  protected readonly window = new RowWindow(this.found);
  protected readonly hasRowButtons = computed(() => this.singleSelect() && this.hideCheckbox());
  protected readonly hasFooter = computed(() => {
    const { selectAll, clearAll, done } = this.buttons();
    return !this.singleSelect() && !!(selectAll || clearAll || done);
  });
  /**
   * Counts just a strict `true`, over hidden and filtered-out entries too; a mark such as 1 does
   * not count.
   */
  protected readonly isAnySelected = computed(() =>
    this.entries().some(({ selected }) => selected() === true),
  );

  constructor() {
    addIcons({ informationCircle });
  }

  /**
   * Unticking in one-choice closes as well, with an answer in which no option is marked.
   */
  protected tick(entry: SelectEntry, isTicked: boolean): void {
    if (this.singleSelect()) this.closeWith(isTicked ? entry.option : undefined);
    else entry.selected.set(isTicked);
  }

  /**
   * `chosen` must be the very object from `options`, since `markOnly` compares by identity; a copy
   * would leave all unmarked.
   */
  protected closeWith(chosen?: AdvancedSelectOption): void {
    this.close(markOnly(this.options() ?? [], chosen));
  }

  /** The hidden ones and those that the search leaves out too. */
  protected markAll(selected: boolean): void {
    for (const entry of this.entries()) entry.selected.set(selected);
  }

  protected done(): void {
    const entries = this.entries();
    // Without options the modal closes as if the user had left, not with an empty answer.
    this.close(entries.length > 0 ? toSelectedData(entries) : undefined);
  }

  protected close(selectedData?: readonly AdvancedSelectOption[]): void {
    // An empty array is truthy and still goes out as `selectedData`; undefined alone closes
    // without data.
    void this.modals.close(selectedData && { selectedData });
  }
}

import { Component, input, model, output } from '@angular/core';
import { IonContent } from '@ionic/angular/ion-content';
import { IonIcon } from '@ionic/angular/ion-icon';
import { TranslatePipe } from '../../core/ui/translate-pipe';
import { HeaderPlainComponent } from '../../shared-ui/header/header-plain-component';
import { ListStateComponent, ShownList } from '../../shared-ui/paged-list/list-state-component';

export interface PickerButtons {
  selectAll?: boolean;
  clearAll?: boolean;
  done?: boolean;
}

type RowTest<Row> = (row: Row) => boolean;

const never = () => false;

/**
 * The screen of every picker of the schedule: header, search, rows and buttons. What a tap chooses
 * and when the modal closes is up to the component around it. Its content goes under the search.
 */
@Component({
  selector: 'app-picker',
  imports: [HeaderPlainComponent, IonContent, IonIcon, ListStateComponent, TranslatePipe],
  templateUrl: './picker-component.html',
  styleUrl: './picker-component.scss',
})
export class PickerComponent<Row> {
  readonly headerTitle = input.required<string>();
  readonly list = input.required<ShownList & { rows: () => readonly Row[] }>();
  readonly nameOf = input.required<(row: Row) => string>();
  readonly isChosen = input<RowTest<Row>>(never);
  /** Greyed out, as when no more may be chosen. */
  readonly isLocked = input<RowTest<Row>>(never);
  readonly isEmphasised = input<RowTest<Row>>(never);
  /** Rows with check boxes, and "select all" and "clear all" in place of "reset". */
  readonly multiple = input(false);
  /** Without them there is no footer. */
  readonly buttons = input<PickerButtons>();
  readonly hasChoice = input(false);
  /** The element id of a row, before its index. */
  readonly rowId = input('item-');
  readonly searchText = model('');

  readonly searched = output<string>();
  /** The search field has been emptied by then. */
  readonly searchReset = output();
  readonly tapped = output<Row>();
  readonly markedAll = output<boolean>();
  /** Empties the search field too. */
  readonly choiceReset = output();
  readonly done = output();
  readonly closed = output();

  protected rows(): readonly Row[] {
    return this.list().rows() as readonly Row[];
  }

  protected search(event: Event): void {
    event.preventDefault();
    this.searched.emit(this.searchText());
  }
}

/*
 * Shows the rows of a paged list in one of two layouts and passes a tapped row to the parent. The
 * heading component switches the layout through a signal, while the rows stay in the PagedList
 * that the parent supplies. With no rows neither layout is drawn, and the list state component
 * below them, which is always there, gets the message to show.
 */
import { Component, input, output, signal } from '@angular/core';
import { DataGridComponent } from '../../shared-ui/data-grid/data-grid-component';
import { DataListComponent } from '../../shared-ui/data-list/data-list-component';
import type { DataListExtraData } from '../../shared-ui/data-list/data-list-extra-data';
import { ListStateComponent } from '../../shared-ui/paged-list/list-state-component';
import { PagedList } from '../../shared-ui/paged-list/paged-list';
import { SelectListGridComponent } from '../../shared-ui/select-list-grid/select-list-grid-component';
import { ShowMessageComponent } from '../../shared-ui/show-message/show-message-component';

/** A searched list under its heading, as rows or as tiles. */
@Component({
  selector: 'app-list-or-grid',
  imports: [
    DataGridComponent,
    DataListComponent,
    ListStateComponent,
    SelectListGridComponent,
    ShowMessageComponent,
  ],
  template: `
    @let rows = list().rows();
    <app-select-list-grid
      [subHead]="subHead()"
      [showIcons]="rows.length"
      (viewType)="isList.set($event)"
    />
    @if (rows.length > 0 && isList()) {
      <app-data-list
        [listData]="rows"
        [extraData]="extraData()"
        (itemBtnClick)="opened.emit($event.item)"
      />
    } @else if (rows.length > 0) {
      <app-data-grid
        [gridData]="rows"
        [extraData]="extraData()"
        (itemBtnClick)="opened.emit($event.item)"
      />
    }
    <app-list-state [list]="list()">
      <app-show-message [messageData]="extraData()" />
    </app-list-state>
  `,
  styles: ':host { display: block; }',
})
export class ListOrGridComponent<Row extends object> {
  /**
   * The template reads the rows from this list on each change; no copy is kept here.
   */
  readonly list = input.required<PagedList<Row, string>>();
  readonly subHead = input.required<string>();
  /**
   * Serves both layouts and also the message, so it has to suit all three.
   */
  readonly extraData = input.required<DataListExtraData>();
  /**
   * Gives the parent the bare row, taken out of the event of whichever layout was tapped.
   */
  readonly opened = output<Row>();

  /**
   * Starts with rows for each new instance. The choice outlasts an empty result, because the
   * signal belongs to this component and not to the layouts that come and go.
   */
  protected readonly isList = signal(true);
}

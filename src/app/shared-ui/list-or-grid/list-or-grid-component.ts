/*
 * Puts a heading with a view switch above a paged list and draws its rows either as a list or as a
 * grid. The rows come from `list`, the choice from the switch by way of `isList`, and clicks in
 * both views leave through the same output. With no rows neither view is drawn, while the list
 * state stays in place and carries the message.
 */
import { Component, input, output, signal } from '@angular/core';
import { DataGridComponent } from '../data-grid/data-grid-component';
import { DataListComponent } from '../data-list/data-list-component';
import type { DataListEvent, DataListExtraData } from '../data-list/data-list-extra-data';
import { ListStateComponent } from '../paged-list/list-state-component';
import { PagedList } from '../paged-list/paged-list';
import { SelectListGridComponent } from '../select-list-grid/select-list-grid-component';
import { ShowMessageComponent } from '../show-message/show-message-component';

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
        (itemBtnClick)="itemBtnClick.emit($event)"
      />
    } @else if (rows.length > 0) {
      <app-data-grid
        [gridData]="rows"
        [extraData]="extraData()"
        (itemBtnClick)="itemBtnClick.emit($event)"
      />
    }
    <app-list-state [list]="list()">
      <app-show-message [messageData]="extraData()" />
    </app-list-state>
  `,
  styles: ':host { display: block; }',
})
export class ListOrGridComponent<Row extends object, Query> {
  readonly list = input.required<PagedList<Row, Query>>();
  readonly subHead = input.required<string>();
  /**
   * Shared by the rows, the tiles and the message, so a change here affects all three.
   */
  readonly extraData = input.required<DataListExtraData>();
  readonly itemBtnClick = output<DataListEvent<Row>>();

  /**
   * Rows come first. The choice lives in this component alone and is lost when it is destroyed.
   */
  protected readonly isList = signal(true);
}

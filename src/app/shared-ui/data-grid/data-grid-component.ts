import { Component, computed, input, output } from '@angular/core';
import { AppConstants } from '../../core/constants/app-constants';
import { isPresent } from '../../core/helpers/blank';
import { plainText } from '../../core/helpers/plain-text';
import { TranslatePipe } from '../../core/ui/translate-pipe';
import type { DataListEvent, DataListExtraData } from '../data-list/data-list-extra-data';
import type { DeliveryRecord } from '../data-list/row-records';
import { identityOf } from '../list-identity/identity-of';
import { NearEndDirective } from '../long-list/near-end-directive';
import { RowWindow } from '../long-list/row-window';
import { ShortDateTimeDirective } from '../pipes/short-date-time';
import { ShowMessageComponent } from '../show-message/show-message-component';

/** What a tile shows of a record. */
interface TileRecord extends Pick<DeliveryRecord, 'courierTicketNumber' | 'courierDateTime'> {
  displayLabel?: string | null;
  isRead?: boolean;
}

/** The rows of a data list as tiles. */
@Component({
  selector: 'app-data-grid',
  imports: [NearEndDirective, ShortDateTimeDirective, ShowMessageComponent, TranslatePipe],
  templateUrl: './data-grid-component.html',
  styleUrl: './data-grid-component.scss',
})
export class DataGridComponent<Row extends TileRecord> {
  readonly gridData = input<readonly Row[]>();
  readonly extraData = input<DataListExtraData>({});
  readonly itemBtnClick = output<DataListEvent<Row>>();

  protected readonly window = new RowWindow(this.gridData, (row) => this.identity(row));
  protected readonly isDelivery = computed(() => this.extraData().type === AppConstants.delivery);

  protected identity(row: Row): unknown {
    return identityOf(row, this.extraData().trackBy);
  }

  protected label({ displayLabel }: Row): string {
    const name = displayLabel ?? '';
    return this.extraData().type === AppConstants.forms ? plainText(name) : name;
  }

  protected milliseconds({ courierDateTime }: Row): number | undefined {
    return isPresent(courierDateTime) ? Number(courierDateTime) * 1000 : undefined;
  }
}

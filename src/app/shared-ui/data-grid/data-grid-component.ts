/*
 * Shows a page's records as tiles and reports taps on them to the page. Rows and extra data come
 * in as signals, so labels, the delivery look and each row's identity follow what the page handed
 * over last. The type in the extra data decides how a label is read.
 */
import { Component, computed, inject, input, output } from '@angular/core';
import { AppConstants } from '../../core/constants/app-constants';
import { isPresent } from '../../core/helpers/blank';
import { plainText } from '../../core/helpers/plain-text';
import { mayActForSeveral } from '../../core/people/acts-for-several';
import { SharedService } from '../../core/state/shared-service';
import { TranslatePipe } from '../../core/ui/translate-pipe';
import type { DataListEvent, DataListExtraData } from '../data-list/data-list-extra-data';
import type { DeliveryRecord, DocumentRecord, FormRecord } from '../data-list/row-records';
import { identityOf } from '../list-identity/identity-of';
import { NearEndDirective } from '../long-list/near-end-directive';
import { RowWindow } from '../long-list/row-window';
import { ShortDateTimeDirective } from '../pipes/short-date-time';
import { ShowMessageComponent } from '../show-message/show-message-component';

/** What a tile shows of a record. */
interface TileRecord
  extends
    Pick<DeliveryRecord, 'courierTicketNumber' | 'courierDateTime' | 'firstname'>,
    Pick<DocumentRecord, 'document'>,
    Pick<FormRecord, 'caregiver_displayname'> {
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

  /**
   * Worked out once, when the component is made; user data that changes later does not alter it.
   */
  private readonly namesPatients = mayActForSeveral(inject(SharedService).userData());
  /**
   * The callback reads trackBy at each call, so the window may be built before the page's inputs
   * are set.
   */
  protected readonly window = new RowWindow(this.gridData, (row) => this.identity(row));
  protected readonly isDelivery = computed(() => this.extraData().type === AppConstants.delivery);

  protected identity(row: Row): unknown {
    return identityOf(row, this.extraData().trackBy);
  }

  protected label({ displayLabel }: Row): string {
    const name = displayLabel ?? '';
    // A form's name may carry HTML and is reduced to its text; names of other types stay as they
    // came.
    return this.extraData().type === AppConstants.forms ? plainText(name) : name;
  }

  /** Two patients' records have one name. */
  protected patient({ caregiver_displayname: ofForm, document, firstname }: Row) {
    return this.namesPatients && (ofForm || document?.associatePatient || firstname);
  }

  protected milliseconds({ courierDateTime }: Row): number | undefined {
    // Turns epoch seconds, also as text, into milliseconds: '1700000000' gives 1700000000000.
    // Without the check a null would become 0, the start of 1970.
    return isPresent(courierDateTime) ? Number(courierDateTime) * 1000 : undefined;
  }
}

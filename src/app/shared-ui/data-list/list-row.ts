import { AppConstants } from '../../core/constants/app-constants';
import type { DataListExtraData } from './data-list-extra-data';
import { documentRow } from './document-row';
import { OfflineState, formRow } from './form-row';
import type { ListViewer } from './list-viewer';
import { deliveryRow, materialRow } from './plain-rows';
import type { RowView, Translate } from './row-view';

/** All that the rows of one list have in common. */
export interface ListContext extends Pick<DataListExtraData, 'type' | 'formType'> {
  viewer: ListViewer;
  offline: OfflineState;
  translate: Translate;
}

/** Start of the element ids of each kind of row. */
export const rowIds: Readonly<Record<string, string>> = {
  [AppConstants.documents]: 'document-',
  [AppConstants.forms]: 'form-',
  [AppConstants.materials]: 'item-',
  [AppConstants.delivery]: 'delivery-',
};

/** How a record is drawn. Lists of a kind that `rowIds` lacks have no rows. */
export function listRow(row: object, context: ListContext): RowView {
  const { type, formType, viewer, offline, translate } = context;
  switch (type) {
    case AppConstants.documents:
      return documentRow(row, viewer, translate);
    case AppConstants.forms:
      return formRow(row, formType, viewer, offline, translate);
    case AppConstants.materials:
      return materialRow(row, translate);
    default:
      return deliveryRow(row, viewer, translate);
  }
}

/*
 * Shows the data grid with each kind of record, with no rows, and with a great many. The grid is
 * created directly, without a page around it, so a state is just its rows and the extraData that
 * describes them, paired by the helper.
 */
import { DataGridComponent } from '../../../src/app/shared-ui/data-grid/data-grid-component';
import { manyForms, sentForms } from '../records/forms';
import { deliveries, documents, materials } from '../records/lists';
import type { GalleryState, GalleryStates } from '../state';

/**
 * The base of several states. Keys written after the spread win: materials replaces the type but
 * keeps this image and trackBy.
 */
const forms = { type: 'forms', image: 'icon/forms/form-grid.png', trackBy: 'id' };

function grid(gridData: readonly object[], extraData: object): GalleryState {
  return { component: DataGridComponent, inputs: { gridData, extraData } };
}

export const states: GalleryStates = {
  forms: grid(sentForms, forms),
  documents: grid(documents, {
    type: 'documents',
    image: 'icon/documents/document-grid.png',
    trackBy: 'id',
  }),
  materials: grid(materials, { ...forms, type: 'materials' }),
  delivery: grid(deliveries, { type: 'delivery', image: '', trackBy: 'id' }),
  empty: grid([], { ...forms, showNoDataMessage: true }),
  '5000-rows': grid(manyForms, forms),
};

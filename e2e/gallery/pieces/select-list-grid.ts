/*
 * Shows the grid under the same subheading twice, with `showIcons` at 3 and at 0.
 */
import { SelectListGridComponent } from '../../../src/app/shared-ui/select-list-grid/select-list-grid-component';
import type { GalleryStates } from '../state';

export const states: GalleryStates = {
  rows: {
    component: SelectListGridComponent,
    inputs: { subHead: 'MENU.FORM_CENTER', showIcons: 3 },
  },
  'no-rows': {
    component: SelectListGridComponent,
    inputs: { subHead: 'MENU.FORM_CENTER', showIcons: 0 },
  },
};

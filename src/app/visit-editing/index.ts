/**
 * Each loader imports its module dynamically, so the code of a page is fetched only when asked
 * for.
 */
export const loadCreateVisitPageModule = () =>
  import('./visit/create-visit-page-module').then((m) => m.CreateVisitPageModule);

export const loadManagePageModule = () =>
  import('./availability/manage/manage-page-module').then((m) => m.ManagePageModule);

export const loadCreatePageModule = () =>
  import('./availability/form/create-page-module').then((m) => m.CreatePageModule);

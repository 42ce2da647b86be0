export const loadCreateVisitPageModule = () =>
  import('./visit/create-visit-page-module').then((m) => m.CreateVisitPageModule);

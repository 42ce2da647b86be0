/**
 * Resolves to the module class, imported only when a caller runs this.
 */
export const loadViewDocumentPage = () =>
  import('./view-document-page-module').then((m) => m.ViewDocumentPageModule);

/*
 * Declares the routes below the document center, each of which loads its page or module only when
 * it is visited. Fixed paths stand before the `:type` parameter, whose guard admits just the names
 * that `worklistKindOf` knows.
 */
import { NgModule, inject } from '@angular/core';
import { CanActivateFn, Router, RouterModule, Routes } from '@angular/router';
import { notForPatients } from '../core/permissions/not-for-patients';
import { loadViewDocumentPage } from '../document-signing';
import { worklistKindOf } from './worklists/worklist-kinds';

/**
 * For an unknown name the guard returns a parsed URL instead of false, so the router redirects
 * there rather than just cancelling. `inject` works here because the router runs guards in an
 * injection context; after an `await` it would fail.
 */
const isWorklist: CanActivateFn = ({ params }) =>
  !!worklistKindOf(params['type']) || inject(Router).parseUrl('/not-found');

const routes: Routes = [
  {
    path: '',
    pathMatch: 'full',
    loadChildren: () => import('./home/documents-page-module').then((m) => m.DocumentsPageModule),
  },
  {
    path: 'request-signature',
    loadChildren: () =>
      import('./request-types/request-signature-page-module').then(
        (m) => m.RequestSignaturePageModule,
      ),
    ...notForPatients(),
  },
  {
    path: 'select-document',
    ...notForPatients(),
    loadChildren: () =>
      import('./select-document/select-document-page-module').then(
        (m) => m.SelectDocumentPageModule,
      ),
  },

  { path: 'view-document/:documentId/:senderTenant', loadChildren: loadViewDocumentPage },
  { path: 'view-document', loadChildren: loadViewDocumentPage },

  // Last, since it takes any name.
  {
    path: ':type',
    canActivate: [isWorklist],
    data: { title: 'MENU.DOCUMENT_CENTER' },
    loadComponent: () =>
      import('./worklists/document-worklist-page').then((m) => m.DocumentWorklistPage),
  },
];

@NgModule({ imports: [RouterModule.forChild(routes)] })
export class DocumentCenterModule {}

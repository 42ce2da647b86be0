/*
 * Routes to the worklist page, but only for a type that names a known worklist.
 */
import { NgModule, inject } from '@angular/core';
import { type CanActivateFn, Router, RouterModule } from '@angular/router';
import { DocumentWorklistPage } from './document-worklist-page';
import { worklistKindOf } from './worklist-kinds';

/**
 * Any other type yields a URL tree, which makes the router redirect instead of merely refusing.
 */
const isWorklist: CanActivateFn = ({ params }) =>
  !!worklistKindOf(params['type']) || inject(Router).parseUrl('/not-found');

@NgModule({
  imports: [
    RouterModule.forChild([
      {
        path: '',
        component: DocumentWorklistPage,
        canActivate: [isWorklist],
        data: { title: 'MENU.DOCUMENT_CENTER' },
      },
    ]),
  ],
})
export class DocumentWorklistPageModule {}

/*
 * Binds the not-found page to the empty child path, under whatever address led here.
 */
import { NgModule } from '@angular/core';
import { RouterModule } from '@angular/router';
import { NotFoundPage } from './not-found-page';

@NgModule({
  imports: [
    RouterModule.forChild([
      { path: '', component: NotFoundPage, data: { title: 'TITLES.NOT_FOUND' } },
    ]),
  ],
})
export class NotFoundPageModule {}

/*
 * Lets the router show the visit's details as a page, at the empty path below the route that loads
 * it.
 */
import { NgModule } from '@angular/core';
import { RouterModule } from '@angular/router';
import { ViewModifyEventComponent } from './view-modify-event-component';

@NgModule({
  imports: [
    RouterModule.forChild([
      { path: '', title: 'TITLES.VIEW_VISIT_SCHEDULE', component: ViewModifyEventComponent },
    ]),
  ],
})
export class ViewModifyEventPageModule {}

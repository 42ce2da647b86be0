import { NgModule } from '@angular/core';
import { RouterModule } from '@angular/router';
import { ViewModifyEventComponent } from './view-modify-event-component';

@NgModule({ imports: [RouterModule.forChild([{ path: '', component: ViewModifyEventComponent }])] })
export class ViewModifyEventPageModule {}

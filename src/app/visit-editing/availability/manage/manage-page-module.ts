import { NgModule } from '@angular/core';
import { RouterModule } from '@angular/router';
import { ManagePage } from './manage-page';

@NgModule({ imports: [RouterModule.forChild([{ path: '', component: ManagePage }])] })
export class ManagePageModule {}

/*
 * Serves the forms page at this module's empty child path, under the title key MENU.FORM_CENTER.
 */
import { NgModule } from '@angular/core';
import { RouterModule, Routes } from '@angular/router';
import { FormsPage } from './forms-page';

const routes: Routes = [{ path: '', component: FormsPage, data: { title: 'MENU.FORM_CENTER' } }];

@NgModule({ imports: [RouterModule.forChild(routes)] })
export class FormsPageModule {}

import { NgModule } from '@angular/core';
import { RouterModule, Routes } from '@angular/router';
import { loadAlternateContactListPageModule, loadSearchPatientsPageModule } from '../../patients';
import { PlaceholderPage } from '../../shared-ui/placeholder-page/placeholder-page';

const routes: Routes = [
  { path: '', component: PlaceholderPage, data: { title: 'TITLES.USER_CENTER' } },
  { path: 'search-patients', loadChildren: loadSearchPatientsPageModule },
  { path: 'alternate-lists', loadChildren: loadAlternateContactListPageModule },
];

@NgModule({ imports: [RouterModule.forChild(routes)] })
export class InvitePageModule {}

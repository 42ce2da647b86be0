import { NgModule } from '@angular/core';
import { RouterModule, Routes } from '@angular/router';
import { askBeforeLeaving } from '../../core/ui/unsaved-input';
import { ProfilePage } from './profile-page';

const routes: Routes = [
  {
    path: '',
    component: ProfilePage,
    canDeactivate: [askBeforeLeaving],
    data: { title: 'MENU.MY_PROFILE' },
  },
];

@NgModule({ imports: [RouterModule.forChild(routes)] })
export class ProfilePageModule {}

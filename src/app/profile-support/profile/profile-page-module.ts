/*
 * Puts the profile page at the empty path below whichever route loads this module.
 */
import { NgModule } from '@angular/core';
import { RouterModule, Routes } from '@angular/router';
import { ProfilePage } from './profile-page';

const routes: Routes = [
  {
    path: '',
    component: ProfilePage,
    data: { title: 'MENU.MY_PROFILE' },
  },
];

@NgModule({ imports: [RouterModule.forChild(routes)] })
export class ProfilePageModule {}

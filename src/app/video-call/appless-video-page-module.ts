/*
 * Puts ApplessVideoPage at the empty path beneath whatever route loads this module, under a title
 * key.
 */
import { NgModule } from '@angular/core';
import { RouterModule, Routes } from '@angular/router';
import { ApplessVideoPage } from './link/appless-video-page';

const routes: Routes = [{ path: '', title: 'TITLES.VIDEO_CALL', component: ApplessVideoPage }];

@NgModule({ imports: [RouterModule.forChild(routes)] })
export class ApplessVideoPageModule {}

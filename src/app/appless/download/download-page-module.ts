/*
 * Maps the empty child path to `DownloadPage` and passes a title key as route data.
 */
import { NgModule } from '@angular/core';
import { RouterModule, Routes } from '@angular/router';
import { DownloadPage } from './download-page';

const routes: Routes = [{ path: '', component: DownloadPage, data: { title: 'TITLES.DOWNLOAD' } }];

@NgModule({ imports: [RouterModule.forChild(routes)] })
export class DownloadPageModule {}

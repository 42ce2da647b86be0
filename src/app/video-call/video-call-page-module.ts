import { NgModule, inject } from '@angular/core';
import { Router, RouterModule, Routes } from '@angular/router';
import { RoutePaths } from '../core/constants/route-paths';
import { CurrentCall } from './call/current-call';
import { VideoCallPage } from './screens/video-call-page';

/** Without a call the page would be empty, with no way out. */
const duringCall = () =>
  inject(CurrentCall).call() !== undefined || inject(Router).parseUrl(RoutePaths.home);

/** A tapped notification must not leave camera and microphone on with no button to hang up. */
const afterCall = () => inject(CurrentCall).call() === undefined;

const routes: Routes = [
  {
    path: '',
    title: 'TITLES.VIDEO_CALL',
    component: VideoCallPage,
    canActivate: [duringCall],
    canDeactivate: [afterCall],
  },
];

@NgModule({ imports: [RouterModule.forChild(routes)] })
export class VideoCallPageModule {}

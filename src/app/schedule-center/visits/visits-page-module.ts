/*
 * Maps the paths of the visits area to pages that are loaded when they are first needed, with the
 * calendar itself at the bare path. When the module is created it also registers a job that
 * fetches the calendar library ahead of time, unless the feature is off or the user came for a
 * single visit or item.
 */
import { NgModule, inject } from '@angular/core';
import { Router, RouterModule, Routes } from '@angular/router';
import { ConfigKeys } from '../../core/constants/config-keys';
import { RoutePaths } from '../../core/constants/route-paths';
import { notForPatients } from '../../core/permissions/not-for-patients';
import { authGuard } from '../../core/session/auth-guard';
import { TenantSettings } from '../../core/state/tenant-settings';
import { WarmUp } from '../../core/state/warm-up';
import { isVirtualSession } from '../../core/storage/web-storage';
import { loadCreateVisitPageModule } from '../../visit-editing';
import { fetchCalendarLibrary } from '../calendar/calendar-library';

const routes: Routes = [
  {
    path: '',
    title: 'MENU.SCHEDULE_CENTER',
    pathMatch: 'full',
    loadComponent: () => import('./visits-page').then((m) => m.VisitsPage),
  },
  {
    path: 'view',
    canActivate: [authGuard],
    loadChildren: () => import('../view/view-page-module').then((m) => m.ViewPageModule),
  },
  {
    path: 'create-visit',
    ...notForPatients(),
    loadChildren: loadCreateVisitPageModule,
  },
  {
    path: 'visit-filter',
    ...notForPatients(),
    loadChildren: () =>
      import('../filter/visit-filter-page-module').then((m) => m.VisitFilterPageModule),
  },
  {
    path: 'view-modify-event',
    ...notForPatients(),
    loadChildren: () =>
      import('./view-modify-event-page-module').then((m) => m.ViewModifyEventPageModule),
  },
];

@NgModule({ imports: [RouterModule.forChild(routes)] })
export class VisitsPageModule {
  constructor() {
    // `inject` works only while the constructor runs, so the services are taken here and not in
    // the callback.
    const router = inject(Router);
    const settings = inject(TenantSettings);
    inject(WarmUp).add(() => {
      // Asked when the job runs, not when it is registered, so that the settings and the address
      // of that moment count.
      const hasCalendar = settings.isEnableConfig(ConfigKeys.enableScheduleCenter);
      // Who was called to one visit or item by a push or a link has no use for it.
      const isCalled =
        isVirtualSession() || router.url.startsWith(RoutePaths.scheduleCenterVisitsView);
      if (hasCalendar && !isCalled) fetchCalendarLibrary();
    });
  }
}

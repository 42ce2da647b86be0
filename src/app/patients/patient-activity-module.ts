/*
 * Sets out the routes of the patient activity area, whose page modules load only when a route
 * needs them. The listing runs `authGuard` alone, while the other pages also depend on a setting
 * through `onlyWith`. The loaded module matches the rest of the path, so "documents/7" opens the
 * documents of patient 7.
 */
import { NgModule } from '@angular/core';
import { Route, RouterModule, Routes } from '@angular/router';
import { ConfigKeys } from '../core/constants/config-keys';
import { RoutePaths } from '../core/constants/route-paths';
import { configPermissionGuard } from '../core/permissions/config-permission-guard';
import { authGuard } from '../core/session/auth-guard';

/**
 * Spread into a route, this adds the guards and the `data` that names the setting. A route with a
 * `data` of its own after the spread would replace this one whole, permissions included.
 */
function onlyWith(setting: ConfigKeys): Route {
  return {
    canActivate: [authGuard, configPermissionGuard],
    data: { permissions: { only: setting, redirectTo: RoutePaths.accessDenied } },
  };
}

const routes: Routes = [
  { path: '', pathMatch: 'full', redirectTo: 'listing' },
  {
    path: 'listing',
    canActivate: [authGuard],
    loadChildren: () =>
      import('./hub/patient-listing-page-module').then((m) => m.PatientListingPageModule),
  },
  {
    path: 'profile',
    ...onlyWith(ConfigKeys.enableMobilePAH),
    loadChildren: () =>
      import('./hub/patient-activity-profile-page-module').then(
        (m) => m.PatientActivityProfilePageModule,
      ),
  },
  {
    path: 'demographic-profile',
    ...onlyWith(ConfigKeys.enableDemographicProfile),
    loadChildren: () =>
      import('./hub/patient-demographic-profile-page-module').then(
        (m) => m.PatientDemographicProfilePageModule,
      ),
  },
  {
    path: 'documents',
    ...onlyWith(ConfigKeys.enableDocumentCenter),
    loadChildren: () =>
      import('./hub/patient-documents-page-module').then((m) => m.PatientDocumentsPageModule),
  },
  {
    path: 'admission-details',
    ...onlyWith(ConfigKeys.enableDemographicProfile),
    loadChildren: () =>
      import('./admissions/admission-details-page-module').then(
        (m) => m.AdmissionDetailsPageModule,
      ),
  },
];

@NgModule({ imports: [RouterModule.forChild(routes)] })
export class PatientActivityModule {}

/*
 * Serves the flow question at the module's root path, behind a guard configured with the
 * patient-driven flow setting. The redirect target is the form list, the same page that the send
 * button opens when it skips the question.
 */
import { NgModule } from '@angular/core';
import { RouterModule, Routes } from '@angular/router';
import { ConfigKeys } from '../../core/constants/config-keys';
import { RoutePaths } from '../../core/constants/route-paths';
import { configPermissionGuard } from '../../core/permissions/config-permission-guard';
import { FormFlowPage } from './form-flow-page';

const routes: Routes = [
  {
    path: '',
    title: 'LABELS.CHOOSE_FORM_FLOW',
    component: FormFlowPage,
    canActivate: [configPermissionGuard],
    data: {
      permissions: {
        only: ConfigKeys.enablePatientDrievenFlowForms,
        redirectTo: RoutePaths.sendForms,
      },
    },
  },
];

@NgModule({ imports: [RouterModule.forChild(routes)] })
export class FormFlowPageModule {}

import { NgModule } from '@angular/core';
import { RouterModule } from '@angular/router';
import { RequestSignaturePage } from './request-signature-page';

@NgModule({ imports: [RouterModule.forChild([{ path: '', component: RequestSignaturePage }])] })
export class RequestSignaturePageModule {}

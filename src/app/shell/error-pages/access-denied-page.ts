/*
 * Fills the shared error page with the title and message keys for a missing permission.
 */
import { Component } from '@angular/core';
import { ErrorPage } from '../../shared-ui/error-page/error-page';

@Component({
  selector: 'app-access-denied',
  imports: [ErrorPage],
  template:
    '<app-error-page headerTitle="TITLES.ACCESS_DENIED" message="MESSAGES.NO_PERMISSION" />',
})
export class AccessDeniedPage {}

/*
 * Fills the shared error page with the title and message keys for unknown addresses.
 */
import { Component } from '@angular/core';
import { ErrorPage } from '../../shared-ui/error-page/error-page';

@Component({
  selector: 'app-not-found',
  imports: [ErrorPage],
  template: '<app-error-page headerTitle="TITLES.NOT_FOUND" message="MESSAGES.NOT_FOUND" />',
})
export class NotFoundPage {}

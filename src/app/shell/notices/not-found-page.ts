/*
 * Shows the shared notice page with the title and message keys for something not found.
 */
import { Component } from '@angular/core';
import { NoticePage } from '../../shared-ui/notice-page/notice-page';

@Component({
  selector: 'app-not-found',
  imports: [NoticePage],
  template: '<app-notice-page headerTitle="TITLES.NOT_FOUND" message="MESSAGES.NOT_FOUND" />',
})
export class NotFoundPage {}

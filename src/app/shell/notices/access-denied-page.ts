/*
 * Shows the shared notice page with the title and message keys for a missing permission.
 */
import { Component } from '@angular/core';
import { NoticePage } from '../../shared-ui/notice-page/notice-page';

@Component({
  selector: 'app-access-denied',
  imports: [NoticePage],
  template:
    '<app-notice-page headerTitle="TITLES.ACCESS_DENIED" message="MESSAGES.NO_PERMISSION" />',
})
export class AccessDeniedPage {}

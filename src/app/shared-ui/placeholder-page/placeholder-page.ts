import { Component, inject } from '@angular/core';
import { ActivatedRoute } from '@angular/router';
import { NoticePage } from '../notice-page/notice-page';

/** Stands where an area will be, behind its real address and rights. */
@Component({
  selector: 'app-placeholder-page',
  imports: [NoticePage],
  template: '<app-notice-page [headerTitle]="title" message="MESSAGES.AREA_NOT_READY" />',
})
export class PlaceholderPage {
  protected readonly title: string = inject(ActivatedRoute).snapshot.data['title'] ?? '';
}

import { Component, inject } from '@angular/core';
import { ActivatedRoute } from '@angular/router';
import { ErrorPage } from '../error-page/error-page';

/** Stands where an area will be, behind its real address and rights. */
@Component({
  selector: 'app-placeholder-page',
  imports: [ErrorPage],
  template: '<app-error-page [headerTitle]="title" message="MESSAGES.AREA_NOT_READY" />',
})
export class PlaceholderPage {
  protected readonly title: string = inject(ActivatedRoute).snapshot.data['title'] ?? '';
}

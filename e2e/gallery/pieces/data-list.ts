/*
 * Shows the data list alone, under a search field, and inside a page that loads more rows. The
 * plain states go through the helper, which pairs rows with extraData; SearchedList and ListPage
 * own their rows as signals and pass them down. In ListPage the same rows feed either the list or
 * the grid, and reaching the end enlarges them until sixty are shown. All states share one
 * configuration, so differences between them come from their rows, extraData or framing.
 */
import { Component, computed, signal } from '@angular/core';
import { IonInfiniteScroll } from '@ionic/angular/ion-infinite-scroll';
import { IonInfiniteScrollContent } from '@ionic/angular/ion-infinite-scroll-content';
import type { InfiniteScrollCustomEvent } from '@ionic/core';
import { ConfigKeys } from '../../../src/app/core/constants/config-keys';
import { ActionButtonComponent } from '../../../src/app/shared-ui/action-button/action-button-component';
import { DataGridComponent } from '../../../src/app/shared-ui/data-grid/data-grid-component';
import { DataListComponent } from '../../../src/app/shared-ui/data-list/data-list-component';
import { SelectListGridComponent } from '../../../src/app/shared-ui/select-list-grid/select-list-grid-component';
import { drafts, manyForms, offlineForms, sentForms } from '../records/forms';
import { deliveries, documents, materials } from '../records/lists';
import type { GalleryState, GalleryStates } from '../state';

const forms = { type: 'forms', formType: 'pending-forms', trackBy: 'id' };
/**
 * Keyed by the constants of the app, with the string '1' as each value, not a number or a boolean.
 * The helper adds it to its states, and the two pages with components of their own must name it
 * themselves.
 */
const config = {
  [ConfigKeys.enableMultiSite]: '1',
  [ConfigKeys.enableMultiAdmissions]: '1',
  [ConfigKeys.enableCollaborateEdit]: '1',
};

function list(listData: readonly object[], extraData: object): GalleryState {
  return { component: DataListComponent, inputs: { listData, extraData }, config };
}

/** As pages do it that search among the rows they have. */
@Component({
  imports: [DataListComponent],
  template: `
    <label>Search <input #field (input)="text.set(field.value)" /></label>
    <app-data-list [listData]="found()" [extraData]="extraData" />
  `,
})
class SearchedList {
  protected readonly extraData = forms;
  protected readonly text = signal('');
  /**
   * Runs again when the text changes, always over the full set, so deleting letters brings rows
   * back. Both sides are lowercased, so "FORM" and "form" find the same rows, and an empty field
   * matches every row. The result is a new array of the same row objects.
   */
  protected readonly found = computed(() =>
    manyForms.filter(({ formName }) => formName.toLowerCase().includes(this.text().toLowerCase())),
  );
}

/** The list as the pages frame it: its end fetches the next rows, as long as there are any. */
@Component({
  imports: [
    ActionButtonComponent,
    DataGridComponent,
    DataListComponent,
    IonInfiniteScroll,
    IonInfiniteScrollContent,
    SelectListGridComponent,
  ],
  template: `
    <app-select-list-grid
      subHead="MENU.FORM_CENTER"
      [showIcons]="rows().length"
      (viewType)="isList.set($event)"
    />
    @if (isList()) {
      <app-data-list [listData]="rows()" [extraData]="extraData" />
    } @else {
      <app-data-grid [gridData]="rows()" [extraData]="extraData" />
    }
    @if (rows().length < 60) {
      <ion-infinite-scroll threshold="100px" (ionInfinite)="load($event)">
        <ion-infinite-scroll-content loadingSpinner="bubbles" />
      </ion-infinite-scroll>
    }
    <app-action-button [button]="{ type: 'new-chat' }" />
  `,
  styles: 'app-action-button { margin: 0 16px }',
})
class ListPage {
  /**
   * Starts with 20 rows. Each load adds 20, so the second one reaches 60 and the template takes
   * the infinite scroll away.
   */
  protected readonly rows = signal(manyForms.slice(0, 20));
  /**
   * One object serves both views: the image is added for the grid, and the rest is what the plain
   * list gets.
   */
  protected readonly extraData = { ...forms, image: 'icon/forms/form-grid.png' };
  /**
   * Switching destroys one view and creates the other. The rows live in this page, so those
   * already loaded stay.
   */
  protected readonly isList = signal(true);

  protected load({ target }: InfiniteScrollCustomEvent): void {
    // The delay leaves time for the loading spinner to be seen, as with a real request.
    setTimeout(() => {
      // Takes a longer slice from the start instead of appending, so no row can appear twice: 20
      // rows become the first 40. The set must hold at least 60 rows, or the length would stop
      // short of the limit and the scroll would never go away.
      this.rows.update((rows) => manyForms.slice(0, rows.length + 20));
      // Ends this load. Without it the spinner would stay and the infinite scroll would not fire
      // again.
      void target.complete();
    }, 300);
  }
}

/**
 * The first four states all have an empty array, so only extraData separates them:
 * showNoDataMessage is what turns loading into empty, search adds the text looked for, and
 * isFailed marks the failure.
 */
export const states: GalleryStates = {
  loading: list([], forms),
  empty: list([], { ...forms, showNoDataMessage: true }),
  'without-a-hit': list([], {
    ...forms,
    showNoDataMessage: true,
    search: { text: 'blood pressure' },
  }),
  failed: list([], { ...forms, showNoDataMessage: true, isFailed: true }),
  forms: list(sentForms, forms),
  drafts: list(drafts, { ...forms, formType: 'draft-forms' }),
  offline: list(offlineForms, { ...forms, formType: 'offline-forms' }),
  documents: list(documents, { type: 'documents', trackBy: 'id' }),
  materials: list(materials, { type: 'materials', trackBy: 'id' }),
  delivery: list(deliveries, { type: 'delivery', trackBy: 'id' }),
  page: { component: ListPage, config },
  '5000-rows': { component: SearchedList, config },
};

import { Component, computed, signal } from '@angular/core';
import { ConfigKeys } from '../../../src/app/core/constants/config-keys';
import { DataListComponent } from '../../../src/app/shared-ui/data-list/data-list-component';
import { manyForms, offlineForms, sentForms } from '../records/forms';
import { deliveries, documents, materials } from '../records/lists';
import type { GalleryState, GalleryStates } from '../state';

const forms = { type: 'forms', formType: 'pending-forms', trackBy: 'id' };
const config = { [ConfigKeys.enableMultiSite]: '1', [ConfigKeys.enableMultiAdmissions]: '1' };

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
  protected readonly found = computed(() =>
    manyForms.filter(({ formName }) => formName.toLowerCase().includes(this.text().toLowerCase())),
  );
}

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
  drafts: list(offlineForms.slice(0, 2), { ...forms, formType: 'draft-forms' }),
  offline: list(offlineForms, { ...forms, formType: 'offline-forms' }),
  documents: list(documents, { type: 'documents', trackBy: 'id' }),
  materials: list(materials, { type: 'materials', trackBy: 'id' }),
  delivery: list(deliveries, { type: 'delivery', trackBy: 'id' }),
  '5000-rows': { component: SearchedList, config },
};

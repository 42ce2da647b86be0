/*
 * Sets the plain header, the site filter, the search bar and the chips of the chosen people on one
 * page. The list starts from the `people` input; the `removeItem` event of the chips leads to
 * `remove`, which writes a shorter list for them to draw. The site filter and the search bar are
 * not wired to that list.
 */
import { Component, input, linkedSignal } from '@angular/core';
import { AccordionChipsComponent } from '../../../src/app/shared-ui/accordion-chips/accordion-chips-component';
import { HeaderPlainComponent } from '../../../src/app/shared-ui/header/header-plain-component';
import { SearchBarRecipientsComponent } from '../../../src/app/shared-ui/search-bar-recipients/search-bar-recipients-component';
import { SitesComponent } from '../../../src/app/shared-ui/sites/sites-component';
import type { GalleryStates } from '../state';

/**
 * The tag has a string for its id and the people have numbers, which is why `remove` takes both.
 */
const people = [
  { id: 61, displayName: 'Maria Santos' },
  { id: 62, displayName: 'George Whitlock' },
  { id: 'tag-4', displayName: 'Night shift', isUserTag: true },
  { id: 71, displayName: 'Joan Whitlock', isAlternateContact: true },
  { id: 63, displayName: 'Maximiliana Featherstonehaugh-Cholmondeley de la Cruz' },
  { id: 64, displayName: 'Ines Moreau' },
  { id: 65, displayName: 'Walter Hale' },
  { id: 66, displayName: 'Li Wu' },
];

/** The pieces as a page that chooses recipients puts them together. */
@Component({
  imports: [
    AccordionChipsComponent,
    HeaderPlainComponent,
    SearchBarRecipientsComponent,
    SitesComponent,
  ],
  template: `
    <app-header-plain headerTitle="Choose recipients" />
    <div class="page">
      <app-sites />
      <app-search-bar-recipients [addPatient]="true" />
      <app-accordion-chips [items]="chosen()" (removeItem)="remove($event.item.id)" />
    </div>
  `,
  styles: `
    .page {
      display: grid;
      gap: 12px;
      max-width: 960px;
      margin: 0 auto;
      padding: 16px;
    }
  `,
})
class Recipients {
  /**
   * The bare `people` in the brackets is the constant above, not this field.
   */
  readonly people = input(people);
  protected readonly chosen = linkedSignal(this.people);

  /**
   * The comparison is strict, so an id must come back with the type it had: '61' would not remove
   * 61. `filter` builds a new array, which lets the signal see a change and leaves the constant
   * whole.
   */
  protected remove(removed: number | string): void {
    this.chosen.update((all) => all.filter(({ id }) => id !== removed));
  }
}

export const states: GalleryStates = {
  chosen: { component: Recipients },
  none: { component: Recipients, inputs: { people: [] } },
};

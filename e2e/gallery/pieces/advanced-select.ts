/*
 * Opens the select from a button and writes the answer as text, so that a test can read the
 * outcome from the page. Each state is one question, built by ask around shared options: several
 * choices with search and buttons, a single choice with or without checkboxes, no options, or
 * thousands of them. The question goes in as an input, is read at the click, and its answer is
 * awaited before the text changes.
 */
import { Component, inject, input, signal } from '@angular/core';
import {
  AdvancedSelect,
  AdvancedSelectQuestion,
} from '../../../src/app/shared-ui/advanced-select/advanced-select';
import type { GalleryStates } from '../state';

/** Asks as pages do, and writes out the names of the answer's chosen options. */
@Component({
  template: `
    <button type="button" (click)="ask()">Choose</button>
    <output>{{ chosen() }}</output>
  `,
})
class Asking {
  readonly question = input.required<AdvancedSelectQuestion>();
  private readonly select = inject(AdvancedSelect);
  protected readonly chosen = signal('');

  protected async ask(): Promise<void> {
    const answer = await this.select.choose(this.question());
    // The optional chain stops as a whole at a missing answer, leaving names undefined. An answer
    // with nothing selected gives an empty array instead, and the next line tells the two apart.
    const names = answer?.filter(({ selected }) => selected).map(({ name }) => name);
    // With Delivery and Pump selected this reads "chosen: Delivery, Pump". An empty array joins to
    // an empty string and so reads "chosen: none", while undefined reads "no answer".
    this.chosen.set(names ? `chosen: ${names.join(', ') || 'none'}` : 'no answer');
  }
}

const tags = [
  { id: 1, name: 'Delivery', selected: true },
  { id: 2, name: 'Line care' },
  { id: 3, name: 'Waiting for the doctor to confirm the new dose before the pump is set again' },
  { id: 4, name: 'Pump' },
  { id: 5, name: 'Retired', isHide: true },
];
const several = {
  headerTitle: 'Filter by tags',
  showSearch: true,
  buttons: { selectAll: true, clearAll: true, done: true },
};
/**
 * Ids count from 0 and names from 1: the first option is id 0, "Site 1", and the last is id 4999,
 * "Site 5000". Id 0 is falsy, so code that tests an id for truth would lose the first site.
 */
const sites = Array.from({ length: 5000 }, (_, index) => ({
  id: index,
  name: `Site ${index + 1}`,
}));

const ask = (question: AdvancedSelectQuestion) => ({ component: Asking, inputs: { question } });

export const states: GalleryStates = {
  several: ask({ ...several, options: tags }),
  informed: ask({ ...several, options: tags, infoMsg: 'Tags of other clinics are not shown.' }),
  thousands: ask({ ...several, headerTitle: 'Sites', options: sites }),
  empty: ask({ ...several, options: [] }),
  one: ask({
    headerTitle: 'Visit type',
    showSearch: true,
    options: tags,
    singleSelect: true,
    hideCheckbox: true,
  }),
  'one-ticked': ask({ headerTitle: 'Site', options: tags, singleSelect: true }),
};

/*
 * Renders a field box for each visible field of the shown page, once that page has an image. The
 * rows are computed from the store's fields, its marked field and the page in DocumentPages, so a
 * change in one of these signals rebuilds them. The template passes the finished rows on and
 * decides nothing about visibility itself.
 */
import { Component, computed, inject } from '@angular/core';
import { FieldBox } from '../fields/field-box';
import { frames } from '../fields/frames';
import { isBareCheckbox, isLocked, storedValue } from '../fields/palette-field';
import { DocumentPages } from '../page/document-pages';
import { SigningStore } from './signing-store';

/** The fields of the shown page that a signer fills or may see. */
@Component({
  selector: 'app-signing-fields',
  imports: [FieldBox],
  template: `
    @if (pages.image(); as image) {
      @for (row of rows(); track row.field.id) {
        <app-field-box
          [class.field-hide]="row.isHidden"
          [class.next]="row.field.id === store.nextId()"
          [class.snapsign-checkbox-without-label]="row.isBareCheckbox"
          [field]="row.field"
          [image]="image"
          [frame]="row.frame"
          [position]="row.position"
          [visit]="row.visit"
        />
      }
    }
  `,
})
export class SigningFields {
  protected readonly pages = inject(DocumentPages);
  protected readonly store = inject(SigningStore);

  protected readonly rows = computed(() => {
    const { store } = this;
    if (store.isSigned()) return [];
    const marked = store.marked();
    // The position is the index in the whole list, not among the rows shown; fields that are
    // skipped return an empty array, which flatMap drops.
    return store.fields().flatMap((field, position) => {
      const isShown = !isLocked(field) || store.snapAndSignApproval();
      if (!isShown || field.page !== this.pages.shownPage()) return [];
      // Being marked comes before a stored value in the choice of frame.
      const isMarked = field.id === marked?.id;
      return {
        field,
        position,
        frame: frames[isMarked ? 'marked' : storedValue(field) ? 'signed' : field.frame],
        visit: isMarked ? marked.visit : undefined,
        // Only when empty, so that a confirmed signature stays in sight.
        isHidden: !field.mySignNeed && !field.signature,
        isBareCheckbox: isBareCheckbox(field),
      };
    });
  });
}

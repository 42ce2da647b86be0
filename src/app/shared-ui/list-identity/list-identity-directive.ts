import { NgForOf } from '@angular/common';
import { Directive, inject, input } from '@angular/core';
import { identityOf } from './identity-of';

/**
 * Keeps the drawn rows of an `*ngFor` list whose items are replaced by newer copies:
 * `*ngFor="let row of rows; trackByIdentifier: 'id'"`.
 */
@Directive({ selector: '[ngForTrackByIdentifier]' })
export class ListIdentityDirective<T extends object> {
  readonly ngForTrackByIdentifier = input<string>();

  constructor() {
    inject<NgForOf<T>>(NgForOf).ngForTrackBy = (_index, item) =>
      identityOf(item, this.ngForTrackByIdentifier());
  }
}

import { NgForOf } from '@angular/common';
import { Directive, inject, input } from '@angular/core';

/**
 * Keeps the drawn rows of an `*ngFor` list whose items are replaced by newer copies:
 * `*ngFor="let row of rows; trackByIdentifier: 'id'"`.
 */
@Directive({ selector: '[ngForTrackByIdentifier]' })
export class ListIdentityDirective<T extends object> {
  readonly ngForTrackByIdentifier = input<string>();

  constructor() {
    inject<NgForOf<T>>(NgForOf).ngForTrackBy = (_index, item) => {
      const name = this.ngForTrackByIdentifier();
      if (!name) throw new Error('Property name not defined');
      const identity = (item as Record<string, unknown>)[name];
      if (identity === undefined) throw new Error(`Property ${name} is undefined`);
      return identity;
    };
  }
}

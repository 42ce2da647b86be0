/*
 * Adds or removes the element's view in an effect that reads both the input and the held
 * privileges, so a change in either is followed.
 */
import { Directive, TemplateRef, ViewContainerRef, effect, inject, input } from '@angular/core';
import { PermissionStore } from './permission-store';

/** Shows an element while the user holds one of the privileges: `*appIfPermitted="[...]"`. */
@Directive({ selector: '[appIfPermitted]' })
export class IfPermitted {
  readonly appIfPermitted = input.required<string | readonly string[]>();

  constructor() {
    const store = inject(PermissionStore);
    const template = inject(TemplateRef);
    const place = inject(ViewContainerRef);
    effect(() => {
      const isPermitted = store.hasAny(this.appIfPermitted());
      // The effect can run again while the answer stays true; without the length check, a second
      // copy of the element would appear.
      if (isPermitted && place.length === 0) place.createEmbeddedView(template);
      else if (!isPermitted) place.clear();
    });
  }
}

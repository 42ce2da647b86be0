/*
 * Unfolds a section through the store, then scrolls to its first error, or to its top if it has
 * none.
 */
import { ElementRef, Injectable, Injector, afterNextRender, inject } from '@angular/core';
import type { SectionId } from '../rules/form-errors';
import { VisitStore } from './visit-store';

/** Leads the user to a section of the visit page, and there to the first error. */
@Injectable()
export class SectionScroller {
  private readonly injector = inject(Injector);
  private readonly page = inject<ElementRef<HTMLElement>>(ElementRef).nativeElement;
  private readonly store = inject(VisitStore);

  expandAndScroll(id: SectionId): void {
    this.store.setOpen(id, true);
    // The section and its errors are looked up only once the unfolded state is rendered. The
    // injector is passed because this runs outside an injection context.
    afterNextRender(() => this.scrollTo(id), { injector: this.injector });
  }

  private scrollTo(id: SectionId): void {
    const section = this.page.querySelector(`#${id}`);
    const error = section?.querySelector('.field-error');
    const block = error ? 'center' : 'start';
    (error ?? section)?.scrollIntoView({ behavior: 'smooth', block, inline: 'nearest' });
  }
}

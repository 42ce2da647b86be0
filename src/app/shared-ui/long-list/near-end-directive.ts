import {
  DestroyRef,
  Directive,
  ElementRef,
  afterNextRender,
  inject,
  input,
  output,
} from '@angular/core';

/** Tells again and again while its element is near the part of the page that the user sees. */
@Directive({ selector: '[appNearEnd]' })
export class NearEndDirective {
  /** Some screens unless set, so that even a hard fling meets rows that are drawn. */
  readonly ahead = input('2500px');
  /** By how many pixels it is nearer than `ahead`. */
  readonly appNearEnd = output<number>();

  private readonly element = inject<ElementRef<HTMLElement>>(ElementRef).nativeElement;
  private readonly destroyRef = inject(DestroyRef);

  constructor() {
    afterNextRender(() => void this.watch());
  }

  private async watch(): Promise<void> {
    // The margin only widens the box that scrolls, and that one belongs to the page's content.
    const content = this.element.closest<HTMLIonContentElement>('ion-content');
    const root = await content?.getScrollElement();
    if (this.destroyRef.destroyed) return;
    const observer = new IntersectionObserver(
      (entries) => {
        const entry = entries.at(-1);
        if (!entry?.isIntersecting) return;
        this.appNearEnd.emit(
          Math.max(0, (entry.rootBounds?.bottom ?? 0) - entry.boundingClientRect.top),
        );
        // It reports changes only, and would keep quiet while the element stays near.
        observer.unobserve(this.element);
        observer.observe(this.element);
      },
      { root, rootMargin: `0px 0px ${this.ahead()} 0px` },
    );
    observer.observe(this.element);
    this.destroyRef.onDestroy(() => observer.disconnect());
  }
}

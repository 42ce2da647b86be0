import { DestroyRef, Directive, ElementRef, inject, input, output } from '@angular/core';

/** Reports a press that is held. The ordinary click still follows it. */
@Directive({ selector: '[dirLongPress]', host: { '(pointerdown)': 'start($event)' } })
export class LongPressDirective {
  /** In milliseconds. */
  readonly delay = input(400);
  /** The event with which the press began. */
  readonly longPressed = output<PointerEvent>();

  private readonly host = inject<ElementRef<HTMLElement>>(ElementRef).nativeElement;
  private cancel?: () => void;

  constructor() {
    inject(DestroyRef).onDestroy(() => this.cancel?.());
  }

  /** Listens only while a press lasts: a list has hundreds of hosts, and pointers move all the time. */
  protected start(press: PointerEvent): void {
    this.cancel?.();
    if (press.button) return;
    const timer = setTimeout(() => {
      cancel();
      this.longPressed.emit(press);
    }, this.delay());
    // A resting finger trembles: only the browser can tell when it begins to move.
    const move = press.pointerType === 'touch' ? 'touchmove' : 'pointermove';
    const endings = ['pointerup', 'pointercancel', 'pointerleave', move];
    const cancel = () => {
      clearTimeout(timer);
      endings.forEach((name) => this.host.removeEventListener(name, cancel));
    };
    endings.forEach((name) => this.host.addEventListener(name, cancel, { passive: true }));
    this.cancel = cancel;
  }
}

import { Component, ElementRef, inject, input, output, signal } from '@angular/core';
import { TranslatePipe } from '../../core/ui/translate-pipe';
import { RowActionButton } from './row-action-buttons';

/**
 * A row that slides aside and reveals its actions. It scrolls, so the browser itself follows the
 * finger and brings an action into view when the keyboard reaches it; a mouse has the button.
 */
@Component({
  selector: 'app-sliding-row',
  imports: [TranslatePipe],
  templateUrl: './sliding-row-component.html',
  styleUrl: './sliding-row-component.scss',
  host: {
    '[class.slides]': 'actions().length > 0',
    '[class.unmoved]': '!hasMoved()',
    '(scroll)': 'hasMoved.set(true)',
    '(focusout)': 'leave($event)',
  },
})
export class SlidingRowComponent {
  /** All of them are shown: what this user or row must not have is left out before. */
  readonly actions = input<readonly Readonly<RowActionButton>[]>([]);
  /** A row without actions leaves the room that the others need for their button. */
  readonly keepsRoom = input(false);
  readonly act = output<string>();

  protected readonly hasMoved = signal(false);

  private readonly track = inject<ElementRef<HTMLElement>>(ElementRef).nativeElement;

  protected choose(action: string): void {
    this.slideTo(0);
    this.leaveActions();
    this.act.emit(action);
  }

  protected toggle(): void {
    this.slideTo(this.track.scrollLeft === 0 ? this.track.scrollWidth : 0);
  }

  /** The keyboard came back to the row itself, which browsers leave half out of sight. */
  protected comeBack({ target }: FocusEvent): void {
    if ((target as Element).matches(':focus-visible')) this.slideTo(0);
  }

  /** Closed again when the keyboard moves on. */
  protected leave({ relatedTarget }: FocusEvent): void {
    if (relatedTarget && !this.track.contains(relatedTarget as Node)) this.slideTo(0);
  }

  /** A dialog gives the focus back to where it was: an action there would open the row again. */
  private leaveActions(): void {
    const row = this.track.querySelector<HTMLElement>('.front button:enabled:not(.more)');
    if (row) row.focus({ preventScroll: true });
    else (document.activeElement as HTMLElement | null)?.blur();
  }

  private slideTo(left: number): void {
    this.track.scrollTo({ left });
  }
}

/*
 * Shows a row of tabs and keeps the chosen value in a two-way model. A click on another tab first
 * asks the page's guard, if there is one, then sets the model and scrolls the content to its top.
 * Arrow keys, Home and End only move the focus; the focused button is then chosen with Enter or
 * Space, as a click.
 */
import { Component, ElementRef, inject, input, model, viewChildren } from '@angular/core';
import { TranslatePipe } from '../../core/ui/translate-pipe';

export interface Segment {
  value: string;
  /** Of the button's element. */
  id?: string;
  /** Translation keys: of the button, and of the page's title while the segment is chosen. */
  label: string;
  title: string;
}

export function segment(value: string, label: string, title = label): Segment {
  return { value, label, title };
}

/** The tabs between a page's header and its content. */
@Component({
  selector: 'app-segment-bar',
  imports: [TranslatePipe],
  template: `
    <div role="tablist">
      @for (segment of segments(); track segment.value) {
        <button
          #tab
          type="button"
          role="tab"
          [attr.id]="segment.id"
          [attr.aria-selected]="segment.value === selectedValue()"
          (click)="choose(segment.value)"
          (keydown)="moveFocus($event, $index)"
        >
          {{ segment.label | translate }}
        </button>
      }
    </div>
  `,
  styles: `
    @use 'card-styles' as card;
    @use 'control-styles' as control;

    :host {
      display: block;
      border-bottom: 1px solid var(--vorabel-line);
      background: var(--vorabel-card);
    }
    div {
      display: flex;
      // With large text a phone holds fewer in a line, and nobody looks for one out of sight.
      flex-wrap: wrap;
      max-width: card.$column-width;
      margin: 0 auto;
    }
    button {
      flex: 1 1 auto;
      min-height: 48px;
      padding: 4px 6px;
      background: none;
      color: var(--vorabel-text-secondary);
      font-size: 0.875rem;
      font-weight: 600;
      line-height: 1.25;
      cursor: pointer;

      @include control.focus(-2px);

      // A finger would leave it on the tab that it has touched.
      @media (hover: hover) {
        &:hover {
          background: var(--ion-color-tertiary);
        }
      }
    }
    [aria-selected='true'] {
      padding-bottom: 2px;
      border-bottom: 2px solid;
      color: var(--ion-color-primary);
    }
  `,
})
export class SegmentBarComponent {
  readonly segments = input.required<readonly Segment[]>();
  readonly selectedValue = model.required<string>();
  /** Asked before another tab takes the place of what may be half filled in. */
  readonly mayChange = input<() => Promise<boolean>>();

  private readonly host = inject<ElementRef<HTMLElement>>(ElementRef).nativeElement;
  private readonly tabs = viewChildren<ElementRef<HTMLElement>>('tab');

  protected async choose(value: string): Promise<void> {
    // The chosen tab needs no question: tapping it again leaves the value as it is and just
    // scrolls up.
    const asks = value === this.selectedValue() ? undefined : this.mayChange();
    // On a refusal neither the value nor the scroll position changes, so both steps have to stay
    // below this line.
    if (asks && !(await asks())) return;
    this.selectedValue.set(value);
    // All tabs share it, and the next one would open wherever this one was left.
    void this.host.closest('.ion-page')?.querySelector('ion-content')?.scrollToTop();
  }

  protected moveFocus(event: KeyboardEvent, place: number): void {
    const tabs = this.tabs();
    // Any other key gives undefined and keeps what it does in the browser. The -1 of End means the
    // last tab, as `at` counts negative places from the end.
    const next = { ArrowLeft: place - 1, ArrowRight: place + 1, Home: 0, End: -1 }[event.key];
    if (next === undefined) return;
    event.preventDefault();
    // Of three tabs, right from the last gives 3 % 3 = 0, the first; left from the first gives -1
    // % 3 = -1, which `at` reads as the last.
    tabs.at(next % tabs.length)?.nativeElement.focus();
  }
}

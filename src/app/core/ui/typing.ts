import { DOCUMENT, Service, inject } from '@angular/core';
import { isActiveInFrame } from '../helpers/frame-activity';

/** Slow typists search this long for their next key. */
const pauseMs = 2000;

const frameLookMs = 500;

const overlays = 'ion-alert, ion-modal, ion-popover';
/** What the kit focuses in an overlay, besides the overlay itself. */
const focusTakers = '.ion-overlay-wrapper, .alert-button';

/**
 * Keeps the cursor in its field while somebody types and a question opens that they did not ask for:
 * an update, a ringing call. The kit hands the focus to whatever opens, and letters typed from then
 * on would be lost without a trace.
 */
@Service()
export class Typing {
  private readonly document = inject(DOCUMENT);
  private readonly window = this.document.defaultView!;

  private field?: HTMLElement;
  private lastInputAt = -Infinity;
  private opening = 0;
  private isHolding = false;
  /** What the kit wanted to focus. */
  private next?: HTMLElement;

  constructor() {
    // On the window, before the page and the kit hear of it.
    const listen = (names: readonly string[], listener: (event: Event) => void) =>
      names.forEach((name) => this.window.addEventListener(name, listener, true));
    listen(['input'], (event) => this.onInput(event));
    // With these the user leaves the field, or asks for what opens next.
    listen(['pointerdown'], () => this.end());
    listen(['keydown'], (event) => {
      if (['Enter', 'Escape', 'Tab'].includes((event as KeyboardEvent).key)) this.end();
    });
    listen(['blur'], (event) => this.onBlur(event as FocusEvent));
    listen(['focus', 'focusin', 'focusout'], (event) => {
      if (this.isHolding) event.stopImmediatePropagation();
    });
  }

  /** Has an overlay wait for the next pause before it takes the focus. */
  spare<Overlay extends HTMLElement & { present(): Promise<void> }>(overlay: Overlay): Overlay {
    const present = overlay.present.bind(overlay);
    overlay.present = async () => {
      if (isActiveInFrame(this.document)) return this.presentOverFrame(overlay, present);
      this.opening++;
      await present().finally(() => this.opening--);
      if (this.next) this.focusAtPause();
    };
    return overlay;
  }

  /**
   * A frame that has lost the focus would get it back without its field, so the kit must not take it.
   * The frame doesn't tell its keys either: its user rests once the browser has forgotten the last one.
   */
  private async presentOverFrame(overlay: HTMLElement, present: () => Promise<void>) {
    let next = overlay;
    const frame = this.document.activeElement as Partial<HTMLElement>;
    const takers = [overlay, ...(overlay.shadowRoot ?? overlay).querySelectorAll(focusTakers)];
    frame.blur = () => undefined;
    for (const taker of takers as HTMLElement[]) taker.focus = () => (next = taker);
    await present().finally(() => {
      for (const each of [frame, ...takers] as Partial<HTMLElement>[]) {
        delete each.blur;
        delete each.focus;
      }
    });
    const rest = setInterval(() => {
      if (overlay.isConnected && isActiveInFrame(this.document)) return;
      clearInterval(rest);
      if (!overlay.contains(this.document.activeElement)) next.focus();
    }, frameLookMs);
  }

  private onInput(event: Event): void {
    // Check boxes and lists send plain events.
    if (!('inputType' in event)) return;
    this.field = event.target as HTMLElement;
    this.lastInputAt = performance.now();
  }

  private end(): void {
    this.lastInputAt = -Infinity;
  }

  private onBlur(event: FocusEvent): void {
    const field = this.field;
    if (!field || event.target !== field || this.opening === 0 || this.restMs() === 0) return;
    const next = event.relatedTarget as HTMLElement | null;
    const overlay = next?.closest(overlays);
    // A full code box hands over to the next one.
    if (next && (!overlay || overlay.contains(field))) return;

    if (next) this.next = next;
    this.isHolding = true;
    event.stopImmediatePropagation();
    field.focus({ preventScroll: true });
    queueMicrotask(() => (this.isHolding = false));
  }

  /** How long the typing has to rest until it counts as a pause. */
  private restMs(): number {
    return Math.max(0, this.lastInputAt + pauseMs - performance.now());
  }

  private focusAtPause(): void {
    const restMs = this.restMs();
    if (restMs > 0) {
      setTimeout(() => this.focusAtPause(), restMs);
      return;
    }
    const { next } = this;
    this.next = undefined;
    const overlay = next?.closest(overlays);
    if (next && !overlay?.contains(this.document.activeElement)) next.focus();
  }
}

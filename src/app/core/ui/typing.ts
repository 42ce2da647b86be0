import { DOCUMENT, Service, inject } from '@angular/core';
import { focusAtStart } from '../helpers/focus-at-start';
import { isActiveInFrame } from '../helpers/frame-activity';

/** Slow typists search this long for their next key. */
const pauseMs = 2000;
/** A frame tells no keys, so there is no event to wait for. */
const lookMs = 250;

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

  private lastInputAt = -Infinity;

  constructor() {
    // Captured, since pages and the kit keep some of these to themselves. An Escape that closes a
    // message stops at the window: its user goes on typing.
    const listen = (name: string, listener: (event: Event) => void) =>
      this.document.addEventListener(name, listener, true);
    listen('input', (event) => {
      // Check boxes and lists send plain events.
      if ('inputType' in event) this.lastInputAt = performance.now();
    });
    // With these the user leaves the field, or asks for what opens next.
    listen('pointerdown', () => this.end());
    listen('keydown', (event) => {
      // Browsers send one without a key when they fill in a field by themselves.
      const { key = '' } = event as Partial<KeyboardEvent>;
      if (['Enter', 'Escape', 'Tab'].includes(key)) this.end();
      // The field has gone, which nobody sees in the middle of a word.
      const isInNoField = event.target === this.document.body;
      if (isInNoField && key.length === 1 && this.isTyping()) this.lastInputAt = performance.now();
    });
  }

  /**
   * Has an overlay wait for the next pause before it takes the focus. Whoever opened it may go on
   * typing too: what they are looking for.
   */
  spare<Overlay extends HTMLElement & { present(): Promise<void> }>(overlay: Overlay): Overlay {
    const present = overlay.present.bind(overlay);
    overlay.present = () =>
      this.isTyping()
        ? this.presentUnfocused(overlay, present)
        : present().then(() => this.focusSearch(overlay));
    return overlay;
  }

  private focusSearch(overlay: HTMLElement): void {
    const box = overlay.querySelector<HTMLElement>('[type=search]');
    if (box && !overlay.querySelector(':focus')) focusAtStart(box);
  }

  /** Giving the focus back afterwards would be too late: a frame would get it without its field. */
  private async presentUnfocused(overlay: HTMLElement, present: () => Promise<void>) {
    let next = overlay;
    const field = this.document.activeElement as Partial<HTMLElement>;
    const takers = [overlay, ...(overlay.shadowRoot ?? overlay).querySelectorAll(focusTakers)];
    field.blur = () => undefined;
    for (const taker of takers as HTMLElement[]) taker.focus = () => (next = taker);
    await present().finally(() => {
      for (const each of [field, ...takers] as Partial<HTMLElement>[]) {
        delete each.blur;
        delete each.focus;
      }
    });
    const pause = setInterval(() => {
      if (overlay.isConnected && this.isTyping()) return;
      clearInterval(pause);
      if (!overlay.contains(this.document.activeElement)) next.focus();
    }, lookMs);
  }

  private isTyping(): boolean {
    return performance.now() - this.lastInputAt < pauseMs || isActiveInFrame(this.document);
  }

  private end(): void {
    this.lastInputAt = -Infinity;
  }
}

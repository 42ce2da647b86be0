import {
  ApplicationRef,
  DOCUMENT,
  EnvironmentInjector,
  Service,
  createComponent,
  inject,
} from '@angular/core';
import { NavigationEnd, NavigationStart, Router } from '@angular/router';
import { StartConstants } from '../constants/start-constants';
import { type Page, Pages } from '../helpers/pages';
import { type Pressed, controlOf } from './attempts';
import { Obstacle, clearPlace } from './clear-place';
import { CommonMessageComponent } from './common-message';
import { focusableIfLong } from './dialog-attributes';

export interface BoardMessage {
  id: string;
  /** Markup of servers and other users, too. */
  message: string;
  /** Not at all by itself when nothing is given. */
  closesAfterMs?: number;
  /** What the user wanted has been done, perhaps at a second try. */
  isSuccess?: boolean;
  /** A button that leads to what the message is about. */
  way?: { text: string; follow: () => void };
  /** The button with which it was tried. */
  control?: Pressed;
  /** It is about another page than the one on which it is told. */
  isElsewhere?: boolean;
}

interface OpenMessage extends BoardMessage {
  element: HTMLElement;
  /** Nothing where it goes with no page. */
  toldOn?: Page;
  toldAt: number;
  close: () => void;
}

const edgePx = 8;
/** Sooner nobody has read a failure. One that comes just before a page goes tells why it does. */
const unreadMs = 1000;
/** A page that is just being drawn settles in one go. */
const redrawMs = 200;
/** So long a second tap still meets the message and not what lies below it. */
const fadeMs = 400;

/** A canvas is drawn on, and a legend asks what the message may be about. */
const controls =
  'a[href], button, input, select, textarea, canvas, legend, iframe, [contenteditable="true"], ion-button, ion-back-button, ion-menu-button';
const stripPx = 40;
/** They are gone before a message is, and what lies below them must be free then. */
const passing = 'app-loader, ion-toast, ion-action-sheet, .tap-shield';

/**
 * Shows messages over whatever is open, without taking focus, keyboard or taps from it, where they
 * cover as few controls as possible. A failure stays as long as it is true: until it is tried again,
 * has worked, or its page is left.
 */
@Service()
export class MessageBoard {
  private readonly app = inject(ApplicationRef);
  private readonly document = inject(DOCUMENT);
  private readonly environmentInjector = inject(EnvironmentInjector);
  private readonly pages = inject(Pages);
  private readonly window = this.document.defaultView!;

  private open: readonly OpenMessage[] = [];
  private leftAt = 0;
  /** What appears later must not lie below a message that was there first. */
  private readonly redraws: MutationObserver;
  /** Nor what is scrolled there. For anything less than that, the message stays where it is read. */
  private readonly scrolled = inOneGo(() => {
    if (this.open.some(({ element }) => this.coversNeeded(element))) this.open.forEach(this.place);
  });

  constructor() {
    const place = () => this.window.requestAnimationFrame(() => this.open.forEach(this.place));
    this.redraws = new MutationObserver(inOneGo(place));
    this.document.addEventListener('scroll', this.scrolled, true);
    this.window.addEventListener('resize', place);
    // The kit tells of an entered page only to the page itself.
    for (const change of ['ionViewDidEnter', 'ionModalDidPresent', 'ionAlertDidPresent'])
      this.document.addEventListener(change, place, true);
    this.document.addEventListener('focusin', ({ target }) => {
      const field = (target as HTMLElement).getBoundingClientRect();
      if (this.open.some(({ element }) => overlaps(element.getBoundingClientRect(), field)))
        place();
    });
    this.window.addEventListener('keydown', (event) => this.closeByKey(event), true);
    this.document.addEventListener('click', (event) => this.tryAgain(controlOf(event)), true);
    inject(Router).events.subscribe((event) => {
      if (event instanceof NavigationStart) this.leftAt = performance.now();
      if (event instanceof NavigationEnd) this.pageLeft();
    });
  }

  /** Resolves when the message begins to close. */
  show(message: BoardMessage): Promise<void> {
    // The lack of a network is over when it is back, on whichever page that is.
    const isOfNoPage = message.isElsewhere || message.id === StartConstants.offline;
    const toldOn = isOfNoPage ? undefined : this.pages.current;
    // A message makes room for the next one, and a failure for another one or for a better outcome.
    // What has failed elsewhere is told nowhere else, so it stays.
    for (const each of this.open) {
      const isMended = message.isSuccess && each.toldOn === toldOn && isSameTry(each, message);
      const isReplaced = !message.closesAfterMs && !each.isElsewhere;
      const isRepeated = each.message === message.message;
      if (each.closesAfterMs || isReplaced || isRepeated || isMended) each.close();
    }

    return new Promise((resolve) => {
      const component = createComponent(CommonMessageComponent, {
        environmentInjector: this.environmentInjector,
      });
      const element = component.location.nativeElement as HTMLElement;
      const shown: OpenMessage = {
        ...message,
        element,
        toldOn,
        toldAt: performance.now(),
        close: () => {
          if (!this.open.includes(shown)) return;
          this.open = this.open.filter((each) => each !== shown);
          if (this.open.length === 0) this.redraws.disconnect();
          element.classList.add('closing');
          // The next page may tell something at once, beside which this is no news any more.
          element.querySelector('[role=alert]')?.removeAttribute('role');
          setTimeout(() => component.destroy(), fadeMs);
          resolve();
        },
      };
      component.setInput('message', message.message);
      component.setInput('way', message.way);
      component.setInput('isGood', !!message.isSuccess);
      component.instance.closed.subscribe(shown.close);
      element.id = message.id;
      this.app.attachView(component.hostView);
      component.changeDetectorRef.detectChanges();
      (this.document.querySelector('ion-app') ?? this.document.body).append(element);
      focusableIfLong(element, '#common-message-text');
      this.open = [...this.open, shown];
      this.place(shown);
      this.redraws.observe(this.document.body, { childList: true, subtree: true });
      if (message.closesAfterMs) this.closeAfter(shown, message.closesAfterMs);
    });
  }

  /** The message with this id; without one, all that would close by themselves. */
  close(id?: string): void {
    for (const each of this.open) if (id ? each.id === id : each.closesAfterMs) each.close();
  }

  closeAll(): void {
    this.open.forEach(({ close }) => close());
  }

  private tryAgain(control: Element | undefined): void {
    // It stands in place of what didn't load, so it isn't the button that was pressed first.
    const isRetry = !!control?.closest('app-load-failure');
    for (const each of this.open)
      if (!each.closesAfterMs && control && (isRetry || isPressedAgain(each.control, control)))
        each.close();
  }

  private pageLeft(): void {
    const { current } = this.pages;
    for (const each of this.open) {
      if (each.closesAfterMs || !each.toldOn || each.toldOn === current) continue;
      if (each.toldAt + unreadMs < this.leftAt) each.close();
      else each.toldOn = current;
    }
  }

  /** Nobody reads a message in a hidden tab. */
  private closeAfter(message: OpenMessage, ms: number): void {
    setTimeout(() => {
      if (!this.document.hidden) return message.close();
      const again = () => this.closeAfter(message, ms);
      this.document.addEventListener('visibilitychange', again, { once: true });
    }, ms);
  }

  /** A modal below keeps the Tab key from reaching the message. */
  private closeByKey(event: KeyboardEvent): void {
    if (event.key !== 'Escape' || this.open.length === 0) return;
    event.stopImmediatePropagation();
    this.open.at(-1)?.close();
  }

  private readonly place = ({ element }: OpenMessage): void => {
    const { style } = element;
    // The kit scrolls a page within a shadow root, which the event doesn't leave.
    for (const { shadowRoot } of this.document.querySelectorAll('ion-content'))
      shadowRoot?.addEventListener('scroll', this.scrolled, true);
    // Or they would hide what lies below them from `isInSight`: also those that are just closing.
    const messages = [...this.document.querySelectorAll<HTMLElement>('app-common-message')];
    messages.forEach((each) => (each.style.pointerEvents = 'none'));
    const box = element.getBoundingClientRect();
    const others = this.open
      .filter((each) => each.element !== element)
      .map((each) => obstacle(each.element, 100));
    const found = [...this.document.querySelectorAll<HTMLElement>(controls)]
      .filter((each) => !each.closest('app-common-message'))
      .filter((each) => sharesColumn(box, each.getBoundingClientRect()) && this.isInSight(each))
      .flatMap((each) =>
        each.localName === 'iframe' ? strips(each) : obstacle(each, this.isNeeded(each) ? 100 : 1),
      );
    const { height = this.window.innerHeight, offsetTop = 0 } = this.window.visualViewport ?? {};
    const room = { top: offsetTop + edgePx, bottom: offsetTop + height - edgePx };
    const current = style.top ? box.top : undefined;
    style.top = `${clearPlace(box.height, room, [...found, ...others], current)}px`;
    messages.forEach((each) => (each.style.pointerEvents = ''));
  };

  /** Where somebody types, or tries again what the message says has failed. */
  private isNeeded(control: HTMLElement): boolean {
    return control === this.document.activeElement || !!control.closest('app-load-failure');
  }

  private coversNeeded(message: HTMLElement): boolean {
    const box = message.getBoundingClientRect();
    return [...this.document.querySelectorAll<HTMLElement>(controls)].some(
      (each) => this.isNeeded(each) && overlaps(box, each.getBoundingClientRect()),
    );
  }

  private isInSight(control: HTMLElement): boolean {
    const { left, top, width, bottom } = control.getBoundingClientRect();
    const middle = (Math.max(top, 0) + Math.min(bottom, this.window.innerHeight)) / 2;
    const hit = this.document
      .elementsFromPoint(left + width / 2, middle)
      .find((each) => !each.closest(passing));
    return !!hit && (control.contains(hit) || hit.contains(control));
  }
}

function inOneGo(act: () => void): () => void {
  let isWaiting = false;
  return () => {
    if (isWaiting) return;
    isWaiting = true;
    setTimeout(() => {
      isWaiting = false;
      act();
    }, redrawMs);
  };
}

/** The button of a modal is another one when the modal is opened again, which begins the next try. */
function isPressedAgain(tried: Pressed | undefined, control: Element): boolean {
  const element = tried?.element.deref();
  return element === control || (!element?.isConnected && tried?.opener?.deref() === control);
}

function isSameTry(failure: BoardMessage, success: BoardMessage): boolean {
  const tried = failure.control?.element.deref();
  return !tried?.isConnected || tried === success.control?.element.deref();
}

function obstacle(element: HTMLElement, weight: number): Obstacle {
  const { top, bottom } = element.getBoundingClientRect();
  return { top, bottom, weight };
}

/** Nobody sees from here where a frame has its fields, so the message covers as little of it as it can. */
function strips(frame: HTMLElement): Obstacle[] {
  const { top, height } = frame.getBoundingClientRect();
  return Array.from({ length: Math.ceil(height / stripPx) }, (_, place) => {
    const start = top + place * stripPx;
    return { top: start, bottom: start + stripPx, weight: 100 };
  });
}

const sharesColumn = (a: DOMRect, b: DOMRect) => a.left < b.right && b.left < a.right;
const overlaps = (a: DOMRect, b: DOMRect) =>
  sharesColumn(a, b) && a.top < b.bottom && b.top < a.bottom;

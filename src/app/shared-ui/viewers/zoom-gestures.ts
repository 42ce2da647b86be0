import { Directive, ElementRef, inject, input } from '@angular/core';

const largest = 6;
const step = 1.5;

/**
 * Enlarges a picture in a scrolling area: with two fingers, with the wheel and Ctrl, with a double
 * click, or with the keys + and -. Moving it about is the browser's own scrolling.
 */
@Directive({
  selector: '[appZoomGestures]',
  host: {
    // The keyboard scrolls and enlarges only what has the focus.
    tabindex: '0',
    role: 'group',
    'aria-keyshortcuts': '+ - 0',
    // The fingers enlarge the picture, not the whole page.
    '[style.touch-action]': "'pan-x pan-y'",
    '(touchstart)': 'touch($event)',
    '(touchmove)': 'pinch($event)',
    '(wheel)': 'turn($event)',
    '(dblclick)': 'toggle($event)',
    '(keydown)': 'press($event)',
  },
})
export class ZoomGestures {
  /** The element whose width is changed. */
  readonly appZoomGestures = input.required<HTMLElement | undefined>();
  readonly hasWheelAndDoubleTap = input(true);

  private readonly area = inject<ElementRef<HTMLElement>>(ElementRef).nativeElement;

  /** Times the size at which the whole picture shows. */
  zoom = 1;
  private pinchStart = { zoom: 1, span: 1, spot: { x: 0.5, y: 0.5 } };

  /** Shows the picture this wide, from its top left. */
  openAt(width: number): void {
    const picture = this.appZoomGestures()?.getBoundingClientRect();
    if (!picture?.width) return;
    const topLeft = { clientX: picture.left, clientY: picture.top };
    this.zoomTo((width / picture.width) * this.zoom, topLeft);
  }

  /** Enlarges the picture around something that lies on it. */
  enlarge(times: number, part: Element): void {
    const { left, top, width, height } = part.getBoundingClientRect();
    this.zoomTo(this.zoom * times, { clientX: left + width / 2, clientY: top + height / 2 });
  }

  protected touch({ touches }: TouchEvent): void {
    const picture = this.appZoomGestures();
    if (!picture || touches.length !== 2) return;
    const spot = spotAt(middleOf(touches), picture.getBoundingClientRect());
    this.pinchStart = { zoom: this.zoom, span: spanOf(touches), spot };
  }

  /** Goes by where the fingers began: a browser may tell of one finger's move before the other's. */
  protected pinch(event: TouchEvent): void {
    if (event.touches.length < 2) return;
    event.preventDefault();
    const { zoom, span, spot } = this.pinchStart;
    this.zoomTo((zoom * spanOf(event.touches)) / span, middleOf(event.touches), spot);
  }

  /** A touchpad's two fingers arrive in this way too. */
  protected turn(event: WheelEvent): void {
    if (!event.ctrlKey || !this.hasWheelAndDoubleTap()) return;
    event.preventDefault();
    this.zoomTo(this.zoom * Math.exp(-event.deltaY / 100), event);
  }

  protected toggle(event: MouseEvent): void {
    if (this.hasWheelAndDoubleTap()) this.zoomTo(this.zoom > 1 ? 1 : 2.5, event);
  }

  /** Keys that are pressed in a control on the picture are that control's. */
  protected press({ key, ctrlKey, metaKey, target }: KeyboardEvent): void {
    if (ctrlKey || metaKey || target !== this.area) return;
    const wanted = { '+': this.zoom * step, '=': this.zoom * step, '-': this.zoom / step, '0': 1 };
    if (!Object.hasOwn(wanted, key)) return;
    const { left, top, width, height } = this.area.getBoundingClientRect();
    this.zoomTo(wanted[key as keyof typeof wanted], {
      clientX: left + width / 2,
      clientY: top + height / 2,
    });
  }

  /** Puts a spot of the picture at the point, by default the one that lies there already. */
  private zoomTo(wanted: number, point: Point, wantedSpot?: Spot): void {
    const picture = this.appZoomGestures();
    if (!picture) return;
    const before = picture.getBoundingClientRect();
    const spot = wantedSpot ?? spotAt(point, before);
    const zoom = Math.min(Math.max(wanted, 1), largest);
    const width = (before.width / this.zoom) * zoom;
    picture.style.cssText = zoom > 1 ? `width: ${width}px; max-width: none; max-height: none` : '';
    this.zoom = zoom;

    const after = picture.getBoundingClientRect();
    this.area.scrollBy(
      after.left + spot.x * after.width - point.clientX,
      after.top + spot.y * after.height - point.clientY,
    );
  }
}

interface Point {
  clientX: number;
  clientY: number;
}

/** A place on the picture, in shares of its width and height. */
interface Spot {
  x: number;
  y: number;
}

function spotAt({ clientX, clientY }: Point, { left, top, width, height }: DOMRect): Spot {
  return { x: (clientX - left) / width, y: (clientY - top) / height };
}

function middleOf([one, other]: TouchList): Point {
  return {
    clientX: (one!.clientX + other!.clientX) / 2,
    clientY: (one!.clientY + other!.clientY) / 2,
  };
}

function spanOf([one, other]: TouchList): number {
  return Math.hypot(one!.clientX - other!.clientX, one!.clientY - other!.clientY);
}

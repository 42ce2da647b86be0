import { Component, ElementRef, input, linkedSignal, viewChild } from '@angular/core';
import { TranslatePipe } from '../../core/ui/translate-pipe';

const largest = 6;
const step = 1.5;

/**
 * A picture to look at closely: with two fingers, with the wheel and Ctrl, with a double click, or
 * with the keys + and -. Moving it about is the browser's own scrolling.
 */
@Component({
  selector: 'app-zoom-picture',
  imports: [TranslatePipe],
  template: `
    <div
      #area
      class="area"
      tabindex="0"
      role="group"
      aria-keyshortcuts="+ - 0"
      [attr.aria-label]="'LABELS.PICTURE' | translate"
      (touchstart)="touch($event)"
      (touchmove)="pinch($event)"
      (wheel)="turn($event)"
      (dblclick)="zoomTo(zoom > 1 ? 1 : 2.5, $event)"
      (keydown)="press($event)"
    >
      @if (state() === 'failed') {
        <p>{{ 'MESSAGES.PICTURE_NOT_LOADED' | translate }}</p>
      } @else {
        <img
          #picture
          alt=""
          draggable="false"
          [class.awaited]="state() === 'awaited'"
          [src]="url()"
          (load)="state.set('shown')"
          (error)="state.set('failed')"
        />
      }
    </div>
  `,
  styleUrl: './zoom-picture.scss',
})
export class ZoomPicture {
  readonly url = input.required<string>();

  private readonly area = viewChild.required<ElementRef<HTMLElement>>('area');
  private readonly picture = viewChild<ElementRef<HTMLElement>>('picture');
  protected readonly state = linkedSignal<string, 'awaited' | 'shown' | 'failed'>({
    source: this.url,
    computation: () => 'awaited',
  });

  /** Times the size at which the whole picture shows. */
  protected zoom = 1;
  private pinchStart = { zoom: 1, span: 1, spot: { x: 0.5, y: 0.5 } };

  protected touch({ touches }: TouchEvent): void {
    const picture = this.picture()?.nativeElement;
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
    if (!event.ctrlKey) return;
    event.preventDefault();
    this.zoomTo(this.zoom * Math.exp(-event.deltaY / 100), event);
  }

  protected press({ key, ctrlKey, metaKey }: KeyboardEvent): void {
    if (ctrlKey || metaKey) return;
    const wanted = { '+': this.zoom * step, '=': this.zoom * step, '-': this.zoom / step, '0': 1 };
    if (!Object.hasOwn(wanted, key)) return;
    const { left, top, width, height } = this.area().nativeElement.getBoundingClientRect();
    this.zoomTo(wanted[key as keyof typeof wanted], {
      clientX: left + width / 2,
      clientY: top + height / 2,
    });
  }

  /** Puts a spot of the picture at the point, by default the one that lies there already. */
  protected zoomTo(wanted: number, point: Point, wantedSpot?: Spot): void {
    const picture = this.picture()?.nativeElement;
    if (!picture) return;
    const before = picture.getBoundingClientRect();
    const spot = wantedSpot ?? spotAt(point, before);
    const zoom = Math.min(Math.max(wanted, 1), largest);
    const width = (before.width / this.zoom) * zoom;
    picture.style.cssText = zoom > 1 ? `width: ${width}px; max-width: none; max-height: none` : '';
    this.zoom = zoom;

    const after = picture.getBoundingClientRect();
    this.area().nativeElement.scrollBy(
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

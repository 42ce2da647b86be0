import {
  Component,
  DOCUMENT,
  DestroyRef,
  ElementRef,
  Injector,
  afterNextRender,
  inject,
  input,
  viewChild,
} from '@angular/core';
import { PlatformInfo } from '../../core/device/platform-info';
import { TranslatePipe } from '../../core/ui/translate-pipe';
import { LoadFailureComponent } from '../../shared-ui/load-failure/load-failure-component';
import { ZoomGestures } from '../../shared-ui/viewers/zoom-gestures';
import { DocumentPages } from './document-pages';
import { QueryUriPipe } from './query-uri-pipe';

/** In the reader's text size: print of 11 points is then as large as the app's small text. */
const readableWidth = 38;
/** The share of a page's width that is hardly ever printed on. */
const emptyMargin = 0.08;
/** In pixels. */
const smallestTyped = 12;
const comfortablyTyped = 16;

/** The image of the current page. What stands between its tags lies over it and zooms with it. */
@Component({
  selector: 'app-document-sheet',
  imports: [LoadFailureComponent, QueryUriPipe, TranslatePipe, ZoomGestures],
  templateUrl: './document-sheet.html',
  styleUrl: './document-sheet.scss',
  host: { '[class.placing]': 'isPlacing()' },
})
export class DocumentSheet {
  protected readonly pages = inject(DocumentPages);
  protected readonly isNative = inject(PlatformInfo).isNative;
  private readonly document = inject(DOCUMENT);
  private readonly injector = inject(Injector);
  private readonly window = this.document.defaultView!;

  readonly isPlacing = input(false);
  private isOpened = false;

  private readonly area = viewChild.required<ElementRef<HTMLElement>>('area');
  private readonly sheet = viewChild.required<ElementRef<HTMLElement>>('sheet');
  private readonly picture = viewChild<ElementRef<HTMLImageElement>>('picture');
  private readonly gestures = viewChild.required(ZoomGestures);

  constructor() {
    const observer = new ResizeObserver(() => this.measure());
    afterNextRender(() => observer.observe(this.sheet().nativeElement));
    inject(DestroyRef).onDestroy(() => observer.disconnect());
    this.pages.scrollPosition = () => this.getScrollPosition();
  }

  protected imageLoaded(): void {
    if (!this.isOpened) this.openReadable();
    this.isOpened = true;
    this.measure();
    // The same page may have come anew, with a signature.
    if (this.pages.shownPage() !== this.pages.currentDocPage())
      this.area().nativeElement.scrollTop = 0;
    this.pages.imageLoaded();
  }

  /** On a phone a whole page is too small to type in, whatever the size of the reader's text. */
  protected enlargeText({ target }: FocusEvent): void {
    if (!(target instanceof HTMLTextAreaElement)) return;
    const { zoom } = this.gestures();
    const shown = parseFloat(getComputedStyle(target).fontSize) * zoom;
    if (shown >= smallestTyped) return;
    const room = this.area().nativeElement.clientWidth / target.getBoundingClientRect().width;
    const times = Math.min(comfortablyTyped / shown, room * 0.95);
    if (times <= 1) return;
    this.gestures().enlarge(times, target);
    this.measure();
    // The fields take their new places with the next drawing.
    const scroll = () => target.scrollIntoView({ block: 'center', inline: 'nearest' });
    afterNextRender(scroll, { injector: this.injector });
  }

  /** The page scrolls sideways where it must; only who places fields sees all of its width. */
  private openReadable(): void {
    const { documentElement } = this.document;
    const readable = readableWidth * parseFloat(getComputedStyle(documentElement).fontSize);
    const area = this.area().nativeElement;
    this.gestures().openAt(this.isPlacing() ? Math.min(readable, area.clientWidth) : readable);
    area.scrollLeft = readable * emptyMargin;
  }

  private measure(): void {
    const picture = this.picture()?.nativeElement;
    if (!picture?.naturalWidth || !picture.complete) return;
    const { naturalWidth, naturalHeight } = picture;
    const { zoom } = this.gestures();
    const width = picture.getBoundingClientRect().width / zoom;
    // A page that waits on the navigation stack has no size.
    if (!width) return;
    const height = (width * naturalHeight) / naturalWidth;
    const windowWidth = this.window.innerWidth || this.window.screen.width;
    this.pages.image.set({ naturalWidth, naturalHeight, width, height, windowWidth });
    this.pages.zoom.set(zoom);
  }

  private getScrollPosition(): { left: number; top: number } {
    const area = this.area().nativeElement.getBoundingClientRect();
    const sheet = this.sheet().nativeElement.getBoundingClientRect();
    const { zoom } = this.gestures();
    return {
      left: Math.max(area.left - sheet.left, 0) / zoom,
      top: Math.max(area.top - sheet.top, 0) / zoom,
    };
  }
}

import {
  Component,
  DOCUMENT,
  DestroyRef,
  ElementRef,
  afterNextRender,
  inject,
  viewChild,
} from '@angular/core';
import { PlatformInfo } from '../../core/device/platform-info';
import { TranslatePipe } from '../../core/ui/translate-pipe';
import { LoadFailureComponent } from '../../shared-ui/load-failure/load-failure-component';
import { ZoomGestures } from '../../shared-ui/viewers/zoom-gestures';
import { DocumentPages } from './document-pages';
import { QueryUriPipe } from './query-uri-pipe';

/** The image of the current page. What stands between its tags lies over it and zooms with it. */
@Component({
  selector: 'app-document-sheet',
  imports: [LoadFailureComponent, QueryUriPipe, TranslatePipe, ZoomGestures],
  templateUrl: './document-sheet.html',
  styleUrl: './document-sheet.scss',
})
export class DocumentSheet {
  protected readonly pages = inject(DocumentPages);
  protected readonly isNative = inject(PlatformInfo).isNative;
  private readonly window = inject(DOCUMENT).defaultView!;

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
    this.measure();
    this.area().nativeElement.scrollTop = 0;
    this.pages.imageLoaded();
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

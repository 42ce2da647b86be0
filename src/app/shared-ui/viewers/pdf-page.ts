import {
  Component,
  DestroyRef,
  ElementRef,
  ViewEncapsulation,
  afterNextRender,
  inject,
  input,
  viewChild,
} from '@angular/core';
import { PDFDocumentProxy, RenderTask, TextLayer } from 'pdfjs-dist/legacy/build/pdf.mjs';

/** Wide enough to read small print after enlarging the page with two fingers. */
const sharpWidth = 1600;
/** Phones draw nothing at all on a larger canvas. */
const mostPixels = 12_000_000;

/** One page, drawn while it is near: a phone has no room for the pictures of a long document. */
@Component({
  selector: 'app-pdf-page',
  template: `
    <canvas #canvas></canvas>
    <div #text class="text"></div>
  `,
  styleUrl: './pdf-page.scss',
  // The reader makes the elements of the text.
  encapsulation: ViewEncapsulation.None,
  host: { '[style.aspect-ratio]': 'shape()' },
})
export class PdfPage {
  readonly file = input.required<PDFDocumentProxy>();
  readonly number = input.required<number>();
  /** Width by height, until the page itself is known. */
  readonly shape = input.required<number>();

  private readonly host = inject<ElementRef<HTMLElement>>(ElementRef).nativeElement;
  private readonly canvas = viewChild.required<ElementRef<HTMLCanvasElement>>('canvas');
  private readonly text = viewChild.required<ElementRef<HTMLElement>>('text');
  private isNear = false;
  private width = 0;
  private drawing?: RenderTask;

  constructor() {
    const destroyRef = inject(DestroyRef);
    afterNextRender(() => {
      const nearness = new IntersectionObserver(([change]) => this.meet(change!.isIntersecting), {
        root: this.host.parentElement,
        rootMargin: '100% 0px',
      });
      const size = new ResizeObserver(() => this.fitText());
      nearness.observe(this.host);
      size.observe(this.host);
      destroyRef.onDestroy(() => {
        nearness.disconnect();
        size.disconnect();
        this.meet(false);
      });
    });
  }

  private meet(isNear: boolean): void {
    if (isNear === this.isNear) return;
    this.isNear = isNear;
    if (isNear) {
      // Leaving ends the drawing, and a page with a fault stays as far as it came.
      this.draw().catch(() => undefined);
    } else {
      this.drawing?.cancel();
      this.canvas().nativeElement.width = 0;
      this.text().nativeElement.replaceChildren();
    }
  }

  private async draw(): Promise<void> {
    const page = await this.file().getPage(this.number());
    if (!this.isNear) return;
    const { width, height } = page.getViewport({ scale: 1 });
    this.width = width;
    this.host.style.aspectRatio = `${width / height}`;
    this.fitText();

    const sharp = Math.max(this.host.clientWidth * devicePixelRatio, sharpWidth) / width;
    const scale = Math.min(sharp, Math.sqrt(mostPixels / (width * height)));
    const viewport = page.getViewport({ scale });
    const canvas = this.canvas().nativeElement;
    canvas.width = viewport.width;
    canvas.height = viewport.height;
    this.drawing = page.render({ canvas, viewport });
    await this.drawing.promise;

    if (!this.isNear) return;
    const container = this.text().nativeElement;
    const textContentSource = page.streamTextContent();
    await new TextLayer({ textContentSource, container, viewport }).render();
  }

  private fitText(): void {
    if (!this.width) return;
    const scale = this.host.clientWidth / this.width;
    this.host.style.setProperty('--total-scale-factor', `${scale}`);
  }
}

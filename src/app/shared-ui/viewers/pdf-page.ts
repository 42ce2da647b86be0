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
import { PDFDocumentProxy, PDFPageProxy, TextLayer } from 'pdfjs-dist/legacy/build/pdf.mjs';
import type { DrawingTurns } from './drawing-turns';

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
  /** Shared by the pages of a document. */
  readonly turns = input.required<DrawingTurns>();

  private readonly host = inject<ElementRef<HTMLElement>>(ElementRef).nativeElement;
  private readonly canvas = viewChild.required<ElementRef<HTMLCanvasElement>>('canvas');
  private readonly text = viewChild.required<ElementRef<HTMLElement>>('text');
  private width = 0;
  /** Ends what was begun for the page, once it is no longer near. */
  private stay?: AbortController;

  constructor() {
    const destroyRef = inject(DestroyRef);
    afterNextRender(() => {
      const nearness = new IntersectionObserver(
        // A busy browser tells of several changes at once, the latest last.
        (changes) => this.meet(changes.at(-1)!.isIntersecting),
        { root: this.host.closest('.area'), rootMargin: '100% 0px' },
      );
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
    if (isNear === !!this.stay) return;
    this.stay?.abort();
    this.stay = isNear ? new AbortController() : undefined;
    if (this.stay) {
      const { signal } = this.stay;
      // Others would wait in vain for a page that never comes, also once it is out of sight.
      const gone = new Promise<never>((_, reject) => signal.addEventListener('abort', reject));
      const page = Promise.race([this.read(), gone]);
      // A page that can't be read stays empty.
      page.catch(() => undefined);
      const draw = async () => this.draw(await page, signal);
      this.turns().add({ host: this.host, draw }, signal);
    } else {
      this.canvas().nativeElement.width = 0;
      this.text().nativeElement.replaceChildren();
    }
  }

  /** At once, not in turn: pages must not change their shape while they are drawn one by one. */
  private async read(): Promise<PDFPageProxy> {
    const page = await this.file().getPage(this.number());
    const { width, height } = page.getViewport({ scale: 1 });
    this.width = width;
    this.host.style.aspectRatio = `${width / height}`;
    this.fitText();
    return page;
  }

  private async draw(page: PDFPageProxy, away: AbortSignal): Promise<void> {
    const { width, height } = page.getViewport({ scale: 1 });
    const sharp = Math.max(this.host.clientWidth * devicePixelRatio, sharpWidth) / width;
    const scale = Math.min(sharp, Math.sqrt(mostPixels / (width * height)));
    const viewport = page.getViewport({ scale });
    const canvas = this.canvas().nativeElement;
    canvas.width = viewport.width;
    canvas.height = viewport.height;
    const drawing = page.render({ canvas, viewport });
    away.addEventListener('abort', () => drawing.cancel());
    await drawing.promise;

    const container = this.text().nativeElement;
    const textContentSource = page.streamTextContent();
    const text = new TextLayer({ textContentSource, container, viewport });
    away.addEventListener('abort', () => text.cancel());
    await text.render();
  }

  private fitText(): void {
    if (!this.width) return;
    const scale = this.host.clientWidth / this.width;
    this.host.style.setProperty('--total-scale-factor', `${scale}`);
  }
}

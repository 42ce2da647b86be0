/*
 * Loads a PDF with PDF.js in a worker of its own and lays out one element for each page. Until the
 * file is set the template shows a skeleton, or a message once loading has failed. The address is
 * read once, after the first render, so a later change of it loads nothing. Loading, document and
 * worker end with the component.
 */
import {
  Component,
  DestroyRef,
  Injector,
  afterNextRender,
  inject,
  input,
  output,
  signal,
} from '@angular/core';
// Old phones lack much of what the reader's other build expects.
import { PDFDocumentProxy, PDFWorker, getDocument } from 'pdfjs-dist/legacy/build/pdf.mjs';
import { UpdatePrompt } from '../../core/session/update-prompt';
import { TranslatePipe } from '../../core/ui/translate-pipe';
import { SkeletonLoaderComponent } from '../skeleton-loader/skeleton-loader-component';
import { DrawingTurns } from './drawing-turns';
import { PdfPage } from './pdf-page';
import { ZoomGestures } from './zoom-gestures';

/** A PDF page by page, for browsers that can't show one by themselves. */
@Component({
  selector: 'app-pdf-pages',
  imports: [PdfPage, SkeletonLoaderComponent, TranslatePipe, ZoomGestures],
  template: `
    @if (file(); as file) {
      <div
        class="area"
        [attr.aria-label]="'LABELS.PDF_PAGES' | translate"
        [appZoomGestures]="pages"
      >
        <div #pages class="pages">
          @for (number of file.numbers; track number) {
            <app-pdf-page
              [file]="file.content"
              [number]="number"
              [shape]="file.shape"
              [turns]="turns"
            />
          }
        </div>
      </div>
    } @else if (hasFailed()) {
      <p>{{ 'MESSAGES.FAILED_TO_LOAD_DOCUMENT' | translate }}</p>
    } @else {
      <app-skeleton-loader [count]="6" />
    }
  `,
  styles: `
    :host {
      display: block;
      overflow: hidden;
    }
    .area {
      height: 100%;
      overflow: auto;
    }
    .pages {
      max-width: 1000px;
      margin: 0 auto;
    }
    p {
      margin: 0;
      padding: 48px 24px;
      color: var(--vorabel-text-secondary);
      font-size: 1rem;
      text-align: center;
    }
  `,
})
export class PdfPagesComponent {
  readonly url = input.required<string>();
  /** The document has loaded, or has failed to. */
  readonly settled = output();

  /**
   * Handed to each page: with separate queues, pages would be drawn side by side.
   */
  protected readonly turns = new DrawingTurns();
  protected readonly hasFailed = signal(false);
  /**
   * Set only after the first page has been read too, so the page elements have a shape from the
   * start.
   */
  protected readonly file = signal<
    { content: PDFDocumentProxy; numbers: number[]; shape: number } | undefined
  >(undefined);

  constructor() {
    const destroyRef = inject(DestroyRef);
    // Kept for later, because inject() no longer works by the time the worker reports an error.
    const injector = inject(Injector);
    afterNextRender(() => {
      const port = new Worker(new URL('./pdf-worker', import.meta.url), { type: 'module' });
      // Turns an error of the worker into a rejection, so that the race below can fail even if the
      // loading promise itself never settles.
      const isLost = new Promise<never>((_, fail) => port.addEventListener('error', fail));
      // It may have gone with its build.
      isLost.catch(() => injector.get(UpdatePrompt).checkBuildHashAndNotify());
      const worker = PDFWorker.create({ port });
      // Resolved against the base address, not the current route: with a base of /app/ this is
      // /app/assets/pdf/.
      const extras = new URL('assets/pdf/', document.baseURI).href;
      const loading = getDocument({
        url: new URL(this.url(), document.baseURI),
        worker,
        // Fonts and decoders of pictures that some PDFs expect to find; fetched when one does.
        cMapUrl: `${extras}cmaps/`,
        standardFontDataUrl: `${extras}standard_fonts/`,
        wasmUrl: `${extras}wasm/`,
      });
      // The order matters: loading still needs the worker while it shuts down, so the worker goes
      // last, even if the shutdown fails. The thread was created here and only lent to PDF.js as a
      // port, so it is also ended here.
      destroyRef.onDestroy(() => {
        void loading.destroy().finally(() => {
          worker.destroy();
          port.terminate();
        });
      });
      // The catch covers open() as well, such as a first page that can't be read. As it stands
      // before the then, settled follows a failure too.
      void this.open(Promise.race([loading.promise, isLost]))
        .catch(() => this.hasFailed.set(true))
        .then(() => {
          // Closing the viewer can make the loading fail, and Angular throws when a destroyed
          // component's output emits.
          if (!destroyRef.destroyed) this.settled.emit();
        });
    });
  }

  private async open(loading: Promise<PDFDocumentProxy>): Promise<void> {
    const content = await loading;
    // The first page's shape serves for the others until each is read: 595 by 842 gives about
    // 0.71.
    const { width, height } = (await content.getPage(1)).getViewport({ scale: 1 });
    // PDF.js counts pages from 1, so three pages give 1, 2, 3.
    const numbers = Array.from({ length: content.numPages }, (_, index) => index + 1);
    this.file.set({ content, numbers, shape: width / height });
  }
}

/*
 * Shows a PDF in an iframe and watches its loading with a timer. When the frame reports a load or
 * the time runs out, the frame is checked: either it counts as loaded and the watch ends, or the
 * user is asked whether to try again. A yes raises the attempt number, which gives the template a
 * new frame, and starts a new watch.
 */
import {
  Component,
  DestroyRef,
  ElementRef,
  afterNextRender,
  computed,
  inject,
  input,
  signal,
  viewChild,
} from '@angular/core';
import { Questions } from '../../core/ui/questions';
import { TranslatePipe } from '../../core/ui/translate-pipe';
import { ListLoaderComponent } from '../list-loader/list-loader-component';
import { SafePipe } from '../pipes/safe-pipe';
import { emptyPage, trustedUrl } from '../pipes/trusted-url';

/** After this time the user is asked whether to go on. */
const timeoutMs = 998_000;

/** A PDF as the browser itself shows it. */
@Component({
  selector: 'app-pdf-frame',
  imports: [ListLoaderComponent, SafePipe, TranslatePipe],
  template: `
    @if (isLoading()) {
      <app-list-loader />
    }
    <!-- A frame of its own for each try: the same address again would load nothing. -->
    @for (each of [attempt()]; track each) {
      <iframe
        #frame
        name="frame"
        [title]="'LABELS.DOCUMENT' | translate"
        [src]="address() | safe: 'resourceUrl'"
        (load)="onLoad(frame)"
      ></iframe>
    }
  `,
  styles: `
    :host {
      display: block;
      position: relative;
    }
    /* Below the frame: some browsers never tell that a PDF has loaded, but it will cover this. */
    app-list-loader {
      position: absolute;
      inset: 96px 0 auto;
    }
    iframe {
      display: block;
      position: relative;
      width: 100%;
      height: 100%;
      border: 0;
    }
  `,
})
export class PdfFrameComponent {
  readonly url = input.required<string>();

  private readonly destroyRef = inject(DestroyRef);
  private readonly frame = viewChild<ElementRef<HTMLIFrameElement>>('frame');
  private readonly questions = inject(Questions);

  protected readonly attempt = signal(1);
  /**
   * An empty url is passed on as it is; 'a.pdf' becomes 'a.pdf#scrollbar=0'.
   */
  protected readonly address = computed(() => this.url() && `${this.url()}#scrollbar=0`);
  protected readonly isLoading = signal(false);
  /** Runs until the frame has loaded. */
  private watch?: ReturnType<typeof setTimeout>;

  constructor() {
    afterNextRender(() => this.startWatch());
    this.destroyRef.onDestroy(() => this.endWatch());
  }

  protected onLoad(frame: HTMLIFrameElement): void {
    // A load counts only while the watch runs, so a late one can't bring up the question again.
    if (this.watch === undefined) return;
    // The empty page is neither success nor failure: when a frame reports that one, the watch
    // simply goes on.
    if (hasLoaded(frame)) this.endWatch();
    else if (frame.contentDocument?.URL !== emptyPage) void this.askToRetry();
  }

  private startWatch(): void {
    // With the empty page as its address the frame has nothing to wait for, so neither loader nor
    // timer starts.
    if (trustedUrl(this.url()) === emptyPage) return;
    this.isLoading.set(true);
    this.watch = setTimeout(() => this.onTimeout(), timeoutMs);
  }

  /** It may be there all the same: not every browser has told of it. */
  private onTimeout(): void {
    const frame = this.frame()?.nativeElement;
    if (frame && hasLoaded(frame)) this.endWatch();
    else void this.askToRetry();
  }

  private endWatch(): void {
    clearTimeout(this.watch);
    // Must be reset along with the timer, since onLoad takes a set handle as the sign that a watch
    // is running.
    this.watch = undefined;
    this.isLoading.set(false);
  }

  private async askToRetry(): Promise<void> {
    // Ends the watch before asking, so that neither the timer nor another load asks again while
    // the user decides.
    this.endWatch();
    const isRetry = await this.questions.ask({
      message: 'MESSAGES.FAILED_TO_LOAD_DOCUMENT',
      deed: 'BUTTONS.RETRY',
    });
    // The viewer may have closed while the question was open. A watch started now would outlive
    // the onDestroy callback that clears it.
    if (!isRetry || this.destroyRef.destroyed) return;
    this.attempt.update((attempt) => attempt + 1);
    this.startWatch();
  }
}

/** Any other page that the app can read is one of its own, such as that of a missing file. */
function hasLoaded({ src, contentDocument }: HTMLIFrameElement): boolean {
  // The document of another origin reads as null and can't be checked, so such a frame counts as
  // loaded, even when the time has run out.
  return (
    !contentDocument || src.includes('blob') || contentDocument.contentType === 'application/pdf'
  );
}

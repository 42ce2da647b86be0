import {
  Component,
  DestroyRef,
  afterNextRender,
  computed,
  inject,
  input,
  signal,
} from '@angular/core';
import { injectBusyWork } from '../../core/state/busy-overlay';
import { CommonService } from '../../core/ui/common-service';
import { TranslatePipe } from '../../core/ui/translate-pipe';
import { SafePipe } from '../pipes/safe-pipe';
import { emptyPage, trustedUrl } from '../pipes/trusted-url';

/** After this time the user is asked whether to go on. */
const timeoutMs = 998_000;

/** A PDF as the browser itself shows it, under the app's busy overlay until it is there. */
@Component({
  selector: 'app-pdf-frame',
  imports: [SafePipe, TranslatePipe],
  template: `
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
    }
    iframe {
      display: block;
      width: 100%;
      height: 100%;
      border: 0;
    }
  `,
})
export class PdfFrameComponent {
  readonly url = input.required<string>();

  private readonly common = inject(CommonService);
  private readonly destroyRef = inject(DestroyRef);
  private readonly wait = injectBusyWork();

  protected readonly attempt = signal(1);
  protected readonly address = computed(() => this.url() && `${this.url()}#scrollbar=0`);
  /** Runs until the frame has loaded. */
  private watch?: ReturnType<typeof setTimeout>;

  constructor() {
    afterNextRender(() => this.startWatch());
    this.destroyRef.onDestroy(() => this.endWatch());
  }

  protected onLoad(frame: HTMLIFrameElement): void {
    if (this.watch === undefined) return;
    if (hasLoaded(frame)) this.endWatch();
    else if (frame.contentDocument?.URL !== emptyPage) void this.askToRetry();
  }

  private startWatch(): void {
    if (trustedUrl(this.url()) === emptyPage) return;
    this.wait.begin();
    this.watch = setTimeout(() => void this.askToRetry(), timeoutMs);
  }

  private endWatch(): void {
    clearTimeout(this.watch);
    this.watch = undefined;
    this.wait.end();
  }

  private async askToRetry(): Promise<void> {
    this.endWatch();
    const isRetry = await this.common.showAlert<boolean>({
      header: 'MESSAGES.FAILED_TO_LOAD_DOCUMENT',
      message: '',
      buttons: [
        { text: 'BUTTONS.CANCEL', confirm: false },
        { text: 'BUTTONS.RETRY', confirm: true },
      ],
    });
    if (!isRetry || this.destroyRef.destroyed) return;
    this.attempt.update((attempt) => attempt + 1);
    this.startWatch();
  }
}

/** Any other page that the app can read is one of its own, such as that of a missing file. */
function hasLoaded({ src, contentDocument }: HTMLIFrameElement): boolean {
  return (
    !contentDocument || src.includes('blob') || contentDocument.contentType === 'application/pdf'
  );
}

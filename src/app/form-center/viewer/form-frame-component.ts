import {
  Component,
  DOCUMENT,
  DestroyRef,
  ElementRef,
  computed,
  inject,
  input,
  output,
  signal,
  viewChild,
} from '@angular/core';
import { takeUntilDestroyed } from '@angular/core/rxjs-interop';
import { DomSanitizer } from '@angular/platform-browser';
import { IonSpinner } from '@ionic/angular/ion-spinner';
import { delay, filter, fromEvent } from 'rxjs';
import { AppConstants } from '../../core/constants/app-constants';
import { TranslatePipe } from '../../core/ui/translate-pipe';
import { type FrameMessage, readFrameMessage } from './frame-messages';

/** A page of the forms server in a frame, which follows the page's messages. */
@Component({
  selector: 'app-form-frame',
  imports: [IonSpinner, TranslatePipe],
  template: `
    <div
      id="iframe-overlay"
      role="status"
      [class.hide]="!isSubmitting()"
      [style.height.px]="heights()?.overlay"
    >
      <div>
        <ion-spinner aria-hidden="true" />
        <p id="loader-message" [hidden]="isCampaignForm()">{{ submittingMessage }}</p>
      </div>
    </div>
    <iframe
      #frame
      id="form-view-frame"
      scrolling="no"
      [src]="trustedUrl()"
      [title]="iframeTitle() || ('TITLES.VIEW_FORMS' | translate)"
      [class.read-only]="isFormViewFrame()"
      [style.height.px]="heights()?.frame"
      (load)="onLoad()"
    ></iframe>
  `,
  styleUrl: './form-frame-component.scss',
})
export class FormFrameComponent {
  readonly formUrl = input.required<string>();
  readonly isFormViewFrame = input(false);
  readonly isCampaignForm = input(false);
  readonly pageLoad = output();
  /** The page has spoken, which the page of a server's error never does. */
  readonly heard = output();
  /** True when the page begins to submit, false when it has an answer or none came. */
  readonly submitting = output<boolean>();
  /** The page tells whether it holds answers that it has not saved. */
  readonly unsavedChange = output<boolean>();
  readonly scrolledToTop = output();
  readonly editSubmitted = output();

  private readonly document = inject(DOCUMENT);
  private readonly sanitizer = inject(DomSanitizer);
  private readonly frame = viewChild<ElementRef<HTMLIFrameElement>>('frame');

  protected readonly submittingMessage = AppConstants.loaderMessages.submittingMessage;
  protected readonly heights = signal<FrameMessage['heights']>(undefined);
  protected readonly iframeTitle = signal('');
  protected readonly isSubmitting = signal(false);
  protected readonly trustedUrl = computed(() =>
    this.sanitizer.bypassSecurityTrustResourceUrl(this.formUrl()),
  );

  constructor() {
    // The form sets the window's language, but only for as long as it is open.
    const { lang } = this.document.documentElement;
    inject(DestroyRef).onDestroy(() => (this.document.documentElement.lang = lang));
    fromEvent<MessageEvent>(window, 'message')
      .pipe(
        filter(({ data, origin }) => !!data && origin === new URL(this.formUrl()).origin),
        delay(0),
        takeUntilDestroyed(),
      )
      .subscribe((event) => this.postMessageCallback(event));
  }

  protected onLoad(): void {
    // A frame also loads its first, empty document, before it has an address.
    if (this.frame()?.nativeElement.src) this.pageLoad.emit();
  }

  private postMessageCallback({ data }: MessageEvent): void {
    const message = readFrameMessage(data);
    const { heights, isSubmitting, language, title } = message;
    this.heard.emit();
    if (heights) this.heights.set(heights);
    if (isSubmitting !== undefined) {
      this.isSubmitting.set(isSubmitting);
      this.submitting.emit(isSubmitting);
    }
    if (language) this.document.documentElement.lang = language;
    if (title !== undefined) {
      this.document.title = title;
      this.iframeTitle.set(title);
    }
    if (message.isUnsaved !== undefined) this.unsavedChange.emit(message.isUnsaved);
    if (message.scrollsToTop) this.scrolledToTop.emit();
    if (message.isEditSubmitted) this.editSubmitted.emit();
  }
}

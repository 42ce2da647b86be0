/*
 * Shows a stored form in a sandboxed frame and writes the values its page hands over back to the
 * phone. Entering the page sets the entry, from which the frame's content is computed; once the
 * form reports that it has loaded, the stored values are sent in. Messages are handled in a queue,
 * and two counters tell whether the user's latest input has been stored. Leaving relies on both:
 * it asks the frame for its values and waits for the writes to catch up.
 */
import { Component, ElementRef, computed, inject, signal, viewChild } from '@angular/core';
import { takeUntilDestroyed } from '@angular/core/rxjs-interop';
import { DomSanitizer } from '@angular/platform-browser';
import { IonContent } from '@ionic/angular/ion-content';
import { Subject, filter, firstValueFrom, fromEvent, of, timeout } from 'rxjs';
import { RoutePaths } from '../../core/constants/route-paths';
import { parseJson } from '../../core/helpers/json';
import { onPageEntry } from '../../core/helpers/navigation-state';
import { PersistentService } from '../../core/storage/persistent-service';
import { CommonService } from '../../core/ui/common-service';
import { Failures } from '../../core/ui/failures';
import type { PageWithInput } from '../../core/unsent/unsaved-input';
import { FooterComponent } from '../../shared-ui/footer/footer-component';
import { HeaderComponent } from '../../shared-ui/header/header-component';
import { LoadFailureComponent } from '../../shared-ui/load-failure/load-failure-component';
import { withBridge } from './frame-bridge';
import { readOfflineMessage } from './offline-message';
import type { OfflineFieldValue, OfflineWorklistItem } from './offline-records';

/**
 * After this long without an outcome saveInput stops waiting, even if input is still unsaved.
 */
const handOverTimeoutMs = 5000;

/** Fills a downloaded form. The page is its server's code, so it runs without the app's origin. */
@Component({
  selector: 'app-view-offline-form',
  imports: [FooterComponent, HeaderComponent, IonContent, LoadFailureComponent],
  template: `
    <app-header [headerTitle]="entry()?.formname ?? ''" />
    <ion-content [scrollY]="false">
      @if (hasFailed()) {
        <app-load-failure text="MESSAGES.FORM_LOAD_FAILED" (retry)="hasFailed.set(false)" />
      } @else if (formPage(); as formPage) {
        <iframe
          #frame
          id="view-form"
          sandbox="allow-scripts allow-forms allow-modals"
          [title]="entry()?.formname"
          [srcdoc]="formPage"
        ></iframe>
      }
    </ion-content>
    <app-footer />
  `,
  styleUrl: './view-offline-form-page.scss',
})
export class ViewOfflineFormPage implements PageWithInput {
  private readonly common = inject(CommonService);
  private readonly failure = inject(Failures);
  private readonly sanitizer = inject(DomSanitizer);
  private readonly store = inject(PersistentService);

  private readonly frame = viewChild<ElementRef<HTMLIFrameElement>>('frame');
  /** One message after the other, or an earlier write could land on a later one. */
  private handled = Promise.resolve();
  /** Every one of the user's, counted from the first. */
  private inputs = 0;
  /**
   * What inputs stood at when the last stored values arrived. With 5 inputs and 3 here, something
   * is unsaved.
   */
  private storedInputs = 0;
  /**
   * Tells the outcome of each write of form values, for saveInput to wait on.
   */
  private readonly saved = new Subject<boolean>();
  private visit?: AbortSignal;

  protected readonly entry = signal<OfflineWorklistItem | undefined>(undefined);
  protected readonly hasFailed = signal(false);
  /**
   * Angular would strip the scripts from srcdoc without the bypass. Being computed, the value
   * stays the same object until the entry changes; a new one at each check would reload the frame
   * and lose its input.
   */
  protected readonly formPage = computed(() => {
    const entry = this.entry();
    return entry && this.sanitizer.bypassSecurityTrustHtml(withBridge(entry.formContent));
  });

  constructor() {
    // A form without content shows the failure at once; without any form the user is sent to the
    // list.
    onPageEntry<{ viewData: { form?: OfflineWorklistItem } }>(({ viewData }, visit) => {
      this.visit = visit;
      this.entry.set(viewData?.form);
      this.hasFailed.set(!!viewData?.form && !viewData.form.formContent);
      if (!viewData?.form) this.common.redirectPage(RoutePaths.offlineForms);
    });
    fromEvent<MessageEvent>(window, 'message')
      .pipe(takeUntilDestroyed())
      .subscribe((event) => this.onIncomingMessage(event));
  }

  ionViewDidLeave(): void {
    // While the visit isn't over the user may come back, so the frame and its input stay.
    if (!this.visit?.aborted) return;
    this.entry.set(undefined);
    // The input is given up along with the frame, so it no longer counts as unsaved.
    this.storedInputs = this.inputs;
  }

  hasUnsavedInput(): boolean {
    return this.inputs > this.storedInputs;
  }

  /** The page hands its values over when it likes, so those of the last moment have to be asked for. */
  async saveInput(): Promise<void> {
    // A failed write ends the wait at once, a successful one only when no later input is left.
    // This resolves either way, so hasUnsavedInput has to be asked for the result.
    const isOver = this.saved.pipe(
      filter((isStored) => !isStored || !this.hasUnsavedInput()),
      timeout({ first: handOverTimeoutMs, with: () => of(false) }),
    );
    // A sandboxed frame has an opaque origin that no address matches, so the target must be '*'.
    // The answer comes in a later task, after the line below has subscribed.
    this.frame()?.nativeElement.contentWindow?.postMessage({ isLeaving: true }, '*');
    await firstValueFrom(isOver);
  }

  private onIncomingMessage({ data, source }: MessageEvent): void {
    // Taken now, since a queued write may run after the entry has changed and must still reach its
    // own form.
    const id = this.entry()?.offlineFormId;
    const page = this.frame()?.nativeElement.contentWindow;
    // The origin of every sandboxed frame reads "null": only the source tells ours.
    if (!data || id === undefined || !page || source !== page) return;
    const { formData, eSignatureLogs, manualSave, formLoaded, hasNewInput } =
      readOfflineMessage(data);
    if (hasNewInput) this.inputs++;
    // Counted on arrival: if the values come at input 4 and a fifth follows during the write, 4 is
    // recorded and the fifth stays unsaved.
    const { inputs } = this;
    // Both steps catch their own errors, which keeps the queue going: after a rejection no later
    // message would be handled.
    this.handled = this.handled.then(async () => {
      if (formData) {
        const isStored = await this.save(id, formData, eSignatureLogs, manualSave);
        if (isStored) this.storedInputs = inputs;
        this.saved.next(isStored);
      }
      if (formLoaded) await this.uploadData(id, page);
    });
  }

  private async save(
    id: number,
    values: unknown[],
    logs: string,
    isManual: boolean,
  ): Promise<boolean> {
    try {
      await this.store.updateOfflineFormData(id, JSON.stringify(values), logs);
      if (isManual) {
        this.common.showMessage('MESSAGES.SAVE_AS_DRAFT_MESSAGE', { isFailure: false });
      }
      return true;
    } catch {
      this.failure.show('ERROR_MESSAGES.OFFLINE_STORE_FAILED');
      return false;
    }
  }

  private async uploadData(id: number, page: Window): Promise<void> {
    try {
      // Read anew, because the entry only knows whether there are values, not what they are.
      const record = await this.store.getOfflineFormData(id);
      const uploadData = parseJson<OfflineFieldValue[]>(record?.formData ?? '');
      // Without stored values nothing is sent, and the form stays as it was loaded.
      if (uploadData && uploadData.length > 0) page.postMessage({ uploadData }, '*');
    } catch {
      // An empty form would be saved over the answers that couldn't be read.
      this.hasFailed.set(true);
    }
  }
}

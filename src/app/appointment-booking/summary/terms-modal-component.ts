/*
 * Shows the terms in a full-screen modal that the summary page opens through documentSummary. The
 * modal's contents are mounted from the start, so the PDF can be loading before anybody opens it.
 * Opening only shows the busy overlay if the document has neither settled nor failed to get its
 * reader.
 */
import { Component, computed, effect, inject, signal, viewChild } from '@angular/core';
import { IonModal } from '@ionic/angular/ion-modal';
import { environment } from '../../../environments/environment';
import { BusyOverlay } from '../../core/state/busy-overlay';
import { TranslatePipe } from '../../core/ui/translate-pipe';
import { PdfPagesComponent } from '../../shared-ui/viewers/pdf-pages-component';

/** The terms. They load with the summary, which does not wait for the PDF reader. */
@Component({
  selector: 'app-booking-terms',
  imports: [IonModal, PdfPagesComponent, TranslatePipe],
  template: `
    <ion-modal
      class="barlow-regular"
      [keepContentsMounted]="true"
      [attr.aria-label]="'LABELS.TERMS_AND_CONDITIONS' | translate"
      (willDismiss)="isOpen.set(false)"
    >
      <ng-template>
        <div class="bar">
          <button type="button" (click)="closeModal()">{{ 'BUTTONS.GO_BACK' | translate }}</button>
          <h2>{{ 'LABELS.TERMS_AND_CONDITIONS' | translate }}</h2>
        </div>
        @defer (on immediate) {
          <app-pdf-pages [url]="agreementUrl" (settled)="onPdfLoaded.set(true)" />
        } @error {
          <p #noReader>{{ 'MESSAGES.FAILED_TO_LOAD_DOCUMENT' | translate }}</p>
        }
      </ng-template>
    </ion-modal>
  `,
  styles: `
    @use '../frame/booking-styles' as booking;

    ion-modal {
      @include booking.full-screen;
    }
    .bar {
      @include booking.bar;
    }
    button {
      @include booking.link;
    }
    h2 {
      margin: 0 12px;
      font-size: 1.25rem;
    }
    app-pdf-pages,
    p {
      flex: 1;
    }
    p {
      padding: 24px;
      text-align: center;
    }
  `,
})
export class TermsModalComponent {
  private readonly modal = viewChild.required(IonModal);
  /**
   * Found only when the deferred block fails and its error text is rendered; until then it is
   * undefined.
   */
  private readonly noReader = viewChild('noReader');

  protected readonly agreementUrl = environment.appointmentBookingDocument;
  protected readonly isOpen = signal(false);
  protected readonly onPdfLoaded = signal(false);

  constructor() {
    const overlay = inject(BusyOverlay);
    // Each of the three ends the wait: closing the modal, a settled PDF, or a reader that could
    // not be loaded. A settled PDF stays settled, so a second opening does not wait.
    const waits = computed(() => this.isOpen() && !this.onPdfLoaded() && !this.noReader());
    effect((onCleanup) => {
      // The overlay begins at once, and what begin returns is kept as the cleanup. Angular runs it
      // before the effect's next run and when the component is destroyed, so the overlay cannot
      // outlive the modal.
      if (waits()) onCleanup(overlay.begin());
    });
  }

  documentSummary(): void {
    this.isOpen.set(true);
    void this.modal().present();
  }

  protected closeModal(): void {
    void this.modal().dismiss();
  }
}

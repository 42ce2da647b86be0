import { Component, computed, inject, input } from '@angular/core';
import { IonIcon } from '@ionic/angular/ion-icon';
import { addIcons } from 'ionicons';
import { close } from 'ionicons/icons';
import { AppConstants } from '../../core/constants/app-constants';
import { PlatformInfo } from '../../core/device/platform-info';
import { Modals } from '../../core/ui/modals';
import { TranslatePipe } from '../../core/ui/translate-pipe';
import { PdfFrameComponent } from './pdf-frame-component';
import { PdfPagesComponent } from './pdf-pages-component';
import { ZoomPictureComponent } from './zoom-picture-component';

const { documentTypes } = AppConstants;

/** Shows one picture or one PDF over the page; a page opens it through `Viewers`. */
@Component({
  selector: 'app-advanced-viewer',
  imports: [IonIcon, PdfFrameComponent, PdfPagesComponent, TranslatePipe, ZoomPictureComponent],
  template: `
    <header>
      <button
        type="button"
        [attr.aria-label]="'BUTTONS.CLOSE' | translate"
        (click)="modals.close()"
      >
        <ion-icon name="close" aria-hidden="true" />
      </button>
    </header>
    @switch (display()) {
      @case ('picture') {
        <app-zoom-picture [url]="url() ?? ''" />
      }
      @case ('pages') {
        @defer {
          <app-pdf-pages [url]="url() ?? ''" />
        }
      }
      @case ('frame') {
        <app-pdf-frame [url]="url() ?? ''" />
      }
    }
  `,
  styleUrl: './advanced-viewer-component.scss',
})
export class AdvancedViewerComponent {
  readonly url = input<string>();
  readonly type = input<string>(documentTypes.image);
  // Pages hand over what they know of the file; nothing of it is shown.
  readonly downloadUrl = input<string>();
  readonly name = input<string>();
  readonly id = input<number | string>();

  protected readonly modals = inject(Modals);
  private readonly platform = inject(PlatformInfo);

  protected readonly display = computed(() => {
    if (this.type() === documentTypes.image) return 'picture';
    if (this.type() !== documentTypes.pdf) return 'nothing';
    // In a frame, phones' browsers show the first page at best, and others may be set to save PDFs.
    return this.platform.is('mobileweb') || !navigator.pdfViewerEnabled ? 'pages' : 'frame';
  });

  constructor() {
    addIcons({ close });
  }
}

import { Component, computed, inject, input } from '@angular/core';
import { DomSanitizer } from '@angular/platform-browser';
import { IonContent } from '@ionic/angular/ion-content';
import { ModalController } from '@ionic/angular/modal-controller';
import { sanitiseMarkup } from '../../core/ui/sanitise-markup';
import { TranslatePipe } from '../../core/ui/translate-pipe';
import { ShownBanner } from './banner-alerts';

/** One notice of the organisation in full. */
@Component({
  selector: 'app-message-modal',
  imports: [IonContent, TranslatePipe],
  template: `
    <button type="button" (click)="cancel()">{{ 'BUTTONS.BACK' | translate }}</button>
    <ion-content>
      <article>
        <h2>{{ message().subject }}</h2>
        <div [innerHTML]="body()"></div>
      </article>
    </ion-content>
  `,
  styles: `
    :host {
      display: contents;
    }
    article {
      max-width: 640px;
      margin: 0 auto;
      padding: 20px 16px;
      line-height: 1.5;
      overflow-wrap: anywhere;
    }
    h2 {
      margin: 0 0 12px;
      font-size: 20px;
      font-weight: 600;
    }
  `,
})
export class MessageModal {
  readonly message = input.required<ShownBanner>();

  private readonly modals = inject(ModalController);
  private readonly sanitizer = inject(DomSanitizer);

  protected readonly body = computed(() =>
    this.sanitizer.bypassSecurityTrustHtml(sanitiseMarkup(this.message().message)),
  );

  protected cancel(): void {
    void this.modals.dismiss();
  }
}

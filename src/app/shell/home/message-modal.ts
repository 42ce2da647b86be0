/*
 * Shows the subject and the whole message of one banner under a header with a close icon.
 * `BannerStrip` loads this component on demand and hands over the banner through the `Modals`
 * service, which also closes it again.
 */
import { Component, inject, input } from '@angular/core';
import { IonContent } from '@ionic/angular/ion-content';
import { Modals } from '../../core/ui/modals';
import { OutsideMarkup } from '../../core/ui/outside-markup';
import { HeaderPlainComponent } from '../../shared-ui/header/header-plain-component';
import { ShownBanner } from './banner-alerts';

/** One banner of the organisation in full. */
@Component({
  selector: 'app-message-modal',
  imports: [HeaderPlainComponent, IonContent, OutsideMarkup],
  template: `
    <app-header-plain headerTitle="TITLES.BANNER_ALERT" type="rightCloseIcon" (close)="cancel()" />
    <ion-content>
      <article>
        <h2>{{ message().subject }}</h2>
        <app-outside-markup [markup]="message().message" />
      </article>
    </ion-content>
  `,
  styles: `
    article {
      max-width: 640px;
      margin: 0 auto;
      padding: 20px 16px;
      line-height: 1.5;
      overflow-wrap: anywhere;
    }
    h2 {
      margin: 0 0 12px;
      font-size: 1.25rem;
      font-weight: 600;
    }
  `,
})
export class MessageModal {
  /**
   * The name has to match the key in the `componentProps` of `BannerStrip`; that object is not
   * tied to this input by type here, and a required input without a value throws when read.
   */
  readonly message = input.required<ShownBanner>();

  private readonly modals = inject(Modals);

  protected cancel(): void {
    void this.modals.close();
  }
}

/*
 * Draws one tile for each delivery kind and logs which one is opened. The array of kinds drives it
 * all: the link's target, its label and the logged activity come from the same entry, so the page
 * has no case for pending or completed.
 */
import { Component, inject } from '@angular/core';
import { RouterLink } from '@angular/router';
import { IonContent } from '@ionic/angular/ion-content';
import { ActivityService } from '../../core/activity/activity-service';
import { TranslatePipe } from '../../core/ui/translate-pipe';
import { ActionButtonComponent } from '../../shared-ui/action-button/action-button-component';
import { FooterComponent } from '../../shared-ui/footer/footer-component';
import { HeaderComponent } from '../../shared-ui/header/header-component';
import { injectNewChatButton } from '../shared/new-chat-button';
import { DeliveryKind, deliveryKinds } from './delivery-kinds';

/**
 * A kind's type is the tracking key, the link's id and the icon's file name at once. A new kind
 * therefore needs a PNG of that name in the delivery icon folder.
 */
@Component({
  selector: 'app-delivery',
  imports: [
    ActionButtonComponent,
    FooterComponent,
    HeaderComponent,
    IonContent,
    RouterLink,
    TranslatePipe,
  ],
  template: `
    <app-header headerTitle="MENU.DELIVERY_CENTER" />
    <ion-content>
      <div class="column">
        <ul>
          @for (kind of kinds; track kind.type) {
            <li>
              <a [id]="kind.type" [routerLink]="kind.path" (click)="trackOpening(kind)">
                <img src="assets/icon/delivery/{{ kind.type }}.png" alt="" width="32" height="32" />
                <span class="label">{{ kind.subHead | translate }}</span>
              </a>
            </li>
          }
        </ul>
      </div>
    </ion-content>
    <app-action-button [button]="button" />
    <app-footer backButtonLink="home" />
  `,
  styles: `
    @use 'worklist-tiles';

    app-action-button {
      padding: 0 16px;
    }
  `,
})
export class DeliveryPage {
  private readonly activity = inject(ActivityService);

  protected readonly kinds = deliveryKinds;
  protected readonly button = injectNewChatButton();

  /**
   * Only logs; the router link on the same anchor does the navigating. The activity object is the
   * shared constant from the kinds, so it is passed on unchanged.
   */
  protected trackOpening({ activity }: DeliveryKind): void {
    this.activity.trackActivity(activity);
  }
}

import { Component, inject } from '@angular/core';
import { ActivatedRoute } from '@angular/router';
import { IonContent } from '@ionic/angular/ion-content';
import { TranslatePipe } from '../../core/ui/translate-pipe';
import { FooterComponent } from '../footer/footer-component';
import { HeaderComponent } from '../header/header-component';

/** Stands where an area will be, behind its real address and rights. */
@Component({
  selector: 'app-placeholder-page',
  imports: [FooterComponent, HeaderComponent, IonContent, TranslatePipe],
  template: `
    <app-header [headerTitle]="title" />
    <ion-content class="ion-padding">
      <p class="notice">{{ 'MESSAGES.AREA_NOT_READY' | translate }}</p>
    </ion-content>
    <app-footer />
  `,
})
export class PlaceholderPage {
  protected readonly title: string = inject(ActivatedRoute).snapshot.data['title'] ?? '';
}

import { Component, inject } from '@angular/core';
import { ActivatedRoute } from '@angular/router';
import { IonContent } from '@ionic/angular/ion-content';
import { IonHeader } from '@ionic/angular/ion-header';
import { IonTitle } from '@ionic/angular/ion-title';
import { IonToolbar } from '@ionic/angular/ion-toolbar';
import { SessionService } from '../../core/session/session-service';
import { TranslatePipe } from '../../core/ui/translate-pipe';
import { GuestVisit } from './guest-visit';

/** Where a link into a video call leads. The call itself lies over it. */
@Component({
  selector: 'app-appless-video',
  imports: [IonContent, IonHeader, IonTitle, IonToolbar, TranslatePipe],
  providers: [GuestVisit],
  template: `
    <ion-header>
      <ion-toolbar>
        <ion-title role="heading" aria-level="1">{{ 'TITLES.VIDEO_CALL' | translate }}</ion-title>
      </ion-toolbar>
    </ion-header>
    <ion-content>
      <p role="status">{{ visit.meetingEndedText() | translate }}</p>
    </ion-content>
  `,
  styles: `
    p {
      max-width: 30em;
      margin: 30vh auto 0;
      padding: 0 24px;
      font-size: 1.25rem;
      line-height: 1.4;
      text-align: center;
    }
  `,
})
export class ApplessVideoPage {
  protected readonly visit = inject(GuestVisit);

  constructor() {
    inject(SessionService).sessionLoader.set(false);
    const token = inject(ActivatedRoute).snapshot.queryParamMap.get('token');
    if (token) void this.visit.open(token);
  }
}

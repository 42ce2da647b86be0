/*
 * Takes the token from the link's query and hands it to a GuestVisit, whose signals then decide
 * what the page shows: a status text, a button to start again, or a failure notice with a retry.
 * The component provides the visit itself, so each page gets a new one that is destroyed with it.
 */
import { Component, inject } from '@angular/core';
import { ActivatedRoute } from '@angular/router';
import { IonContent } from '@ionic/angular/ion-content';
import { BusyOverlay } from '../../core/state/busy-overlay';
import { TranslatePipe } from '../../core/ui/translate-pipe';
import { HeaderPlainComponent } from '../../shared-ui/header/header-plain-component';
import { LoadFailureComponent } from '../../shared-ui/load-failure/load-failure-component';
import { GuestVisit } from './guest-visit';

/** Where a link into a video call leads. The call itself lies over it. */
@Component({
  selector: 'app-appless-video',
  imports: [HeaderPlainComponent, IonContent, LoadFailureComponent, TranslatePipe],
  providers: [GuestVisit],
  template: `
    <app-header-plain headerTitle="TITLES.VIDEO_CALL" [showButton]="false" />
    <ion-content>
      <p role="status">{{ visit.meetingEndedText() | translate }}</p>
      @if (visit.mayComeBack()) {
        <button type="button" (click)="visit.startAgain()">
          {{ 'BUTTONS.RETRY' | translate }}
        </button>
      }
      @if (visit.retry(); as retry) {
        <app-load-failure text="VIDEO_MESSAGES.CALL_NOT_OPENED" (retry)="retry()" />
      }
    </ion-content>
  `,
  styles: `
    @use 'control-styles' as control;

    p {
      max-width: 30em;
      margin: 16vh auto 0;
      padding: 0 24px;
      font-size: 1.25rem;
      line-height: 1.4;
      text-align: center;
    }

    button {
      @include control.main-button;

      display: block;
      margin: 24px auto;
    }
  `,
})
export class ApplessVideoPage {
  /**
   * Injecting it runs its constructor, so it already listens for the end of the meeting before the
   * page's constructor calls open().
   */
  protected readonly visit = inject(GuestVisit);

  constructor() {
    inject(BusyOverlay).endStart('session');
    // The snapshot is read once, so a query that changes while this page stays up is not noticed.
    const token = inject(ActivatedRoute).snapshot.queryParamMap.get('token');
    // Without a token no visit is opened and no retry is offered. The promise is not awaited,
    // because open() puts a failed check into the retry signal.
    if (token) void this.visit.open(token);
  }
}

import { Component, OnInit, inject, input } from '@angular/core';
import { IonHeader } from '@ionic/angular/ion-header';
import { IonToolbar } from '@ionic/angular/ion-toolbar';
import { ActivityService } from '../../core/activity/activity-service';
import { TranslatePipe } from '../../core/ui/translate-pipe';

/** The bar above every full page. */
@Component({
  selector: 'app-header',
  imports: [IonHeader, IonToolbar, TranslatePipe],
  template: `
    <ion-header>
      <ion-toolbar>
        <h1 [innerHTML]="headerTitle() | translate"></h1>
      </ion-toolbar>
    </ion-header>
  `,
})
export class HeaderComponent implements OnInit {
  /** A translation key or a finished text; with `headerImage`, the address of a picture. */
  readonly headerTitle = input('');
  /** Names the page in the activity log in place of the title. */
  readonly subHead = input<string>();
  readonly headerImage = input(false);
  readonly hideSocketButton = input(false);
  readonly hideHelpButton = input(false);

  private readonly activity = inject(ActivityService);

  ngOnInit(): void {
    this.activity.pageAccess(this.subHead() || this.headerTitle());
  }
}

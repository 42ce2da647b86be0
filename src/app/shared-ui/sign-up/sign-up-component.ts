/*
 * Renders a sheet whose title and paragraphs are translation keys, picked by whether the user
 * wants an account deleted and, for the paragraphs, by the app's bundle identifier. Two plain
 * functions do the picking, so the title can also label the sheet from outside, and the texts can
 * be checked without rendering.
 */
import { Component, computed, inject, input } from '@angular/core';
import { IonButton } from '@ionic/angular/ion-button';
import { IonButtons } from '@ionic/angular/ion-buttons';
import { IonContent } from '@ionic/angular/ion-content';
import { IonHeader } from '@ionic/angular/ion-header';
import { IonTitle } from '@ionic/angular/ion-title';
import { IonToolbar } from '@ionic/angular/ion-toolbar';
import { AppIdentity } from '../../core/config/app-identity';
import { signUpEditions } from '../../core/config/theme-features';
import { Modals } from '../../core/ui/modals';
import { TranslatePipe } from '../../core/ui/translate-pipe';

/** A sheet that tells how to get an account, or how to have one deleted. */
@Component({
  selector: 'app-sign-up',
  imports: [IonButton, IonButtons, IonContent, IonHeader, IonTitle, IonToolbar, TranslatePipe],
  template: `
    <ion-header mode="ios">
      <ion-toolbar mode="ios">
        <ion-title>{{ title() | translate }}</ion-title>
        <ion-buttons slot="end">
          <ion-button (click)="close()">{{ 'BUTTONS.CLOSE' | translate }}</ion-button>
        </ion-buttons>
      </ion-toolbar>
    </ion-header>
    <ion-content>
      @for (key of paragraphs(); track key) {
        <p>{{ key | translate }}</p>
      }
    </ion-content>
  `,
  styles: `
    /* The kit leaves each side more room than the button needs, and cuts the title on small phones. */
    ion-title {
      padding-inline: 68px;
    }
    ion-button {
      min-height: 44px;
    }
    ion-content {
      --background: var(--vorabel-card);
    }
    p {
      margin: 16px;
      line-height: 1.5;
    }
  `,
})
export class SignUpComponent {
  /**
   * Left out, the sheet tells how to get an account.
   */
  readonly isDeleteAccount = input(false);

  private readonly modals = inject(Modals);

  protected readonly title = computed(() => sheetTitle(this.isDeleteAccount()));
  /**
   * The bundle identifier tells the editions apart.
   */
  protected readonly paragraphs = computed(() =>
    sheetTexts(this.isDeleteAccount(), AppIdentity.bundleIdentifier),
  );

  protected close(): void {
    void this.modals.close();
  }
}

export function sheetTitle(isDeleteAccount: boolean): string {
  return isDeleteAccount ? 'LABELS.DELETE_ACCOUNT' : 'TITLES.ACCOUNT_CREATION';
}

/**
 * Gives the keys in reading order. For sign-up, `byInvitation` yields messages 4 and 2, and an
 * edition that is not named here yields 1 and 2.
 */
export function sheetTexts(isDeleteAccount: boolean, edition: string): string[] {
  // Comes before the editions are looked at, as the text on deletion is the same for all of them.
  if (isDeleteAccount) return ['MESSAGES.DELETE_ACCOUNT_MESSAGE'];
  if (edition === signUpEditions.byClinicOnly) return ['MESSAGES.SIGN_UP_MESSAGE3'];
  const isByInvitation = edition === signUpEditions.byInvitation;
  return [
    isByInvitation ? 'MESSAGES.SIGN_UP_MESSAGE4' : 'MESSAGES.SIGN_UP_MESSAGE1',
    'MESSAGES.SIGN_UP_MESSAGE2',
  ];
}

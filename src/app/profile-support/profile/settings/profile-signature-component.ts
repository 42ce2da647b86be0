/*
 * Shows the user's signature, opens the pad for drawing another and records whether the signature
 * is to be used. The image is derived from the draft together with the user's record, so a new
 * drawing goes through the draft before it appears. Nothing is sent from here.
 */
import { Component, computed, inject } from '@angular/core';
import { IonIcon } from '@ionic/angular/ion-icon';
import { addIcons } from 'ionicons';
import { createOutline, informationCircleOutline } from 'ionicons/icons';
import { CommonService } from '../../../core/ui/common-service';
import { TranslatePipe } from '../../../core/ui/translate-pipe';
import { SignatureModal } from '../../../shared-ui/signature/signature-modal';
import { shownSignature } from '../profile-draft';
import { ProfileForm } from '../profile-form';

/** The signature that documents can be signed with. A new one is saved with the rest of the form. */
@Component({
  selector: 'app-profile-signature',
  imports: [IonIcon, TranslatePipe],
  template: `
    <div class="line">
      <h2>{{ 'LABELS.MANAGE_SIGNATURE' | translate }}</h2>
      <button
        type="button"
        [attr.aria-label]="'BUTTONS.ABOUT_SAVED_SIGNATURE' | translate"
        (click)="showSignatureInfo()"
      >
        <ion-icon name="information-circle-outline" aria-hidden="true" />
      </button>
    </div>
    <div class="line">
      @if (encodedUserSignatureData(); as image) {
        <img [src]="image" [alt]="'LABELS.MANAGE_SIGNATURE' | translate" />
      } @else {
        <img class="placeholder" src="assets/icon/button/signature.svg" alt="" />
      }
      <button
        type="button"
        aria-haspopup="dialog"
        [attr.aria-label]="'TITLES.DRAW_YOUR_SIGNATURE' | translate"
        (click)="presentSignatureModal()"
      >
        <ion-icon name="create-outline" aria-hidden="true" />
      </button>
    </div>
    <label class="line">
      <input
        #box
        type="checkbox"
        [checked]="profile.draft().useSavedSign"
        [disabled]="!encodedUserSignatureData()"
        (change)="profile.change({ useSavedSign: box.checked })"
      />
      {{ 'LABELS.SIGNATURE_AGREEMENT' | translate }}
    </label>
  `,
  styleUrl: './profile-signature-component.scss',
})
export class ProfileSignatureComponent {
  private readonly common = inject(CommonService);
  private readonly pad = inject(SignatureModal);

  /**
   * Protected and not private because the template reads the draft and calls change for the
   * checkbox.
   */
  protected readonly profile = inject(ProfileForm);
  /**
   * One value decides three things in the template: the image or its placeholder, and whether the
   * checkbox can be used. Without a signature the checkbox is disabled, though it still shows the
   * draft's useSavedSign.
   */
  protected readonly encodedUserSignatureData = computed(() =>
    shownSignature(this.profile.draft(), this.profile.userDetails()),
  );

  constructor() {
    // Registers the icons under the names that the template uses: createOutline becomes
    // create-outline.
    addIcons({ createOutline, informationCircleOutline });
  }

  protected async presentSignatureModal(): Promise<void> {
    const drawnSignature = await this.pad.presentSignatureModal();
    // An empty result, as when nothing was drawn, leaves an earlier drawing in the draft. A new
    // one replaces only drawnSignature; useSavedSign is not touched here.
    if (drawnSignature) this.profile.change({ drawnSignature });
  }

  protected showSignatureInfo(): void {
    // A text key, handed on without being translated here.
    const message = 'MESSAGES.MANAGE_SIGNATURE_INFO';
    this.common.showToast({ message, color: 'dark', duration: 4000 });
  }
}

/*
 * Shows the settings part of the profile and links it to the dialogs for choosing a tone and for
 * the account. It reads and changes the draft in ProfileForm, which the absence and signature
 * components inside it inject as well. A chosen tone travels from the draft into the modal and
 * back into the draft.
 */
import { Component, computed, inject } from '@angular/core';
import { oneAtATime } from '../../../core/helpers/one-at-a-time';
import { Modals } from '../../../core/ui/modals';
import { TextService } from '../../../core/ui/text-service';
import { TranslatePipe } from '../../../core/ui/translate-pipe';
import { FieldComponent } from '../../../shared-ui/field/field-component';
import { SwitchRowComponent } from '../../../shared-ui/field/switch-row-component';
import { SignUpSheet } from '../../../shared-ui/sign-up/sign-up-sheet';
import { ProfileForm } from '../profile-form';
import { AbsenceComponent } from './absence-component';
import { ChooseNotificationComponent, toneLabel } from './choose-notification-component';
import { ProfileSignatureComponent } from './profile-signature-component';

@Component({
  selector: 'app-profile-settings',
  imports: [
    AbsenceComponent,
    FieldComponent,
    ProfileSignatureComponent,
    SwitchRowComponent,
    TranslatePipe,
  ],
  templateUrl: './profile-settings-component.html',
  styles: `
    @use '../../shared/form-card';
    @use 'control-styles' as control;

    .delete {
      @include control.button;

      display: block;
      margin: 16px auto 0;
      color: var(--ion-color-danger);
    }
  `,
})
export class ProfileSettingsComponent {
  private readonly accountSheet = inject(SignUpSheet);
  private readonly modals = inject(Modals);
  private readonly texts = inject(TextService);

  protected readonly profile = inject(ProfileForm);
  protected readonly form = this.profile.userUpdateForm;
  protected readonly view = this.profile.view;
  /**
   * Follows the draft, so the label changes as soon as a choice comes back from the modal.
   */
  protected readonly tone = computed(() =>
    toneLabel(this.profile.draft().selectedNotification, this.texts),
  );

  /**
   * The modal gets the tone from the draft, which may differ from the stored one. Taps on the
   * backdrop don't close it, since the choice is returned by its own close handler.
   */
  protected readonly presentChooseNotificationsModal = oneAtATime(async () => {
    const data = await this.modals.ask<{ selectedNotification: string }>({
      component: ChooseNotificationComponent,
      componentProps: { selectedNotification: this.profile.draft().selectedNotification },
      backdropDismiss: false,
      label: 'TITLES.NOTIFICATION_SOUNDS',
    });
    // Without a result the draft stays as it is. The result's key is also the draft's field name,
    // so it can be handed on unchanged.
    if (data) this.profile.change(data);
  });

  protected deleteUserAccountModal(): void {
    // Nothing here waits for the sheet or uses its outcome, which "void" makes explicit.
    void this.accountSheet.open(true);
  }
}

/*
 * Shows the user's picture and lets the user replace or remove it through an action sheet. A
 * chosen file is checked for type and size, uploaded, and accepted only if the reply names a
 * stored picture; a removal is confirmed first and then sent. Both end in the same step, which
 * writes the new picture fields to the session, and only then is the success logged. If a request
 * fails or is refused, the session's picture stays as it was.
 */
import { Component, inject, linkedSignal } from '@angular/core';
import { ActionSheetController } from '@ionic/angular/action-sheet-controller';
import { IonIcon } from '@ionic/angular/ion-icon';
import { addIcons } from 'ionicons';
import { camera } from 'ionicons/icons';
import { ActivityService } from '../../../core/activity/activity-service';
import { ActivityNames } from '../../../core/constants/activity-names';
import { ApiEndpoints } from '../../../core/constants/api-endpoints';
import { AppConstants } from '../../../core/constants/app-constants';
import { ServerPaths } from '../../../core/constants/server-paths';
import { extensionOf } from '../../../core/helpers/files';
import { oneAtATime } from '../../../core/helpers/one-at-a-time';
import { HttpService } from '../../../core/http/http-service';
import { SessionService } from '../../../core/session/session-service';
import { CommonService } from '../../../core/ui/common-service';
import { Failures } from '../../../core/ui/failures';
import { Questions } from '../../../core/ui/questions';
import { TextService } from '../../../core/ui/text-service';
import { TranslatePipe } from '../../../core/ui/translate-pipe';
import { OutOfOfficeStatusDirective } from '../../../shared-ui/out-of-office-status/out-of-office-status-directive';
import { takePickedFile } from '../../shared/picked-file';
import { ProfileForm } from '../profile-form';
import { pictureFields, uploadedName } from './picture-rules';

/**
 * Widened to plain strings, so that includes accepts whatever extension a file has.
 */
const allowedTypes: readonly string[] = AppConstants.allowedImageFileTypes;

/** The user's picture. A change is saved at once, apart from the page's form. */
@Component({
  selector: 'app-profile-picture',
  imports: [IonIcon, OutOfOfficeStatusDirective, TranslatePipe],
  template: `
    <div class="picture">
      <img
        outOfOfficeStatus
        [oooInfo]="user().oooInfo"
        [src]="source()"
        [alt]="user().displayName"
        (error)="source.set(errorImage)"
      />
      <button
        type="button"
        aria-haspopup="dialog"
        [title]="'BUTTONS.EDIT_PHOTO' | translate"
        [attr.aria-label]="'BUTTONS.EDIT_PHOTO' | translate"
        (click)="chooseOptionsForUpload(fileInput)"
      >
        <ion-icon name="camera" aria-hidden="true" />
      </button>
    </div>
    @if (user().alternate_username; as name) {
      <h2>{{ name }}</h2>
    }
    <input #fileInput hidden type="file" accept="image/*" (change)="loadImage(fileInput)" />
  `,
  styleUrl: './profile-picture-component.scss',
})
export class ProfilePictureComponent {
  private readonly activity = inject(ActivityService);
  private readonly common = inject(CommonService);
  private readonly failures = inject(Failures);
  private readonly http = inject(HttpService);
  private readonly profile = inject(ProfileForm);
  private readonly questions = inject(Questions);
  private readonly session = inject(SessionService);
  private readonly sheets = inject(ActionSheetController);
  private readonly texts = inject(TextService);

  protected readonly user = this.profile.userDetails;
  protected readonly errorImage = ServerPaths.noImage;
  /**
   * Starts from the user's picture, or the fallback if there is none. The template overwrites it
   * when the image fails to load, and a change of the user's record computes it afresh, so one
   * broken picture doesn't block the next. A plain computed could not be set.
   */
  protected readonly source = linkedSignal(() => this.user().profileImageUrl || this.errorImage);

  constructor() {
    addIcons({ camera });
  }

  /**
   * The file input is passed in from the template because the sheet's handler has to click it. The
   * work ends once the sheet is shown, not when a choice is made.
   */
  protected readonly chooseOptionsForUpload = oneAtATime(async (fileInput: HTMLInputElement) => {
    const text = (key: string) => this.texts.translate(key);
    const remove = {
      text: text('OPTIONS.DELETE_PHOTO'),
      // Returns nothing, so the sheet closes without waiting for the confirmation that
      // deletePhotoModal asks for.
      handler: () => void this.deletePhotoModal(),
    };
    const sheet = await this.sheets.create({
      mode: 'ios',
      htmlAttributes: { 'aria-label': text('BUTTONS.EDIT_PHOTO') },
      buttons: [
        ...(this.user().avatar ? [remove] : []),
        // Within the tap: browsers open no file chooser once the sheet has closed.
        { text: text('OPTIONS.CHOOSE_PHOTO'), handler: () => fileInput.click() },
        { text: text('BUTTONS.CANCEL'), role: 'cancel' },
      ],
    });
    await sheet.present();
  });

  /**
   * Each step returns early on failure, so the session is touched only once a valid name is in
   * hand.
   */
  protected async loadImage(input: HTMLInputElement): Promise<void> {
    // Nothing may have been picked, and accepts tells the user itself why it turns a file down.
    const file = takePickedFile(input);
    if (!file || !this.accepts(file)) return;
    const reply = await this.failures.answerOf(
      this.http.fileUpload({
        endpoint: `${ApiEndpoints.profileImageUpload}?userId=${this.user().userId}`,
        payload: [file],
        field: 'myfile',
        page: 'profile',
        responseType: 'text',
      }),
    );
    // Compares with undefined and not for emptiness: an empty text is still an answer, and goes on
    // to the name check, where it is shown as a failure.
    if (reply === undefined) return;
    const name = uploadedName(reply);
    // An answer alone doesn't prove success, as errors arrive as text too. A reply of
    // a1b2c3.png_1798000000 gives a1b2c3.png, while "Upload failed." gives no name and ends here.
    if (!name) return this.failures.show();
    this.setPicture(name);
    this.track(ActivityNames.updateProfilePhoto, ActivityNames.updateProfilePhotoDes, {
      userName: this.userName,
    });
  }

  /**
   * The input's accept attribute lets through image types that are not on the list and is only a
   * hint to the browser, hence this check. The type comes first, so a file wrong in both ways gets
   * one message; a file of exactly the maximum size passes.
   */
  private accepts(file: File): boolean {
    const extension = extensionOf(file.name);
    if (!allowedTypes.includes(extension)) {
      this.tell('ERROR_MESSAGES.PROFILE_FILE');
      // Only a refused type is logged, along with the extension; a file that is too large just
      // gets the message.
      const data = { userName: this.userName, fileExtension: extension };
      const { updateProfilePhotoFailed, updateProfilePhotoFailedDes } = ActivityNames;
      this.track(updateProfilePhotoFailed, updateProfilePhotoFailedDes, data);
      return false;
    }
    if (file.size <= AppConstants.profileImageMaxSize) return true;
    this.tell('ERROR_MESSAGES.PROFILE_IMAGE_UPLOAD', { maxFileSize: AppConstants.defaultLimit });
    return false;
  }

  private async deletePhotoModal(): Promise<void> {
    const question = { message: 'MESSAGES.DELETE_PHOTO', deed: 'BUTTONS.REMOVE' };
    // Without a yes nothing is sent.
    if (!(await this.questions.ask(question))) return;
    // Taken before the request, so the log entry names the user for whom the removal was sent.
    const { userId, displayName } = this.user();
    const reply = await this.failures.answerOf(
      this.http.doPost<{ status?: number | string }>({
        endpoint: ApiEndpoints.deleteAvatar,
        payload: { userId },
      }),
    );
    if (!reply) return;
    // The status may come as a number or as text, and Number makes them comparable. A missing one
    // becomes NaN, which equals nothing, so it counts as a failure.
    if (Number(reply.status) !== AppConstants.statusSuccess) return this.failures.show();
    this.tell('SUCCESS_MESSAGES.DELETE_PHOTO_SUCCESS_MESSAGE');
    // The empty name stands for no picture, for which pictureFields fills in the default image.
    this.setPicture('');
    this.track(ActivityNames.deleteProfilePhoto, ActivityNames.deleteProfilePhotoDescription, {
      displayName,
    });
  }

  /** A restored session has no name that was typed at sign-in. */
  private get userName(): string {
    // Falls back from one field to the other and then to an empty string, since the log data takes
    // only strings.
    return this.user().userName || this.user().username || '';
  }

  /**
   * Avatar, image address and thumbnail address are derived together from the one name, so they
   * can't disagree. The patient flag matters only for an empty name, where it selects which
   * default picture is used.
   */
  private setPicture(name: string): void {
    const fields = pictureFields(name, this.profile.view().isPatient);
    this.session.resetSessionProfileData(this.user(), fields);
  }

  private tell(key: string, params: Record<string, number> = {}): void {
    this.common.showMessage(key, { params });
  }

  /**
   * Files each of this component's log entries under the same activity type; callers supply only
   * what differs.
   */
  private track(name: string, desConstant: string, data: Record<string, string>): void {
    this.activity.trackActivity({
      type: ActivityNames.manageUser,
      name,
      des: { data, desConstant },
    });
  }
}

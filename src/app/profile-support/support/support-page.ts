/*
 * Lets the user write feedback, attach one file and send both as a mail to support. The form edits
 * the feedback signal, while the file has a signal of its own, and the notices and problems are
 * computed from these and the settings. On submit the page checks both, hands them to
 * FeedbackSender, and only after success thanks the user, empties itself and goes home. If sending
 * fails, all input stays for another try. The sender is provided by the page, so it lives and ends
 * with it.
 */
import { Component, computed, inject, signal } from '@angular/core';
import { FormField, form, required } from '@angular/forms/signals';
import { IonContent } from '@ionic/angular/ion-content';
import { IonIcon } from '@ionic/angular/ion-icon';
import { addIcons } from 'ionicons';
import { attach, close } from 'ionicons/icons';
import { ActivityService } from '../../core/activity/activity-service';
import { oneAtATime } from '../../core/helpers/one-at-a-time';
import { ServerConfigService } from '../../core/server-config/server-config-service';
import { ActivityNames } from '../../core/constants/activity-names';
import { AppConstants } from '../../core/constants/app-constants';
import { RoutePaths } from '../../core/constants/route-paths';
import { setCountryCode } from '../../core/helpers/dial-code';
import { escapeHtml } from '../../core/helpers/escape-html';
import { formatNames } from '../../core/helpers/files';
import { TenantSettings } from '../../core/state/tenant-settings';
import { CommonService } from '../../core/ui/common-service';
import { TextService } from '../../core/ui/text-service';
import { TranslatePipe } from '../../core/ui/translate-pipe';
import type { PageWithInput } from '../../core/unsent/unsaved-input';
import { findCountry } from '../../shared-ui/country/find-country';
import { FieldComponent } from '../../shared-ui/field/field-component';
import { PhoneFieldComponent } from '../../shared-ui/field/phone-field-component';
import { FooterComponent } from '../../shared-ui/footer/footer-component';
import { HeaderComponent } from '../../shared-ui/header/header-component';
import type { ProfileUser } from '../profile/profile-user';
import { injectPageUser } from '../shared/page-user';
import { takePickedFile } from '../shared/picked-file';
import { feedbackConstants } from './feedback-constants';
import { emptyFeedback, fileProblem, isComplete, isTyped, wantsCall } from './feedback-form';
import { FeedbackSender } from './feedback-sender';

/** The name in the server's text of thanks, which stands for the name that this user knows. */
const nameInServerText = 'Vorabel';

@Component({
  selector: 'app-support',
  imports: [
    FieldComponent,
    FooterComponent,
    FormField,
    HeaderComponent,
    IonContent,
    IonIcon,
    PhoneFieldComponent,
    TranslatePipe,
  ],
  providers: [FeedbackSender],
  templateUrl: './support-page.html',
  styleUrl: './support-page.scss',
})
export class SupportPage implements PageWithInput {
  private readonly activity = inject(ActivityService);
  private readonly appConfig = inject(ServerConfigService).appConfig;
  private readonly common = inject(CommonService);
  private readonly sender = inject(FeedbackSender);
  private readonly settings = inject(TenantSettings);
  private readonly texts = inject(TextService);
  private readonly userDetails = injectPageUser<ProfileUser>();
  /**
   * The form writes into this signal, so reading it gives the current input without asking the
   * form.
   */
  private readonly feedback = signal(emptyFeedback);

  protected readonly feedbackConstants = feedbackConstants;
  protected readonly maxFileSize = AppConstants.maxFileSize;
  /**
   * The number is required here whatever the contact method is. That is why validateForm asks
   * isComplete, which looks at the method, and not the form whether it is valid.
   */
  protected readonly feedbackForm = form(this.feedback, (path) => {
    for (const field of [path.feedbackSubject, path.feedbackDescription, path.contactNumber]) {
      required(field, { message: 'ERROR_MESSAGES.REQUIRED_TEXT' });
    }
  });
  /**
   * Inside the arrow function the bare name is the imported function, not this field.
   */
  protected readonly wantsCall = computed(() => wantsCall(this.feedback()));
  /**
   * Starts with the country of the user's own number. It is read once, so a later change of the
   * user doesn't overwrite what was chosen here.
   */
  protected readonly countryDetails = signal(
    findCountry(setCountryCode(this.userDetails().countryCode), this.userDetails().countryIsoCode),
  );
  /**
   * Patients and everybody else have separate texts, each under its own setting.
   */
  protected readonly notice = computed(() =>
    this.settings.getConfigValue(
      this.settings.loggedUserIsPatient()
        ? 'message_for_clinical_services_in_patient_feedback'
        : 'message_for_clinical_services_in_feedback_form',
    ),
  );
  protected readonly file = signal<File | undefined>(undefined);
  /**
   * Undefined as long as the server's configuration lacks it. Until then each file has a format
   * problem and the list of formats is empty, and both are computed again when it arrives.
   */
  private readonly allowedFormats = computed(
    () => this.appConfig()?.configurations?.allowedFileFormat,
  );
  protected readonly fileProblem = computed(() => {
    const file = this.file();
    return file && fileProblem(file, this.allowedFormats());
  });
  protected readonly formats = computed(() => formatNames(this.allowedFormats() ?? []));

  constructor() {
    addIcons({ attach, close });
  }

  /**
   * A picked file counts even if it has a problem and couldn't be sent.
   */
  hasUnsavedInput(): boolean {
    return !!this.file() || isTyped(this.feedback());
  }

  /**
   * Closing the file dialog without a choice leaves the earlier file in place. A file of the wrong
   * type or size is kept as well, so that fileProblem can tell why, and validateForm then holds
   * back the submit.
   */
  protected onSelectFile(input: HTMLInputElement): void {
    const file = takePickedFile(input);
    if (!file) return;
    this.file.set(file);
    const { displayName } = this.userDetails();
    this.activity.trackActivity({
      type: ActivityNames.feedback,
      name: ActivityNames.fileCooser,
      des: { data: { displayName }, desConstant: ActivityNames.feedbackAttachmentDes },
    });
  }

  protected removeFile(): void {
    this.file.set(undefined);
  }

  protected readonly feedbackSubmit = oneAtATime(async () => {
    // The order matters: nothing is uploaded or posted before the input has passed, and a false
    // from the sender ends here with the form untouched.
    if (!this.validateForm() || !(await this.sender.send(this.feedback(), this.file()))) return;
    this.common.showMessage(this.successText(), { isFailure: false });
    // The page may stay on the navigation stack, and would offer the same mail again.
    this.feedbackForm().reset(emptyFeedback);
    // The file isn't part of the form, so the reset doesn't reach it. Left in place, it would also
    // make hasUnsavedInput true on the way home.
    this.removeFile();
    this.common.redirectToPage(RoutePaths.home);
  });

  /**
   * The missing texts are dealt with first. If only the file is at fault, no message is shown
   * here, because fileProblem already holds the reason.
   */
  private validateForm(): boolean {
    if (isComplete(this.feedback())) return !this.fileProblem();
    this.feedbackForm().markAsTouched();
    this.common.showMessage('VALIDATION_MESSAGES.REQUIRED_FIELDS');
    return false;
  }

  private successText(): string {
    // Escaped once here, since the name goes into either of the two texts below.
    const appName = escapeHtml(this.settings.getAppName({}));
    const key = 'SUCCESS_MESSAGES.FEEDBACK_SUBMITTED_SUCCESS_WITH_PARAMS';
    // The server's text goes first, and an empty one falls through to the translation. The name is
    // put in by a function so that a $ in it stays as it is, and only its first place is replaced.
    return (
      this.appConfig()?.feedbackSubmittedSuccess?.replace(nameInServerText, () => appName) ||
      this.texts.translate(key, { appName })
    );
  }
}

/*
 * Sends a feedback in a fixed order: find the recipients, upload the file, post the mail, record
 * the activity. Each step runs only if the one before succeeded, so no mail goes out without the
 * file that the user picked. The file has to be first because the mail carries its address, which
 * is built from the name that the upload returns. The page needs only the boolean from send, as
 * failures are shown along the way.
 */
import { DOCUMENT, Injectable, inject } from '@angular/core';
import { map } from 'rxjs';
import { environment } from '../../../environments/environment';
import { ActivityService } from '../../core/activity/activity-service';
import { ActivityNames } from '../../core/constants/activity-names';
import { ApiEndpoints } from '../../core/constants/api-endpoints';
import { AppConstants } from '../../core/constants/app-constants';
import { PlatformInfo } from '../../core/device/platform-info';
import { HttpService } from '../../core/http/http-service';
import { toldIfUnanswered } from '../../core/interceptors/app-http-interceptor';
import { TenantSettings } from '../../core/state/tenant-settings';
import { Failures } from '../../core/ui/failures';
import { TextService } from '../../core/ui/text-service';
import { injectPageUser } from '../shared/page-user';
import { feedbackConstants } from './feedback-constants';
import { Feedback, wantsCall } from './feedback-form';
import { attachmentUrl, notifyMessage } from './feedback-mail';
import { recipientsOf, widgetBrandingValues } from './widget-branding';

/**
 * Two texts for two moments: while the file uploads, no mail has been posted yet, but a post
 * without an answer may have reached the hook all the same.
 */
const notYetSent = toldIfUnanswered('ERROR_MESSAGES.NOT_SENT_WITHOUT_FILE');
const maybeSent = toldIfUnanswered('ERROR_MESSAGES.FEEDBACK_MAY_BE_SENT');

/** Uploads the attachment and has the mail sent. */
@Injectable()
export class FeedbackSender {
  private readonly activity = inject(ActivityService);
  private readonly document = inject(DOCUMENT);
  private readonly failures = inject(Failures);
  private readonly http = inject(HttpService);
  private readonly platform = inject(PlatformInfo);
  private readonly settings = inject(TenantSettings);
  private readonly texts = inject(TextService);
  private readonly user = injectPageUser();

  /** Whether the mail is on its way. If not, the user has been told. */
  async send(feedback: Feedback, file: File | undefined): Promise<boolean> {
    // Read once, so that branding, recipients and mail describe the same user even if the upload
    // takes long.
    const user = this.user();
    const branding = widgetBrandingValues(user);
    const to = recipientsOf(branding, user.tenantName, environment);
    // Happens with a recipient setting such as ' ; '. Stopping here spares an upload that no mail
    // would refer to.
    if (to.length === 0) {
      this.failures.show();
      return false;
    }
    // Taken before the upload, because the user may have moved to another page by the time it
    // ends.
    const pageUrl = this.document.location.href;
    // An empty name means that there is no file, undefined that the upload failed. The check must
    // therefore compare with undefined, or feedback without a file would never be sent.
    const storedFileName = file ? await this.upload(file) : '';
    if (storedFileName === undefined) return false;

    const payload = notifyMessage(feedback, to, storedFileName, {
      user,
      branding,
      pageUrl,
      teamName: this.settings.getAppName({}),
      platformValue: this.platform.platformValue,
      translate: (key, params) => this.texts.translate(key, params),
    });
    const apiUrl = environment.webhookMiddleware + ApiEndpoints.notify;
    // Any reply will do, an empty one too.
    const isSent = await this.failures.answerOf(
      this.http
        .doPostByUrl({ apiUrl, payload, hasAuthToken: true, context: maybeSent })
        .pipe(map(() => true)),
    );
    if (isSent) this.track(feedback, payload.message[0].subject, storedFileName);
    return isSent ?? false;
  }

  private async upload(file: File): Promise<string | undefined> {
    const reply = await this.failures.answerOf(
      this.http.fileUpload<{ status?: number | string; url?: string }>({
        endpoint: `${ApiEndpoints.fileUpload}?tenantId=${this.user().tenantId}`,
        payload: [file],
        field: 'file',
        page: 'support',
        context: notYetSent,
      }),
    );
    // The failure shown below is for a reply that did arrive, but with another status or without a
    // usable name.
    if (!reply) return undefined;
    // Keeps what follows the folder, so an address ending in the folder and '/a.png' gives
    // 'a.png'. Without the folder in it the name is undefined, which counts as a failed upload.
    const name = reply.url?.split(`${feedbackConstants.fileFolder}/`)[1];
    if (Number(reply.status) === AppConstants.statusSuccess && name) return name;
    this.failures.show();
    return undefined;
  }

  /**
   * Records the feedback under the subject that the mail had. A number typed before the user chose
   * another contact method is left out, as it is in the mail.
   */
  private track(feedback: Feedback, subject: string, storedFileName: string): void {
    const { contactMethod, contactNumber } = feedback;
    const data = {
      displayName: this.user().displayName,
      subject,
      contactMethod,
      contactMobile: wantsCall(feedback)
        ? this.texts.translate('LABELS.CONTACT_NUMBER_WITH_VALUE', { contactNumber })
        : '',
      feedbackDesc: feedback.feedbackDescription,
      attachmentTxt: storedFileName && `Attachment : ${attachmentUrl(storedFileName)}`,
    };
    this.activity.trackActivity({
      type: ActivityNames.feedback,
      name: feedback.feedbackType,
      des: { data, desConstant: ActivityNames.feedbackDescription },
    });
  }
}

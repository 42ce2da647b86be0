/*
 * Fetches a form's page once for each recipient, embeds what the page needs and stores the results
 * on the phone. Both entries lead to one private download, which requests all pages together and
 * writes nothing until every page is complete. The writes then follow one by one, and only after
 * the last does the user get to the offline forms.
 */
import { Service, inject } from '@angular/core';
import { forkJoin } from 'rxjs';
import { environment } from '../../../environments/environment';
import { ApiEndpoints } from '../../core/constants/api-endpoints';
import { ApiBaseType } from '../../core/constants/enumerations';
import { RoutePaths } from '../../core/constants/route-paths';
import { HttpService } from '../../core/http/http-service';
import { BusyOverlay } from '../../core/state/busy-overlay';
import { SharedService } from '../../core/state/shared-service';
import { PersistentService } from '../../core/storage/persistent-service';
import { CommonService } from '../../core/ui/common-service';
import { Failures } from '../../core/ui/failures';
import { NavController } from '../../core/ui/nav-controller';
import { Questions } from '../../core/ui/questions';
import type { FormSummary } from '../sending/form-view-data';
import { embedAssets } from './embed-assets';
import { withBridge } from './frame-bridge';
import {
  type OfflineRecipient,
  type OfflineRecipientRow,
  offlineTemplate,
  recipientIdOf,
} from './offline-records';

type Form = Pick<FormSummary, 'id' | 'name'>;

/** Puts forms on the phone, one for each recipient. Both entries answer whether they did. */
@Service()
export class OfflineDownload {
  private readonly common = inject(CommonService);
  private readonly failure = inject(Failures);
  private readonly http = inject(HttpService);
  private readonly navigation = inject(NavController);
  private readonly overlay = inject(BusyOverlay);
  private readonly questions = inject(Questions);
  private readonly shared = inject(SharedService);
  private readonly store = inject(PersistentService);

  /**
   * Shared by both entries, so only one download runs at a time and a second one is answered with
   * false.
   */
  private isDownloading = false;

  /**
   * Asks no question and passes no admission, so the site is the row's own. With the default row
   * the recipient's id is '' and the form is stored without a recipient.
   */
  addFormToOffline(form: Form, row: OfflineRecipientRow = {}): Promise<boolean> {
    return this.download(form, [{ id: recipientIdOf(row), row }]);
  }

  /**
   * The chooser's callback runs only after everything is stored; after a refusal or a failure it
   * isn't called.
   */
  async downloadFormRecipients(
    form: Form,
    recipients: readonly OfflineRecipient[],
    closeChooser?: () => unknown,
  ): Promise<boolean> {
    if (recipients.length === 0) return false;
    const isConfirmed = await this.questions.ask({
      deed: 'BUTTONS.DOWNLOAD',
      message:
        recipients.length === 1
          ? 'MESSAGES.SINGLE_OFFLINE_DOWNLOAD_RECIPIENT'
          : 'MESSAGES.MULTIPLE_OFFLINE_DOWNLOAD_RECIPIENTS',
    });
    return isConfirmed && this.download(form, recipients, closeChooser);
  }

  private async download(
    form: Form,
    recipients: readonly OfflineRecipient[],
    closeChooser?: () => unknown,
  ): Promise<boolean> {
    if (this.isDownloading) return false;
    // Set before the first await, or two quick taps would both get past the check.
    this.isDownloading = true;
    const endWait = this.overlay.begin({
      message:
        recipients.length === 1
          ? 'LOADER_MESSAGES.FILE_IS_DOWNLOADING'
          : 'LOADER_MESSAGES.FILES_ARE_DOWNLOADING',
    });
    try {
      const requests = recipients.map((recipient) => this.getHtmlForm(form, recipient));
      // forkJoin answers once, when all requests have completed, with the pages in the recipients'
      // order. One failed request fails them all.
      const pages = await this.failure.answerOf(forkJoin(requests));
      if (!pages) return false;
      const contents = await this.overlay.during(this.complete(pages));
      if (!contents) {
        this.failure.show('ERROR_MESSAGES.OFFLINE_DOWNLOAD_FAILED');
        return false;
      }
      // Content and recipient belong together by index, so nothing before this may reorder or
      // filter the pages. If the third of three writes fails, the first two forms stay stored
      // although the answer is false.
      for (const [index, content] of contents.entries()) {
        await this.keep(form, recipients[index], content);
      }
    } catch {
      this.failure.show('ERROR_MESSAGES.OFFLINE_STORE_FAILED');
      return false;
    } finally {
      this.isDownloading = false;
      endWait();
    }
    // Outside the try block, so an error in closing isn't reported as a failed store. The wait has
    // ended by now.
    await closeChooser?.();
    this.common.showMessage('MESSAGES.OFFLINE_DOWNLOAD_SUCCESSFULLY');
    void this.navigation.navigateForward(RoutePaths.offlineForms);
    return true;
  }

  private getHtmlForm(form: Form, { id, admission }: OfflineRecipient) {
    return this.http.doGet<string>({
      endpoint: ApiEndpoints.getHtmlForm,
      useBaseAs: ApiBaseType.FORMS,
      extraParams: {
        form_id: form.id,
        tenant_id: this.shared.userData()?.tenantId,
        recipientId: id,
        admissionId: admission?.admissionId,
      },
    });
  }

  /** The pages with what they need; nothing where one lacks a script. */
  private async complete(pages: readonly string[]): Promise<readonly string[] | undefined> {
    // The page's address at its server: relative addresses in the page are resolved against it,
    // and its origin decides which assets are embedded.
    const path = ApiEndpoints.offlineForms.replace('{endpoint}', ApiEndpoints.getHtmlForm);
    try {
      return await Promise.all(
        pages.map((page) => embedAssets(page, environment.machFormUrl + path)),
      );
    } catch {
      return undefined;
    }
  }

  private async keep(form: Form, recipient: OfflineRecipient, formContent: string): Promise<void> {
    this.common.renderIframe(withBridge(formContent));
    const { admission, row } = recipient;
    // The content is stored without the bridge, which the viewer adds whenever it opens the form.
    // An admission without a site id gives '', not the row's site.
    await this.store.addOfflineForm(
      String(form.id),
      String((admission ? admission.admissionSiteId : row.siteId) ?? ''),
      JSON.stringify(offlineTemplate(form.name, formContent, recipient)),
    );
  }
}

/*
 * Turns a row of the download card into a PDF by one of two ways. For a form the server answers
 * with a token, and a tab opened beforehand is sent to an address built from it. A document comes
 * back as a blob in the answer itself and is handed to the browser from memory. Both ways resolve
 * to undefined on success or to a message, which the public handler shows; a rejected request ends
 * in a message too.
 */
import { DOCUMENT, Service, inject } from '@angular/core';
import { firstValueFrom } from 'rxjs';
import { environment } from '../../../environments/environment';
import { ApiEndpoints } from '../../core/constants/api-endpoints';
import { AppConstants } from '../../core/constants/app-constants';
import { downloadInBrowser } from '../../core/device/browser-download';
import { oneAtATime } from '../../core/helpers/one-at-a-time';
import { HttpService } from '../../core/http/http-service';
import { CommonService } from '../../core/ui/common-service';
import { TextService } from '../../core/ui/text-service';
import { ApplessNavigationService } from '../appless-navigation-service';
import { isFormItem, type ApplessHomeItem, type DocumentItem, type FormItem } from './home-items';

const noFile = 'MESSAGES.NO_DOWNLOAD_URL_AVAILABLE';
const failed = 'MESSAGES.DOWNLOAD_ERROR';

/** Fetches a row of the download card as a PDF. The two ways answer with what went wrong, if anything. */
@Service()
export class HomeDownloads {
  private readonly common = inject(CommonService);
  private readonly http = inject(HttpService);
  private readonly navigation = inject(ApplessNavigationService);
  private readonly texts = inject(TextService);
  private readonly window = inject(DOCUMENT).defaultView!;

  readonly handleDownload = oneAtATime(async (item: ApplessHomeItem) => {
    // Both ways are async, so even an error thrown before their first await arrives as a rejection
    // that the catch below can take.
    const download = isFormItem(item) ? this.downloadForm(item) : this.downloadDocument(item);
    const problem = await download.catch(() => failed);
    if (problem) this.common.showMessage(problem);
  });

  private async downloadForm({ form }: FormItem): Promise<string | undefined> {
    const { formId, formSubmissionId: submissionId, sentId } = form;
    // Checked before the window opens, so that a row without its ids leaves no blank tab behind.
    if (!formId || !submissionId) return noFile;
    // Some browsers open a window only at the tap, and no longer once the server has answered.
    const page = this.window.open('', '_blank');
    // A blocked popup gives null, and then the server is not asked at all.
    if (!page) return failed;
    // Cuts the tab's way back to the app before it moves on; the app's own handle in page keeps
    // working.
    page.opener = null;
    page.document.body.textContent = this.texts.translate('MESSAGES.FETCHING_FILE');
    const token = await firstValueFrom(
      this.http.doPost({
        endpoint: ApiEndpoints.generateStructuredFormDataPdf,
        payload: { formId, submissionId },
        extraParams: { type: 2, zone: Intl.DateTimeFormat().resolvedOptions().timeZone },
        responseType: 'text',
      }),
    ).catch((error: unknown) => {
      // Else the tab would stay on its waiting text for good. The error goes on to the handler,
      // which shows the message.
      page.close();
      throw error;
    });
    if (!token) {
      page.close();
      return noFile;
    }
    const path = `${AppConstants.apiVersions.apiV4}/${ApiEndpoints.formDownload}`;
    // Encoded because a + or & in the token would otherwise change the query.
    page.location.href = `${environment.apiBasePath}/${path}?filetoken=${encodeURIComponent(token)}`;
    if (sentId) this.navigation.saveApplessFormHistory(formId, sentId);
    return undefined;
  }

  private async downloadDocument({
    senderUserId,
    documentId,
    fileshareId,
    name,
  }: DocumentItem): Promise<string | undefined> {
    if (!senderUserId || !documentId) return 'Missing required document information';
    const { body } = await firstValueFrom(
      this.http.doPost({
        endpoint: ApiEndpoints.downloadDocumentPdf,
        payload: {
          userid: senderUserId,
          fileShareId: `${fileshareId}-${documentId}.pdf`,
          fileMode: 'signature',
          filetype: 'pdf',
          fileName: name,
          activityName: AppConstants.documentActivityParams.documentDownload,
          accessCodeSentMedium: AppConstants.accessCodeSentMedium.email,
        },
        responseType: 'blob',
      }),
    );
    // An empty blob counts as no file, just like a missing body.
    if (!body?.size) return noFile;
    // An answer of another type, such as a text about an error, must not be saved as a PDF.
    if (body.type !== 'application/pdf') return 'MESSAGES.INVALID_DOCUMENT_FORMAT';
    downloadInBrowser(body, name || 'document.pdf');
    return undefined;
  }
}

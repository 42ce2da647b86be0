import { Service, inject } from '@angular/core';
import { ActivityNames } from '../../core/constants/activity-names';
import { escapeHtml } from '../../core/helpers/escape-html';
import { isUnanswered } from '../../core/http/request-failure';
import { PartnerExit } from '../../core/session/partner-exit';
import { BusyOverlay } from '../../core/state/busy-overlay';
import { SharedService } from '../../core/state/shared-service';
import { CommonService } from '../../core/ui/common-service';
import { Failures } from '../../core/ui/failures';
import { TextService } from '../../core/ui/text-service';
import type { Description } from './meta-data';
import { RequestActivities } from './request-activities';

const partnerExitDelayMs = 1000;

/** Tells the user that a document was not sent. */
@Service()
export class UploadFailure {
  private readonly activities = inject(RequestActivities);
  private readonly common = inject(CommonService);
  private readonly failures = inject(Failures);
  private readonly overlay = inject(BusyOverlay);
  private readonly partnerExit = inject(PartnerExit);
  private readonly shared = inject(SharedService);
  private readonly texts = inject(TextService);

  /** The server's words as markup, or a general text without them. */
  markupOf(serverText?: string): string {
    return serverText
      ? escapeHtml(serverText)
      : this.texts.translate('ERROR_MESSAGES.TECHNICAL_DIFFICULTY_TRY_AGAIN');
  }

  /** Of a request without an answer, of which the user hears as of any other. */
  async handleUnanswered(documentType: string, error: unknown): Promise<void> {
    this.report(documentType, error instanceof Error ? error.message : JSON.stringify(error));
    if (this.shared.automaticLinkedItems()) await this.endPartnerSession(this.markupOf());
    // Whoever tries again files nothing twice.
    else if (isUnanswered(error)) this.failures.show();
    else this.failures.tell(error);
  }

  async handleFileUploadError(documentType: string, errorMessage = ''): Promise<void> {
    const message = this.markupOf(errorMessage);
    this.report(documentType, errorMessage);
    if (this.shared.automaticLinkedItems()) await this.endPartnerSession(message);
    else this.common.showMessage(message);
  }

  /**
   * The server may have had the whole document before its sender went back. A draft stays unseen, but
   * what needs no signature stands in a chart then.
   */
  handleStopped({ type, text }: Pick<Description, 'type' | 'text'>, person?: string): void {
    // A session that has ended cancels the upload too.
    if (!type.sendDocumentWithoutSignature || !this.shared.userData()) return;
    const document = escapeHtml([`“${text}”`, person].filter(Boolean).join(' – '));
    this.common.showMessage('MESSAGES.DOCUMENT_WAS_ON_ITS_WAY', { params: { document } });
  }

  private report(documentType: string, errorMessage: string): void {
    this.overlay.endStart('partner');
    this.activities.track(ActivityNames.sendDocument, ActivityNames.documentSendErrorDes, {
      documentType,
      errorMessage,
      isHarbrookFlow: !!this.shared.automaticLinkedItems(),
    });
  }

  /** A partner's user has no form to go back to. */
  private async endPartnerSession(message: string): Promise<void> {
    if (!(await this.common.showWarningAlert({ message, header: 'LABELS.ERROR' }))) return;
    this.partnerExit.harbrookAppExit(partnerExitDelayMs, 'MESSAGES.HARBROOK_ATTEMPTING_CLOSE');
  }
}

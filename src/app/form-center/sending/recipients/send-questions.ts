import { Service, inject } from '@angular/core';
import { EmptyError, firstValueFrom } from 'rxjs';
import { ApiEndpoints } from '../../../core/constants/api-endpoints';
import { AppConstants } from '../../../core/constants/app-constants';
import { IntegrationAction } from '../../../core/constants/enumerations';
import { isConfigTrue } from '../../../core/helpers/config-flag';
import { escapeHtml } from '../../../core/helpers/escape-html';
import type { Id } from '../../../core/helpers/ids';
import { HttpService } from '../../../core/http/http-service';
import { Questions } from '../../../core/ui/questions';
import { TextService } from '../../../core/ui/text-service';
import { RecipientPickers } from '../../../document-center';
import { ChannelQuestion } from '../../../shared-ui/channel-question/channel-question';
import { formNameMarkup } from '../../form-name';
import type { FormRecipientRow, FormSummary, FormViewData } from '../form-view-data';
import type { Send } from './send-flow';

/** What the sender is asked before a form goes out or opens. */
@Service()
export class SendQuestions {
  private readonly channels = inject(ChannelQuestion);
  private readonly http = inject(HttpService);
  private readonly pickers = inject(RecipientPickers);
  private readonly questions = inject(Questions);
  private readonly texts = inject(TextService);

  /** `AppConstants.appless` or `mobileapp`; nothing after a tap beside the question. */
  async askChannel(): Promise<string | undefined> {
    const channel = await this.channels.ask('MESSAGES.SEND_FORM_VIA');
    return channel && (channel === 'link' ? AppConstants.appless : AppConstants.mobileapp);
  }

  /** Names the people: those of an earlier search are no longer in the list, and names can be alike. */
  confirmSending(message: string, { form, chosen }: Send): Promise<boolean> {
    const names = chosen.map(({ entry, contact }) => escapeHtml((contact ?? entry).displayName));
    return this.questions.ask({
      deed: 'BUTTONS.SEND',
      message: this.texts.translate(message, {
        form: formNameMarkup(form.name),
        names: names.join('<br>'),
      }),
    });
  }

  /** Whether the completed form would reach the patient's chart, or the user sends it all the same. */
  async checkIntegrationStatus(payload: {
    patient_id: Id;
    form_id: Id;
    admissionId?: Id;
  }): Promise<boolean> {
    const problem = await this.integrationProblem(payload);
    if (problem === undefined) return true;
    if (!problem) return false;
    const advice = this.texts.translate('MESSAGES.YOU_CAN_CONTINUE_ANYWAY');
    return this.questions.ask({
      message: `<b>${escapeHtml(problem)}</b><br><br>${advice}`,
      deed: 'BUTTONS.CONTINUE_ANYWAY',
      refusal: 'BUTTONS.GO_BACK',
    });
  }

  /** Who gets a copy of the completed form; nothing when the user went back instead. */
  async openCompletedDocumentRecipientsModal(
    form: FormSummary | undefined,
    recipient: FormRecipientRow,
    admissionId?: Id,
  ): Promise<FormViewData['copyOfRecipient']> {
    if (!isConfigTrue(form?.sendCompletedForm)) return '';
    const choice = await this.pickers.chooseFormCopyRecipients(recipient, admissionId);
    return choice === 'SKIP' ? '' : choice;
  }

  /** Empty when the user has signed out meanwhile: nobody is left to ask. */
  private async integrationProblem(payload: object): Promise<string | undefined> {
    try {
      await firstValueFrom(
        this.http.doPost({
          endpoint: ApiEndpoints.getIntegrationStatus,
          payload: { ...payload, action: IntegrationAction.FORM_SUBMIT },
          skipErrorHandling: true,
        }),
      );
      return undefined;
    } catch (error) {
      if (error instanceof EmptyError) return '';
      return (
        (error as { status?: { message?: string } } | null)?.status?.message ||
        this.texts.translate('ERROR_MESSAGES.INTEGRATION_NOT_CHECKED')
      );
    }
  }
}

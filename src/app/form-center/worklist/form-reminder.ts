/*
 * Sends a form to the same recipient once more, after the user has confirmed it. `doResend` runs
 * strictly in order: question, request, check of the returned `sentId`, push notification,
 * confirmation toast. Each of the first three steps can end it with false, and nothing is notified
 * before the server has given a new sending. The appless setting is read once and decides the send
 * mode, the deep link and the wording of the toast alike.
 */
import { Service, inject } from '@angular/core';
import { AppConstants } from '../../core/constants/app-constants';
import { ConfigKeys } from '../../core/constants/config-keys';
import { escapeHtml } from '../../core/helpers/escape-html';
import { plainText } from '../../core/helpers/plain-text';
import { logError } from '../../core/http/log-error';
import { OutgoingPush } from '../../core/push/outgoing-push';
import { SharedService } from '../../core/state/shared-service';
import { TenantSettings } from '../../core/state/tenant-settings';
import { CommonService } from '../../core/ui/common-service';
import { Failures } from '../../core/ui/failures';
import { Questions } from '../../core/ui/questions';
import { TextService } from '../../core/ui/text-service';
import { formNameMarkup, formWithPatient } from '../form-name';
import { FormSender } from '../sending/form-sender';
import type { FormWorklistItem } from './form-worklist-item';

const { appless, applessDevices, mobileapp } = AppConstants;

/** Sends a pending form to its recipient again. */
@Service()
export class FormReminder {
  private readonly common = inject(CommonService);
  private readonly failures = inject(Failures);
  private readonly push = inject(OutgoingPush);
  private readonly questions = inject(Questions);
  private readonly sender = inject(FormSender);
  private readonly settings = inject(TenantSettings);
  private readonly shared = inject(SharedService);
  private readonly texts = inject(TextService);

  /** Whether a reminder went out. */
  async doResend(row: FormWorklistItem): Promise<boolean> {
    const isSure = await this.questions.ask({
      message: 'MESSAGES.GOING_TO_SEND_REMINDER',
      deed: 'BUTTONS.REMINDER',
      params: { name: formWithPatient(row) },
    });
    if (!isSure) return false;

    const isAppless = this.settings.isEnableConfig(ConfigKeys.enableApplessModel);
    const formSendMode = isAppless ? appless : mobileapp;
    // `previousSendId` ties the new sending to the one that the row shows.
    const answer = await this.failures.answerOf(
      this.sender.sendFormToRecipients({
        form_id: row.formId,
        recipients: [row.recipient_id],
        previousSendId: row.sentId,
        formSendMode,
        resend: true,
      }),
    );
    // Without an answer no message is added here, which the spec relies on.
    if (!answer) return false;

    const { sentId } = answer;
    // A new sending has an id of its own. With 7 in the row, an answer of 7 or '7' means that
    // nothing new went out, so the user reads that the form is not pending; 8 goes on. Both sides
    // become strings because an id may be a number or a string.
    if (!sentId || String(sentId) === String(row.sentId)) {
      const form = formNameMarkup(row.formName);
      this.common.showMessage('ERROR_MESSAGES.FORM_NOT_PENDING', { params: { form } });
      return false;
    }
    // Not awaited: the reminder counts as sent whatever becomes of the push. It gets the new
    // `sentId`, since the row still holds the old one.
    this.notify(row, { formSendMode, applessMode: isAppless ? applessDevices : '', sentId });
    this.common.showMessage(reminderConfirmation(this.texts, row, isAppless), { isFailure: false });
    return true;
  }

  private notify(
    row: FormWorklistItem,
    sending: { formSendMode: string; applessMode: string; sentId: number | string },
  ): void {
    const user = this.shared.userData();
    const entries = this.sender.notifiedRecipients({ ...sending, send_to: [row.recipient_id] });
    // A rejected push is only logged, so it neither changes the result of `doResend` nor surfaces
    // as an unhandled rejection.
    this.push
      .sentPushNotification({
        chatRoomOrToId: entries.map((entry) => ({ ...entry, reminderforForm: 1 })),
        userId: '0',
        message: this.texts.translate('MESSAGES.REMINDER_MESSAGE'),
        pushDeepLink: {
          pushType: '',
          state: AppConstants.deepLinkingStates.formsCenter,
          stateParams: {},
          tenantId: user?.tenantId,
          tenantName: user?.tenantName,
          ...sending,
        },
        source: {
          sourceId: String(AppConstants.sourceId.form),
          sourceCategoryId: AppConstants.sourceCategoryId.formReSendNotification,
        },
      })
      .catch(logError);
  }
}

/** As markup. After a link it also says where that went. */
function reminderConfirmation(
  texts: Pick<TextService, 'translate'>,
  row: Pick<FormWorklistItem, 'formName' | 'patienUsername' | 'countryCode' | 'mobile'>,
  isAppless: boolean,
): string {
  const { formName, patienUsername: userName, countryCode, mobile } = row;
  // Plain text, because the whole message is escaped at the end; markup put in here would show up
  // as visible tags.
  const form = plainText(formName);
  const sent = texts.translate('SUCCESS_MESSAGES.REMINDER_SENT', { form });
  // The user name is enough for the first entry, but the second needs both country code and
  // number. Blank ones drop out, so ' and ' stands only between two real entries.
  const addresses = [
    userName && texts.translate('SUCCESS_MESSAGES.REMINDER_MESSAGE_EMAIL', { userName }),
    countryCode &&
      mobile &&
      texts.translate('SUCCESS_MESSAGES.REMINDER_MESSAGE_MOBILE', { countryCode, mobile }),
  ].filter(Boolean);
  // Without the appless model, or with no address to name, the bare confirmation is the whole
  // message.
  if (!isAppless || addresses.length === 0) return escapeHtml(sent);
  const sentTo = texts.translate('SUCCESS_MESSAGES.APPLESS_MAGICLINK_SENDTO');
  return escapeHtml(`${sent} ${sentTo} ${addresses.join(' and ')}`);
}

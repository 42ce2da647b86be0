/*
 * Asks in an alert whether a form or document is really to be cancelled, and why. The answer
 * travels through a local variable that only the confirming button writes, so every other way out
 * leaves it false. This relies on `showAlert` settling no sooner than the alert has closed.
 */
import { Service, inject } from '@angular/core';
import { escapeHtml } from '../helpers/escape-html';
import { CommonService } from '../ui/common-service';
import { TextService } from '../ui/text-service';

/**
 * Serves three times: as the input's name, as the key under which the handler finds its value, and
 * as the text key of its label.
 */
const reasonInput = 'INPUT.REASON_FOR_CANCEL';

/**
 * The value type includes undefined, so the compiler insists on a fallback for a tab that is not
 * listed.
 */
const tabLabels: Readonly<Record<string, string | undefined>> = {
  PENDING: 'LABELS.WORK_LIST_TAB.PENDING',
  COMPLETED: 'LABELS.WORK_LIST_TAB.COMPLETED',
  ARCHIVED: 'LABELS.WORK_LIST_TAB.ARCHIVED',
};

/** What the form center and the document center ask before they cancel something. */
@Service()
export class CancelQuestion {
  private readonly common = inject(CommonService);
  private readonly texts = inject(TextService);

  /** The reason that the user gave, which may be empty, or false when she changed her mind. */
  async cancelDocumentOrForm(
    kind: 'FORMS' | 'DOCUMENTS',
    name: string,
    tab = 'PENDING',
  ): Promise<string | false> {
    const text = (key: string) => this.texts.translate(key);
    const kit = await this.common.preloadOverlays();
    // An empty reason is still a yes, and '' is falsy like false, so callers must compare with
    // `=== false`.
    let reason: string | false = false;
    // The name is escaped because it is put into a message that may be read as markup.
    await kit.showAlert({
      id: 'cancel-reason-alert',
      cssClass: 'common-alert cancel-reason-alert',
      mode: 'md',
      message: this.texts.translate('MESSAGES.CANCEL_FORM_OR_DOCUMENT_CONFIRM', {
        type: text(kind === 'DOCUMENTS' ? 'TITLES.SIGNATURE_REQUEST' : 'LABELS.FORM'),
        documentName: escapeHtml(name),
        tab: text(tabLabels[tab] ?? ''),
      }),
      inputs: [
        {
          name: reasonInput,
          placeholder: text('LABELS.CANCEL_ALERT_WITH_REASON'),
          attributes: { 'aria-label': text(reasonInput) },
        },
      ],
      buttons: [
        { text: text('BUTTONS.NO_EXIT'), role: 'cancel', cssClass: 'alert-cancel' },
        {
          text: text('BUTTONS.YES_PROCEED'),
          id: 'reason-confirm',
          cssClass: 'alert-ok',
          // `void` lets the handler return undefined; Ionic keeps an alert open when a handler
          // returns false.
          handler: (values: Record<string, string>) => void (reason = values[reasonInput] ?? ''),
        },
      ],
    });
    return reason;
  }
}

import { DOCUMENT, Service, inject } from '@angular/core';
import type { FieldState } from '@angular/forms/signals';
import { escapeHtml } from '../../core/helpers/escape-html';
import { CommonService } from '../../core/ui/common-service';
import { isSuccess } from '../../core/ui/message-rules';
import type { ContactFields } from '../enrolment.records';
import { focusMissing } from '../fields/focus-missing';
import { Missing, firstMissing } from '../fields/required-fields';
import type { UserMessage } from './invitation';

type SentForm = Pick<FieldState<unknown>, 'errorSummary' | 'markAsTouched' | 'valid'>;

const areYouSure: UserMessage = { key: 'MESSAGES.ARE_YOU_SURE' };

/** The messages and questions of the forms. They take markup, so every name is escaped here. */
@Service()
export class EnrolmentDialogs {
  private readonly common = inject(CommonService);
  private readonly document = inject(DOCUMENT);

  /** Several share one message: a second message would replace the first at once. */
  tell(...messages: UserMessage[]): void {
    this.common.showMessage(messages.map((message) => this.markup(message)).join('<br>'), {
      isFailure: !messages.every(({ key }) => isSuccess(key)),
    });
  }

  /**
   * Whether a form may be sent. Leads to the first missing field, which it tells, or to the first
   * wrong one, whose error shows there.
   */
  accepts(form: () => SentForm, missing: Missing): boolean {
    form().markAsTouched();
    const lack = firstMissing(missing);
    if (lack) {
      this.tell(lack);
      focusMissing(form, lack.field, this.document);
    } else {
      form().errorSummary()[0]?.fieldTree().focusBoundControl();
    }
    return !lack && form().valid();
  }

  async ask(question: UserMessage, { key, params = {} } = areYouSure): Promise<boolean> {
    // The header of a plain alert is text.
    const header = this.common.getTranslateDataWithParam(key, params);
    return (await this.common.showAlert({ header, message: this.markup(question) })) === true;
  }

  confirmWithoutContact(isUpdate: boolean): Promise<boolean> {
    return this.common.showCustomAlert({
      mode: 'md',
      header: areYouSure.key,
      message: isUpdate
        ? 'MESSAGES.CONFIRM_WITHOUT_CONTACT_FOR_UPDATE'
        : 'MESSAGES.CONFIRM_WITHOUT_CONTACT',
      buttons: [
        { text: 'BUTTONS.RETURN_TO_EDIT', role: 'cancel', handler: false },
        { text: 'BUTTONS.CONTINUE_WITHOUT_CONTACT', role: 'withoutContact', handler: true },
      ],
    });
  }

  showUserExistsMessage(userName: string): Promise<true> {
    return this.warn('TITLES.USER_ALREADY_EXISTS', {
      key: 'MESSAGES.USERNAME_VALIDATION',
      params: { userName },
    });
  }

  warnOfDuplicateContact({ firstName, lastName, relation }: Partial<ContactFields>): Promise<true> {
    return this.warn('MESSAGES.DUPLICATE_ALTERNATE_CONTACT', {
      key: 'MESSAGES.DUPLICATE_ALTERNATE_CONTACT_DESC',
      params: { firstName, lastName, relation },
    });
  }

  private warn(header: string, message: UserMessage): Promise<true> {
    return this.common.showWarningAlert({ header, message: this.markup(message) });
  }

  /** A server's own sentence may stand in the key's place, so the whole text is escaped. */
  private markup({ key, params = {} }: UserMessage): string {
    const values = Object.entries(params).map(([name, value]) => [name, value ?? '']);
    return escapeHtml(this.common.getTranslateDataWithParam(key, Object.fromEntries(values)));
  }
}

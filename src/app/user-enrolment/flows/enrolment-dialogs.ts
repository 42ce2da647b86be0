import { DOCUMENT, Service, inject } from '@angular/core';
import type { FieldState } from '@angular/forms/signals';
import { escapeHtml } from '../../core/helpers/escape-html';
import { CommonService } from '../../core/ui/common-service';
import { isSuccess } from '../../core/ui/message-rules';
import { Questions } from '../../core/ui/questions';
import { TextService } from '../../core/ui/text-service';
import type { ContactFields } from '../enrolment.records';
import { focusMissing } from '../fields/focus-missing';
import { Missing, firstMissing } from '../fields/required-fields';
import { UserMessage, nameWithBirth } from './invitation';
import { Identity, isSamePerson } from './same-person';

type SentForm = Pick<FieldState<unknown>, 'errorSummary' | 'markAsTouched' | 'valid'>;

/** The messages and questions of the forms. They take markup, so every name is escaped here. */
@Service()
export class EnrolmentDialogs {
  private readonly common = inject(CommonService);
  private readonly questions = inject(Questions);
  private readonly document = inject(DOCUMENT);
  private readonly texts = inject(TextService);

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

  /** @param deed the text of the button that does it */
  ask(question: UserMessage, deed: string, heading?: UserMessage): Promise<boolean> {
    const header = heading && this.texts.translate(heading.key, heading.params ?? {});
    return this.questions.ask({ header, message: this.markup(question), deed });
  }

  /**
   * Whether a form is still about somebody who is known. Where the names and birth dates don't tell,
   * the user does; nothing if the question is closed.
   */
  async isAbout(known: Identity, typed: Identity): Promise<boolean | undefined> {
    const isSame = isSamePerson(known, typed);
    if (isSame !== undefined) return isSame;
    return this.questions.ask({
      message: 'MESSAGES.BECOMES',
      params: { known: nameWithBirth(known, known.dob), typed: nameWithBirth(typed, typed.dob) },
      choices: [
        { text: 'BUTTONS.SOMEBODY_ELSE', answer: false },
        { text: 'BUTTONS.SAME_PERSON', answer: true },
      ],
    });
  }

  confirmWithoutContact(isUpdate: boolean): Promise<boolean> {
    return this.questions.ask({
      message: isUpdate
        ? 'MESSAGES.CONFIRM_WITHOUT_CONTACT_FOR_UPDATE'
        : 'MESSAGES.CONFIRM_WITHOUT_CONTACT',
      deed: 'BUTTONS.CONTINUE_WITHOUT_CONTACT',
      refusal: 'BUTTONS.RETURN_TO_EDIT',
    });
  }

  showUserExistsMessage(userName: string): Promise<boolean> {
    return this.warn('TITLES.USER_ALREADY_EXISTS', {
      key: 'MESSAGES.USERNAME_VALIDATION',
      params: { userName },
    });
  }

  warnOfDuplicateContact({
    firstName,
    lastName,
    relation,
  }: Partial<ContactFields>): Promise<boolean> {
    return this.warn('MESSAGES.DUPLICATE_ALTERNATE_CONTACT', {
      key: 'MESSAGES.DUPLICATE_ALTERNATE_CONTACT_DESC',
      params: { firstName, lastName, relation },
    });
  }

  private warn(header: string, message: UserMessage): Promise<boolean> {
    return this.common.showWarningAlert({ header, message: this.markup(message) });
  }

  /** A server's own sentence may stand in the key's place, so the whole text is escaped. */
  private markup({ key, params = {} }: UserMessage): string {
    const values = Object.entries(params).map(([name, value]) => [name, value ?? '']);
    return escapeHtml(this.texts.translate(key, Object.fromEntries(values)));
  }
}

import { Service, inject } from '@angular/core';
import { escapeHtml } from '../helpers/escape-html';
import { Page } from '../helpers/pages';
import { OverlayLoader } from './overlay-loader';
import { TextParams, TextService } from './text-service';

interface Wording {
  /** Both are translation keys or finished texts. */
  header?: string;
  /** May carry markup. */
  message?: string;
  /** Fill the places of both texts, and need no escaping. */
  params?: TextParams;
  cssClass?: string;
  /** By this id `withdraw` finds the question. */
  id?: string;
  /** Neither Back nor a tap beside the question closes it. */
  mustBeAnswered?: boolean;
  /** Opens at once, above what has been asked already: a call rings. */
  isUrgent?: boolean;
}

/** Whether the app is to do one thing. */
export interface DeedQuestion extends Wording {
  /** The button that does it. It names the deed, so that nobody has to read the question twice. */
  deed: string;
  /** The other button, "Cancel" by itself. Needs other words where the deed cancels something. */
  refusal?: string;
  /** The deed loses what the user has put in, so the other button is the one that stands out. */
  losesInput?: boolean;
}

/** Which of several things the app is to do. */
export interface ChoiceQuestion<Answer> extends Wording {
  choices: readonly Choice<Answer>[];
  /** The button that chooses none of them. Without it a tap beside the question does. */
  refusal?: string;
}

export interface Choice<Answer> {
  text: string;
  answer: Answer;
  /** Runs within the tap: browsers allow some things, such as to use the clipboard, only then. */
  atTap?: () => void;
  id?: string;
  cssClass?: string;
}

const filled = 'alert-ok';
const plain = 'alert-cancel';

/** The one way to ask the user something that a tap can answer. */
@Service()
export class Questions {
  private readonly loader = inject(OverlayLoader);
  private readonly page = inject(Page, { optional: true });
  private readonly texts = inject(TextService);

  /**
   * True if the user wants the deed, or the answer of the button that was chosen. A question that is
   * closed in another way, also by a sign-out or because its page was left, is a no.
   */
  ask(question: DeedQuestion): Promise<boolean>;
  ask<Answer>(question: ChoiceQuestion<Answer>): Promise<Answer | undefined>;
  async ask(question: DeedQuestion | ChoiceQuestion<unknown>): Promise<unknown> {
    const isDeed = 'deed' in question;
    const isWarning = isDeed && question.losesInput;
    const { refusal = isDeed ? 'BUTTONS.CANCEL' : undefined } = question;
    const choices = isDeed ? [{ text: question.deed, answer: true }] : question.choices;
    let chosen: unknown = isDeed ? false : undefined;
    if (this.page?.isGone()) return chosen;
    const buttons = choices.map(({ text, answer, atTap, id, cssClass }: Choice<unknown>) => ({
      id,
      text: this.texts.translate(text),
      cssClass: cssClass ?? (isWarning ? plain : filled),
      handler: () => {
        chosen = answer;
        atTap?.();
      },
    }));
    const wayOut = refusal && {
      text: this.texts.translate(refusal),
      role: 'cancel',
      cssClass: isWarning ? filled : plain,
    };
    const { cssClass = 'common-alert', id = '', mustBeAnswered, params } = question;
    const kit = await this.loader.load();
    await kit.showAlert(
      {
        id,
        header: this.texts.translate(question.header, params),
        message: this.texts.translate(question.message, params && asMarkup(params)),
        cssClass,
        mode: 'md',
        backdropDismiss: !mustBeAnswered,
        // The main button comes last.
        buttons: !wayOut ? buttons : isWarning ? [...buttons, wayOut] : [wayOut, ...buttons],
      },
      question.isUrgent,
    );
    return chosen;
  }

  /** Closes the question, also one that still waits for its turn. Who asked hears a no. */
  withdraw(id: string): void {
    void this.loader.loading?.then((kit) => kit.withdrawAlert(id));
  }
}

function asMarkup(params: TextParams): TextParams {
  return Object.fromEntries(
    Object.entries(params).map(([name, value]) => [name, escapeHtml(value as string)]),
  );
}

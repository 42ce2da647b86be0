/*
 * Draws one button for each way of speaking to the user and writes down what came back. A click
 * hands the entry's `talk` to `run`, which clears the old answer, waits for the call and prints
 * the result as JSON. The dialogs and toasts come from the app's own CommonService and Questions,
 * so this page holds only the words and the buttons.
 */
import { Component, inject, signal } from '@angular/core';
import { CommonService } from '../../../src/app/core/ui/common-service';
import { Questions } from '../../../src/app/core/ui/questions';
import type { GalleryStates } from '../state';

/** Every way in which the app speaks to its user. */
@Component({
  template: `
    <fieldset>
      <legend>What shall be told?</legend>
    </fieldset>
    @for (way of ways; track way.name) {
      <p>
        <button type="button" (click)="run(way.talk)">{{ way.name }}</button>
      </p>
    }
    <output>{{ answer() }}</output>
  `,
  // Toasts and messages lie over the top of the page.
  styles: `
    :host {
      display: block;
      padding-top: 200px;
    }
    fieldset {
      position: absolute;
      top: 8px;
    }
  `,
})
class Messages {
  private readonly common = inject(CommonService);
  private readonly questions = inject(Questions);
  protected readonly answer = signal('');
  private readonly message = "Forms that you haven't sent yet will be deleted.";
  /**
   * Field initialisers run from top to bottom, so `message` has to stand above this line;
   * otherwise the twenty paragraphs would read "undefined".
   */
  private readonly letter = Array(20).fill(`<p>${this.message}</p>`).join('');

  /**
   * The loop tracks its rows by `name`, so two entries must not share one.
   */
  protected readonly ways: { name: string; talk: () => unknown }[] = [
    {
      name: 'Message',
      talk: () => this.common.showMessage('Your file was <b>not</b> saved. Please try again.'),
    },
    {
      name: 'Good news',
      talk: () => this.common.showMessage('Your form was sent.', { isFailure: false }),
    },
    {
      name: 'Question',
      talk: () => this.questions.ask({ message: this.message, deed: 'Sign out' }),
    },
    {
      name: 'Three choices',
      talk: () =>
        this.questions.ask({
          message: this.message,
          choices: [
            { text: 'Leave', answer: 'go', cssClass: 'alert-cancel' },
            { text: 'Save and leave', answer: 'save' },
          ],
          refusal: 'Cancel',
        }),
    },
    {
      name: 'Long question',
      talk: () =>
        this.questions.ask({ header: this.message, message: this.letter, deed: 'Sign out' }),
    },
    { name: 'Long message', talk: () => this.common.showMessage(this.letter) },
    {
      name: 'Warning',
      talk: () => this.common.showWarningAlert({ header: 'Careful', message: this.message }),
    },
    { name: 'Toast', talk: () => this.common.showToast({ message: 'Your form was sent.' }) },
    { name: 'Filter toast', talk: () => this.common.notifySearchFilterApplied(true) },
  ];

  /**
   * `await` takes plain values as well as promises, so `talk` may return either. Clearing first
   * keeps the last answer from standing there while a new dialog is still open.
   */
  protected async run(talk: () => unknown): Promise<void> {
    this.answer.set('');
    const answer = await talk();
    // A call that ends with nothing leaves the output empty. A string is printed with its quotes,
    // since it goes through JSON.
    if (answer !== undefined) this.answer.set(JSON.stringify(answer));
  }
}

export const states: GalleryStates = { all: { component: Messages } };

import { Component, inject, signal } from '@angular/core';
import { CommonService } from '../../../src/app/core/ui/common-service';
import type { GalleryStates } from '../state';

/** Every way in which the app speaks to its user. */
@Component({
  template: `
    @for (way of ways; track way.name) {
      <p>
        <button type="button" (click)="run(way.talk)">{{ way.name }}</button>
      </p>
    }
    <output>{{ answer() }}</output>
  `,
  // Toasts lie over the top of the page.
  styles: ':host { display: block; padding-top: 200px; }',
})
class Messages {
  private readonly common = inject(CommonService);
  protected readonly answer = signal('');
  private readonly message = "Forms that you haven't sent yet will be deleted.";
  private readonly letter = Array(20).fill(`<p>${this.message}</p>`).join('');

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
      talk: () => this.common.showAlert({ header: 'Sign out?', message: this.message }),
    },
    {
      name: 'Three choices',
      talk: () =>
        this.common.showAlert({
          message: this.message,
          buttons: [{}, { text: 'Save and leave', value: 'save' }, { text: 'Leave', value: 'go' }],
        }),
    },
    {
      name: 'Reason',
      talk: () =>
        this.common.showAlert({
          header: 'Why do you cancel?',
          inputs: [{ name: 'Reason', type: 'textarea', placeholder: 'Reason' }],
          buttons: [{}, { requiredInputs: ['Reason'] }],
        }),
    },
    {
      name: 'Long question',
      talk: () => this.common.showAlert({ header: this.message, message: this.letter }),
    },
    { name: 'Long message', talk: () => this.common.showMessage(this.letter) },
    {
      name: 'Warning',
      talk: () => this.common.showWarningAlert({ header: 'Careful', message: this.message }),
    },
    { name: 'Toast', talk: () => this.common.showToast({ message: 'Your form was sent.' }) },
    { name: 'Filter toast', talk: () => this.common.notifySearchFilterApplied(true) },
  ];

  protected async run(talk: () => unknown): Promise<void> {
    this.answer.set('');
    const answer = await talk();
    if (answer !== undefined) this.answer.set(JSON.stringify(answer));
  }
}

export const states: GalleryStates = { all: { component: Messages } };

/*
 * Shows a textarea filled with the given subject and closes the modal with the edited text, or
 * with nothing on cancel.
 */
import { Component, inject, input, linkedSignal } from '@angular/core';
import { FormField, form } from '@angular/forms/signals';
import { IonContent } from '@ionic/angular/ion-content';
import { Modals } from '../../core/ui/modals';
import { TranslatePipe } from '../../core/ui/translate-pipe';
import { FieldComponent } from '../../shared-ui/field/field-component';

/** Edits a room's subject, and closes with it. An empty one is a subject too. */
@Component({
  selector: 'app-subject-popover',
  imports: [FieldComponent, FormField, IonContent, TranslatePipe],
  template: `
    <header>
      <button type="button" (click)="close()">{{ 'BUTTONS.CANCEL' | translate }}</button>
      <h1>{{ 'LABELS.UPDATE_SUBJECT' | translate }}</h1>
      <button type="button" (click)="close({ subject: text() })">
        {{ 'BUTTONS.UPDATE' | translate }}
      </button>
    </header>
    <ion-content>
      <app-field label="LABELS.SUBJECT">
        <textarea rows="3" autocapitalize="sentences" [formField]="field"></textarea>
      </app-field>
    </ion-content>
  `,
  styleUrl: './subject-popover.scss',
})
export class SubjectPopover {
  readonly subject = input('');

  private readonly modals = inject(Modals);

  /**
   * An input can't be written to, so typing goes into this writable copy. It starts with the
   * input's value and is reset if the input changes.
   */
  protected readonly text = linkedSignal(() => this.subject());
  /**
   * The form writes into the text signal itself, so the update button reads what was typed last.
   */
  protected readonly field = form(this.text);

  /**
   * The text is wrapped in an object to keep two cases apart: undefined is a cancel, while an
   * object with an empty subject is an edit.
   */
  protected close(edited?: { subject: string }): void {
    void this.modals.close(edited);
  }
}

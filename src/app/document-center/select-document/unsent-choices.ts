import { Injectable, inject } from '@angular/core';
import { FileSelectionModal } from '../files/file-selection-modal';
import { ChosenPeople } from './chosen-people';
import { HeldDocument } from './held-document';

/** Whether the page holds anything that the sender chose or typed, and that was not sent yet. */
@Injectable()
export class UnsentChoices {
  private readonly held = inject(HeldDocument);
  private readonly people = inject(ChosenPeople);
  private readonly phoneFiles = inject(FileSelectionModal);

  private known = this.current();

  get exist(): boolean {
    const isChanged = this.current().some((choice, index) => choice !== this.known[index]);
    return isChanged || this.phoneFiles.holdsFiles;
  }

  /** What is on the page now was sent, or given by a partner system. */
  forget(): void {
    this.known = this.current();
  }

  private current(): readonly unknown[] {
    const { recipient, patient, associate, admission, copies } = this.people.choices();
    return [
      this.held.document(),
      this.held.documentDisplayText(),
      this.people.allowPersonalSignature(),
      this.people.interactionMethod(),
      ...[recipient, patient, associate, admission, copies],
    ];
  }
}

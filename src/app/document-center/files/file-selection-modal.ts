import { Service, inject, signal } from '@angular/core';
import { Modals } from '../../core/ui/modals';
import { Questions } from '../../core/ui/questions';
import { lossOfInput } from '../../core/unsent/unsaved-input';
import type { FileSource, PickedFile } from './file-rules';
import {
  MultipleFileSelectionComponent,
  type FileSelectionResult,
} from './multiple-file-selection-component';

@Service()
export class FileSelectionModal {
  private readonly modals = inject(Modals);
  private readonly questions = inject(Questions);

  private readonly gathered = signal<readonly PickedFile[]>([]);

  /** Several photos lie there that no page has got yet. */
  get holdsFiles(): boolean {
    return this.gathered().length > 0;
  }

  /** The files that the user gathered on the phone; none after Back. */
  async showMultiSelectFileUploadPopup(sourceType: FileSource): Promise<File[]> {
    this.gathered.set([]);
    const mayDrop = async () => !this.holdsFiles || this.questions.ask(lossOfInput);
    const result = await this.modals.ask<FileSelectionResult>({
      component: MultipleFileSelectionComponent,
      componentProps: { sourceType, gathered: this.gathered, mayDrop },
      // By the phone's Back. A new page or the end of the session has asked already, or can't.
      canDismiss: async (_data, role) => role !== 'backdrop' || mayDrop(),
      label: 'LABELS.DOCUMENTS',
    });
    this.gathered.set([]);
    return result?.multipleFileUploadData.target.files ?? [];
  }
}

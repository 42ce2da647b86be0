import { Service, inject } from '@angular/core';
import { Modals } from '../../core/ui/modals';
import type { FileSource } from './file-rules';
import {
  MultipleFileSelectionComponent,
  type FileSelectionResult,
} from './multiple-file-selection-component';

@Service()
export class FileSelectionModal {
  private readonly modals = inject(Modals);

  /** The files that the user gathered on the phone; none after Back. */
  async showMultiSelectFileUploadPopup(sourceType: FileSource): Promise<File[]> {
    const result = await this.modals.ask<FileSelectionResult>({
      component: MultipleFileSelectionComponent,
      componentProps: { sourceType },
      label: 'LABELS.DOCUMENTS',
    });
    return result?.multipleFileUploadData.target.files ?? [];
  }
}

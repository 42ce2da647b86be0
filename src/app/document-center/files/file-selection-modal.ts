import { Service, inject } from '@angular/core';
import { ModalController } from '@ionic/angular/modal-controller';
import { TextService } from '../../core/ui/text-service';
import type { FileSource } from './file-rules';
import {
  MultipleFileSelectionComponent,
  type FileSelectionResult,
} from './multiple-file-selection-component';

@Service()
export class FileSelectionModal {
  private readonly modals = inject(ModalController);
  private readonly texts = inject(TextService);

  /** The files that the user gathered on the phone; none after Back. */
  async showMultiSelectFileUploadPopup(sourceType: FileSource): Promise<File[]> {
    const modal = await this.modals.create({
      component: MultipleFileSelectionComponent,
      componentProps: { sourceType },
      htmlAttributes: { 'aria-label': this.texts.translate('LABELS.DOCUMENTS') },
    });
    const closing = modal.onWillDismiss<FileSelectionResult>();
    await modal.present();
    return (await closing).data?.multipleFileUploadData.target.files ?? [];
  }
}

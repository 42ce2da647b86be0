import { Component, inject } from '@angular/core';
import { FormField } from '@angular/forms/signals';
import { AppConstants } from '../../../core/constants/app-constants';
import { FileActions } from '../../../core/files/file-actions';
import { TranslatePipe } from '../../../core/ui/translate-pipe';
import type { VisitAttachment } from '../../../schedule-center';
import { FieldComponent } from '../../../shared-ui/field/field-component';
import { SwitchRow } from '../../../shared-ui/field/switch-row';
import { Viewers } from '../../../shared-ui/viewers/viewers';
import { VisitAttachments } from '../services/visit-attachments';
import { VisitStore } from '../services/visit-store';

@Component({
  selector: 'app-additional-details',
  imports: [FieldComponent, FormField, SwitchRow, TranslatePipe],
  templateUrl: './additional-details-component.html',
  styleUrls: ['./section.scss', './additional-details-component.scss'],
})
export class AdditionalDetailsComponent {
  private readonly files = inject(FileActions);
  private readonly viewers = inject(Viewers);

  protected readonly attachments = inject(VisitAttachments);
  protected readonly store = inject(VisitStore);

  protected readonly accepted = AppConstants.visitScheduleAllowedFileFormats
    .map((extension) => `.${extension}`)
    .join();

  protected readonly notifyChoices = [
    { value: '0', label: 'LABELS.NOTIFY_AFTER_STAFF_CONFIRMATION' },
    { value: '1', label: 'LABELS.NOTIFY_BEFORE_STAFF_CONFIRMATION' },
  ] as const;

  protected selectFile(input: HTMLInputElement): void {
    this.attachments.selectFile([...(input.files ?? [])]);
    // Or the same file could not be picked again after its removal.
    input.value = '';
  }

  /** A file that no viewer shows is downloaded: its link has been given the address by then. */
  protected presentImageViewerModal(event: Event, file: VisitAttachment, index: number): void {
    const props = this.files.fetchImageViewerModalProps(file, index);
    if (!props) return;
    event.preventDefault();
    void this.viewers.presentAdvancedViewerModal({ ...props, name: file.formattedFileName });
  }
}

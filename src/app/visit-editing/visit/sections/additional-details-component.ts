/*
 * Holds the last part of the visit form, with its notes, notification choices and attachments, and
 * hands picked files on to the attachment service.
 */
import { Component, inject } from '@angular/core';
import { FormField } from '@angular/forms/signals';
import { AppConstants } from '../../../core/constants/app-constants';
import { TranslatePipe } from '../../../core/ui/translate-pipe';
import { AttachmentViewer } from '../../../schedule-center';
import { FieldComponent } from '../../../shared-ui/field/field-component';
import { SwitchRowComponent } from '../../../shared-ui/field/switch-row-component';
import { VisitAttachments } from '../services/visit-attachments';
import { VisitStore } from '../services/visit-store';

@Component({
  selector: 'app-additional-details',
  imports: [FieldComponent, FormField, SwitchRowComponent, TranslatePipe],
  templateUrl: './additional-details-component.html',
  styleUrls: ['./section.scss', './additional-details-component.scss'],
})
export class AdditionalDetailsComponent {
  protected readonly attachments = inject(VisitAttachments);
  protected readonly store = inject(VisitStore);
  protected readonly viewer = inject(AttachmentViewer);

  /**
   * `join` without an argument puts commas between, so "pdf" and "png" become ".pdf,.png", the
   * form that a file input's `accept` takes.
   */
  protected readonly accepted = AppConstants.visitScheduleAllowedFileFormats
    .map((extension) => `.${extension}`)
    .join();

  /**
   * The values are texts, as in `confirmationBeforeStaffConfirm`; they become numbers when the
   * payload is built.
   */
  protected readonly notifyChoices = [
    { value: '0', label: 'LABELS.NOTIFY_AFTER_STAFF_CONFIRMATION' },
    { value: '1', label: 'LABELS.NOTIFY_BEFORE_STAFF_CONFIRMATION' },
  ] as const;

  protected selectFile(input: HTMLInputElement): void {
    // Copied into an array first, because clearing the input empties its own list of files.
    this.attachments.selectFile([...(input.files ?? [])]);
    // Or the same file could not be picked again after its removal.
    input.value = '';
  }
}

/*
 * Renders a list of the files held in AttachedFiles, with a picture, a name and a remove button
 * for each, and nothing while there are none. The list is read from filesInMemory(), so this
 * component keeps no copy of its own; removal goes through the same service.
 */
import { Component, inject } from '@angular/core';
import { TranslatePipe } from '../../core/ui/translate-pipe';
import { Draft } from '../composer/draft';
import { AttachedFiles, AttachmentPreview } from './attached-files';

/** The files that wait above the composer's box. */
@Component({
  selector: 'app-attachment-previews',
  imports: [TranslatePipe],
  template: `
    @if (files.filesInMemory().length) {
      <ul>
        @for (file of files.filesInMemory(); track file.id) {
          <li>
            <img alt="" [src]="pictureOf(file)" />
            <span>{{ file.fileName }}</span>
            <button
              type="button"
              [id]="'remove-file-' + $index"
              [attr.aria-label]="'BUTTONS.REMOVE_NAMED' | translate: { name: file.fileName }"
              (click)="remove(file)"
            ></button>
          </li>
        }
      </ul>
    }
  `,
  styleUrl: './attachment-previews.scss',
})
export class AttachmentPreviews {
  private readonly draft = inject(Draft);
  protected readonly files = inject(AttachedFiles);

  protected async remove(file: AttachmentPreview): Promise<void> {
    // Awaited so that the draft goes on only after the removal is done; if it rejects,
    // goOnWriting() is not reached.
    await this.files.removeFileFromArray(file);
    this.draft.goOnWriting();
  }

  protected pictureOf({ ext, data }: AttachmentPreview): string {
    // Only these two values of ext show the file's own data. Others get an icon by name: "pdf"
    // leads to assets/images/doc-types/pdf.png, so each such ext needs an image there.
    const isPicture = ext === 'pngimage' || ext === 'jpgimage';
    if (isPicture) return data ?? 'assets/images/placeholder-image.jpg';
    return `assets/images/doc-types/${ext}.png`;
  }
}

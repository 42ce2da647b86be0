import { Service, inject } from '@angular/core';
import { AppConstants, FileSource } from '../core/constants/app-constants';
import { FileActions } from '../core/files/file-actions';
import { Viewers } from '../shared-ui/viewers/viewers';
import { formattedFileName } from './rules/visit-labels';
import type { VisitAttachment } from './visit.records';

/** Shows a visit's stored file, or leaves the download of it to the tapped link. */
@Service()
export class AttachmentViewer {
  private readonly fileActions = inject(FileActions);
  private readonly viewers = inject(Viewers);

  /** @param index the place in the element id of the file's link */
  presentImageViewerModal(file: VisitAttachment, index: number, tap: Event): void {
    const viewer = this.fileActions.fetchImageViewerModalProps(file, index);
    // Without a viewer the link has just been pointed at the file, and the tap downloads it.
    if (!viewer) return;
    tap.preventDefault();
    const show = (props: typeof viewer) =>
      this.viewers.presentAdvancedViewerModal({ ...props, name: formattedFileName(file) });
    void (viewer.type === AppConstants.documentTypes.pdf
      ? this.fileActions.presentDocument(
          { url: viewer.url, source: FileSource.SCHEDULE_CENTER },
          show,
        )
      : show(viewer));
  }
}

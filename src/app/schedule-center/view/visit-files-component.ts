/*
 * Shows the attachments of a visit as chips with their formatted names, and hands a tapped one to
 * AttachmentViewer together with its position and the click event. The link's href is only "#", so
 * what a tap shows is up to the viewer.
 */
import { Component, inject, input } from '@angular/core';
import { AttachmentViewer } from '../attachment-viewer';
import { formattedFileName } from '../rules/visit-labels';
import type { VisitAttachment } from '../visit.records';

/** A visit's attachments, which a tap shows or downloads. */
@Component({
  selector: 'app-visit-files',
  template: `
    @for (file of files(); track file.name) {
      <span [id]="'attach-uploaded-file-' + $index">
        <a
          href="#"
          [id]="'attach-uploaded-file-link-' + $index"
          (click)="viewer.presentImageViewerModal(file, $index, $event)"
        >
          <span>{{ nameOf(file) }}</span>
        </a>
      </span>
    }
  `,
  styles: `
    @use 'control-styles' as control;
    @use 'line-icon' as *;

    :host {
      display: flex;
      flex-wrap: wrap;
      gap: 8px;
    }
    span {
      overflow: hidden;
      text-overflow: ellipsis;
      white-space: nowrap;
    }
    a {
      display: flex;
      align-items: center;
      gap: 8px;
      min-height: 44px;
      padding: 0 16px 0 12px;
      border-radius: 22px;
      background: var(--vorabel-tint);
      color: var(--ion-color-primary-shade);
      text-decoration: none;

      @include control.focus(-2px);

      &::before {
        @include line-icon('M7 3h7l4 4v14H7zM14 3v4h4');
      }
    }
  `,
})
export class VisitFilesComponent {
  /**
   * The loop knows a file by its name but numbers the ids by position: once the first of two files
   * goes, the second keeps its element while its id changes from 1 to 0.
   */
  readonly files = input.required<readonly VisitAttachment[]>();

  protected readonly viewer = inject(AttachmentViewer);
  /**
   * A member, because the template reaches the members of its class and not the file's imports.
   */
  protected readonly nameOf = formattedFileName;
}

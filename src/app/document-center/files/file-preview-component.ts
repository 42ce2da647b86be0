/*
 * Draws a file as a picture that fills its host's box. A change of `kind` or `file` makes the
 * resource evaluate again, and the template follows its state: a skeleton while the file is read,
 * then the photo, or the icon when there was nothing to read or reading failed.
 */
import { Component, input, resource } from '@angular/core';
import { IonSkeletonText } from '@ionic/angular/ion-skeleton-text';
import { AppConstants } from '../../core/constants/app-constants';
import { readAsDataUrl } from '../../core/helpers/files';

const imageKinds: readonly string[] = AppConstants.checkFileExtensionType;

/** A photo itself, or the icon of the file's kind. The name stands beside it. */
@Component({
  selector: 'app-file-preview',
  imports: [IonSkeletonText],
  template: `
    @if (photo.isLoading()) {
      <ion-skeleton-text [animated]="true" />
    } @else if (photo.hasValue()) {
      <img class="photo" [src]="photo.value()" [alt]="name()" />
    } @else {
      <img src="assets/images/doc-types/{{ kind() }}.png" [alt]="name()" />
    }
  `,
  styles: `
    :host {
      display: block;
      flex: none;
    }

    img,
    ion-skeleton-text {
      display: block;
      width: 100%;
      height: 100%;
      margin: 0;
      border-radius: 8px;
      object-fit: contain;
    }

    .photo {
      object-fit: cover;
    }
  `,
})
export class FilePreviewComponent {
  readonly kind = input.required<string>();
  readonly name = input('');
  /** A file of a folder has none. */
  readonly file = input<File>();

  protected readonly photo = resource({
    // Undefined params keep a resource idle, so the loader runs only with a file of an image kind.
    params: () => (imageKinds.includes(this.kind()) ? this.file() : undefined),
    loader: ({ params }) => readAsDataUrl(params),
  });
}

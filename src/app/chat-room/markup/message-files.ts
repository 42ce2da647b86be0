/*
 * Turns a tap inside a message into opening a picture or fetching a document. chatItemClick finds
 * the element that names an action, reads its URL and picks showPicture or fetchDocument. Markup
 * without a known action does nothing.
 */
import { Service, inject } from '@angular/core';
import { AppConstants, FileSource } from '../../core/constants/app-constants';
import { FileActions } from '../../core/files/file-actions';
import { SharedService } from '../../core/state/shared-service';
import { getFullSizeImageUrl } from '../../message-center';
import { Viewers } from '../../shared-ui/viewers/viewers';
import { storedUrl, withParameter, withToken } from './file-urls';

const { image, pdf } = AppConstants.documentTypes;

/** Opens or downloads the file that was tapped in a message. */
@Service()
export class MessageFiles {
  private readonly fileActions = inject(FileActions);
  private readonly shared = inject(SharedService);
  private readonly viewers = inject(Viewers);

  chatItemClick({ target }: Event): void {
    const tapped = target as Element;
    // Looks at the tapped element and its ancestors first, then inside a surrounding button, whose
    // icon or label may have been hit instead.
    const file =
      tapped.closest('[ng-click]') ?? tapped.closest('button')?.querySelector('[ng-click]');
    if (!file) return;
    // Stored messages name their action as the clients that first wrote them did.
    const action = file.getAttribute('ng-click') ?? '';
    // An empty attribute also falls back to data-viewsrc, which ?? would not do.
    const read = (name: string) => file.getAttribute(name) || file.getAttribute('data-viewsrc');

    if (/show(?:Cmis)?Image/.test(action)) {
      this.showPicture(read('src') ?? '', file.getAttribute('title') ?? undefined);
    } else if (/show(?:Cmis)?PdfOrDocs/.test(action)) {
      const url = storedUrl(read('data-src') ?? '');
      const isPdf = file.getAttribute('data-mediatype') === pdf;
      // Anything but a PDF is requested as one for viewing, so a.doc becomes a.doc?viewType=pdf.
      // Downloads keep their URL unchanged.
      this.fetchDocument(isPdf ? url : withParameter(url, 'viewType', pdf), false);
    } else if (action.includes('showDocumentOptionForMobile')) {
      this.fetchDocument(storedUrl(read('data-src') ?? ''), true);
    }
  }

  private showPicture(thumbnail: string, name: string | undefined): void {
    const url = this.withToken(withParameter(getFullSizeImageUrl(thumbnail), 'viewType', image));
    void this.viewers.presentAdvancedViewerModal({ url, type: image, name });
  }

  /**
   * The request carries the plain URL; only the separate link has the token.
   */
  private fetchDocument(url: string, isDownloadDoc: boolean): void {
    void this.fileActions.presentDocument(
      { url, source: FileSource.CMIS, isDownloadDoc },
      (viewer) => this.viewers.presentAdvancedViewerModal(viewer),
      this.withToken(url),
    );
  }

  /**
   * Without a signed-in user the token is undefined and the URL comes back unchanged.
   */
  private withToken(url: string): string {
    return withToken(url, this.shared.userData()?.authenticationToken);
  }
}

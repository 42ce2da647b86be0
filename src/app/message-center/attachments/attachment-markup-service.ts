import { Service, inject } from '@angular/core';
import { environment } from '../../../environments/environment';
import { AppConstants } from '../../core/constants/app-constants';
import { ServerPaths } from '../../core/constants/server-paths';
import { pathSegment } from '../../core/helpers/path-segment';
import { SharedService } from '../../core/state/shared-service';
import {
  AttachmentTag,
  AttachmentType,
  getFullSizeImageUrl,
  iconPath,
  returnTag,
  returnTagwithUrl,
} from './attachment-markup';
import { FileUploadService, unknownMimeType } from './file-upload-service';
import { thumbnailOf } from './thumbnail';

const folders = new Map([
  ['image', 'image/thumb_180x116'],
  ['pdf', 'pdf'],
  ['video', 'video'],
  ['audio', 'audio'],
]);

/** Builds the markup by which a file travels inside a message. */
@Service()
export class AttachmentMarkupService {
  private readonly fileUploadService = inject(FileUploadService);
  private readonly shared = inject(SharedService);

  readonly getFullSizeImageUrl = getFullSizeImageUrl;

  /** Where a file lies that the signed-in user has uploaded. */
  constructFileUrl(documentType: string, storedName: string): string {
    const owner = pathSegment(this.shared.userData()?.userId ?? '');
    const path = `${owner}/${folders.get(documentType) ?? 'document'}/${pathSegment(storedName)}`;
    return environment.apiServer + ServerPaths.writableFilePath + path;
  }

  getMimeTypeFromView(view: string, fileName: string): string {
    if (view === 'pdf') return 'application/pdf';
    const isKnown = ['image', 'document', 'audio', 'video'].includes(view);
    return isKnown ? this.fileUploadService.getMimeTypeFromFileName(fileName) : unknownMimeType;
  }

  /** The tag of an uploaded file. A file of no other kind is a document, so that none is left out. */
  fileFormatTypeTofileTag(url: string, fileName: string, mimeType: string): AttachmentTag {
    const mime = mimeType.toLowerCase();
    const type = this.typeOf(mime);
    const name = fileName.replace(/@call--.*?(\.[^.]*)?$/, '$1');
    return returnTagwithUrl(type, url, type === 'audio' ? mime : name);
  }

  /** How a file shows while it is uploaded. A picture that can't be read gets an icon too. */
  async previewTag(file: File): Promise<string> {
    const type = this.typeOf(file.type);
    const picture = type === 'image' && (await thumbnailOf(file).catch(() => undefined));
    if (picture) return returnTag(picture, 'image');
    const { doc, pdf } = AppConstants.assetRelativePath;
    return returnTag(iconPath, 'document', type === 'pdf' ? pdf : doc);
  }

  /** A copy of the request that carries the attachments. */
  sendMessageWithAttachment<Request extends object>(
    attachmentStr: string,
    request: Request,
    kind: 'broadcast' | 'masked',
  ): Request {
    if (kind === 'broadcast') return { ...request, attachmentStr };
    const { maskedMessage } = request as { maskedMessage?: object };
    return { ...request, maskedMessage: { ...maskedMessage, attachmentStr }, createdBy: undefined };
  }

  private typeOf(mime: string): AttachmentType {
    if (this.fileUploadService.isImageFile(mime)) return 'image';
    if (this.fileUploadService.isVideoFile(mime)) return 'video';
    if (this.fileUploadService.isAudioFile(mime)) return 'audio';
    return this.fileUploadService.isPdfFile(mime) ? 'pdf' : 'document';
  }
}

// The markup of attachments is stored in messages and read by every client, older ones too: its
// elements, attributes and even its blanks stay as they are.
import { environment } from '../../../environments/environment';
import { AppConstants } from '../../core/constants/app-constants';
import { escapeHtml } from '../../core/helpers/escape-html';

export type AttachmentType = 'image' | 'video' | 'audio' | 'document' | 'pdf';

export interface AttachmentTag {
  type: AttachmentType;
  /** The picture, player or icon. */
  message: string;
  downloadIcon: string;
  /** Of a video's thumbnail. */
  fileName?: string;
}

export const iconPath = `${environment.apiServer}/webapp/www/img/`;

/** @param title the file's name; for audio its MIME type */
export function returnTagwithUrl(type: AttachmentType, url: string, title: string): AttachmentTag {
  const tag = { type, message: mediaTag(type, url, title), downloadIcon: downloadIcon(type, url) };
  if (type !== 'video') return tag;
  const [baseName] = url.slice(url.lastIndexOf('/') + 1).split('.');
  return { ...tag, fileName: `videothumb ${baseName}.jpg` };
}

/** What a file looks like before it is uploaded: the picture itself, or an icon below `source`. */
export function returnTag(source: string, kind: AttachmentType, icon = ''): string {
  return kind === 'image'
    ? `<img title='Image' src='${escapeHtml(source)}'/>`
    : `<img title='Image' class='file-thumbnail' src='${escapeHtml(source + icon)}.png' />`;
}

/**
 * A message with files. Other clients split the text at its breaks, so their places and the blanks
 * stay as they are.
 */
export function attachmentText(fileTags: readonly string[], comment: string): string {
  const { attachmentStartTag, attachmentEndTag } = AppConstants;
  const files = fileTags.map((tag) => AppConstants.break + tag).join('');
  const words = comment && ` ${comment} `;
  return `${files} ${AppConstants.break} ${attachmentStartTag}${words}${attachmentEndTag}`;
}

/** What was written to the files, or the whole text of a message without any. */
export function commentOf(markup: string): string {
  return markup.split(AppConstants.attachmentStartTag).at(-1)!;
}

export function getFullSizeImageUrl(url: string): string {
  return url.replace('/thumb_180x116/', '/');
}

function mediaTag(type: AttachmentType, address: string, name: string): string {
  const url = escapeHtml(address);
  const title = escapeHtml(name.replaceAll("'", ''));
  const icon = (kind: 'doc' | 'pdf') => `${iconPath}${AppConstants.assetRelativePath[kind]}.png`;
  switch (type) {
    case 'image':
      return `<img data-mediaType='image' src='${url}' ng-click='showCmisImage($event)' title= '${title}' class='image-download-max-width' ng-src='${url}'/>`;
    case 'audio':
      return `<audio controls> <source src='${url}' type='${title}' > <i class= 'ion-headphone'> </i> Audio </audio>`;
    case 'video': {
      // Its values stand without quotes, so a blank would begin another attribute.
      const bare = url.replace(/\s/g, (blank) => encodeURIComponent(blank));
      const thumbnail = `${bare}${address.includes('?') ? '&amp;' : '?'}type=thumbnail`;
      return `<img data-mediaType= video data-src= ${bare} src= ${thumbnail} />`;
    }
    case 'pdf':
      return `<img data-mediaType='pdf' data-cmisFile='true' data-src='${url}'\n        ng-click='showPdfOrDocs($event)' title='${title}' class='file-thumbnail' src='${icon('pdf')}'/>\n        `;
    case 'document':
      return `<img data-mediaType='document' data-src='${url}' ng-click='showPdfOrDocs($event)'\n    title='${title}' class='file-thumbnail' src='${icon('doc')}' />`;
  }
}

function downloadIcon(type: AttachmentType, url: string): string {
  const source = escapeHtml(encodeURIComponent(url));
  return `<span class="show-download-options"><ion-icon name="cloud-download" ng-click="showDocumentOptionForMobile($event)" data-src='${source}' data-mediatype='${type}'></ion-icon></span>`;
}

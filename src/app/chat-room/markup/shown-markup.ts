import { find } from 'linkifyjs';
import { hasMarkup } from '../../core/helpers/escape-html';
import { sanitiseMarkup } from '../../core/ui/sanitise-markup';
import { getFullSizeImageUrl } from '../../message-center';
import { unicodeConvert } from '../../shared-ui/pipes/unicode-convert-pipe';
import { storedUrl, withToken } from './file-urls';

export interface MarkupReader {
  userId: number;
  token?: string;
  /** The names of a file's two controls, for screen readers. */
  labels: { open(name: string): string; download(name: string): string };
}

/** Only what people mean as a link: "2.5mg.so" is a dose, whatever domains there are. */
const linkStart = /^(?:https?:\/\/|www\.)/i;

/**
 * A message's stored markup as its reader sees it: decoded, cleaned, with links, controls for its
 * files, the token where the server needs it, and the reader's own mentions marked.
 */
export function shownMarkup(stored: string, reader: MarkupReader): DocumentFragment {
  // A template's content is inert: no picture is fetched before its URL is final.
  const template = document.createElement('template');
  const { content } = template;
  const decoded = unicodeConvert(stored);
  if (hasMarkup(decoded)) {
    template.innerHTML = sanitiseMarkup(decoded);
    showDownloadIcon(content, reader);
    addAuthTokenInImageTag(content, reader.token);
    addActiveMention(content, reader.userId);
  } else {
    content.append(decoded);
  }
  addLinks(content);
  return content;
}

/** The link search and the cleaner build their tables at the first use, which takes a while. */
export function prepareMarkup(): void {
  shownMarkup('<b>www.a.org</b>', { userId: 0, labels: { open: String, download: String } });
}

/** Wraps each file with its name and a download control, both within the keyboard's reach. */
function showDownloadIcon(content: DocumentFragment, { labels }: MarkupReader): void {
  const make = <Tag extends keyof HTMLElementTagNameMap>(tag: Tag, className: string) =>
    Object.assign(content.ownerDocument.createElement(tag), { className });

  for (const file of content.querySelectorAll('img[ng-click], img[data-mediatype]')) {
    const kind = file.getAttribute('data-mediatype') ?? '';
    const name = file.getAttribute('title') ?? '';
    const isPicture = kind === 'image';
    const url = isPicture
      ? getFullSizeImageUrl(file.getAttribute('src') ?? '')
      : (file.getAttribute('data-src') ?? file.getAttribute('data-viewsrc') ?? '');
    if (file.nextElementSibling?.matches('.show-download-options'))
      file.nextElementSibling.remove();
    file.setAttribute('alt', '');

    const box = make('span', isPicture ? 'attachment picture' : 'attachment');
    file.replaceWith(box);
    const opens = file.hasAttribute('ng-click');
    const open = make(opens ? 'button' : 'span', 'open-file');
    if (opens) open.setAttribute('aria-label', labels.open(name));
    open.append(file, isPicture ? '' : name);

    const icon = content.ownerDocument.createElement('ion-icon');
    icon.setAttribute('name', 'cloud-download');
    icon.setAttribute('aria-hidden', 'true');
    icon.setAttribute('ng-click', 'showDocumentOptionForMobile($event)');
    icon.setAttribute('data-src', encodeURIComponent(storedUrl(url)));
    icon.setAttribute('data-mediatype', kind);
    const download = make('button', 'show-download-options');
    download.setAttribute('aria-label', labels.download(name));
    download.append(icon);
    box.append(open, download);
  }
}

function addAuthTokenInImageTag(content: DocumentFragment, token: string | undefined): void {
  const media = 'img[data-mediatype="image" i], img[data-mediatype="video" i], audio, source';
  for (const element of content.querySelectorAll(media)) {
    const url = element.getAttribute('src');
    if (url) element.setAttribute('src', withToken(url, token));
  }
}

function addActiveMention(content: DocumentFragment, userId: number): void {
  for (const mention of content.querySelectorAll('.mention')) {
    mention.classList.toggle('active', Number(mention.getAttribute('attr.data-target')) === userId);
  }
}

function addLinks(content: DocumentFragment): void {
  const texts: Text[] = [];
  const walker = content.ownerDocument.createTreeWalker(content, NodeFilter.SHOW_TEXT);
  while (walker.nextNode()) texts.push(walker.currentNode as Text);

  for (const text of texts) {
    // Most messages hold no link.
    if (!/@|:\/\/|www\./i.test(text.data)) continue;
    if (text.parentElement?.closest('a, button, .mention')) continue;
    const links = find(text.data, { defaultProtocol: 'https' }).filter(
      ({ type, value }) => type === 'email' || linkStart.test(value),
    );
    for (const { start, end, href } of links.reverse()) {
      text.splitText(end);
      const shown = text.splitText(start);
      const link = Object.assign(content.ownerDocument.createElement('a'), { href });
      shown.replaceWith(link);
      link.append(shown);
    }
  }
  for (const link of content.querySelectorAll('a[href], area[href]')) {
    link.setAttribute('target', '_blank');
    link.setAttribute('rel', 'noopener noreferrer');
  }
}

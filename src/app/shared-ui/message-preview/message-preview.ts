import { sanitiseMarkup } from '../../core/ui/sanitise-markup';

/** Of a message with several files, the first kind in this list counts. */
const mediaKinds = [
  {
    selector: 'img[data-mediatype="image" i], img[src]:not([data-mediatype], [data-src])',
    icon: 'image-sharp',
    label: 'PREVIEW.IMAGE',
  },
  {
    selector: 'img[data-mediatype="video" i], video',
    icon: 'videocam-sharp',
    label: 'PREVIEW.VIDEO',
  },
  { selector: 'img[data-mediatype="pdf" i]', icon: 'document-sharp', label: 'PREVIEW.PDF' },
  {
    selector: 'img[data-mediatype="excel" i]',
    icon: 'document-text-sharp',
    label: 'PREVIEW.EXCEL',
  },
  {
    selector: 'img[data-mediatype], img[data-src]',
    icon: 'document-text-sharp',
    label: 'PREVIEW.DOCUMENT',
  },
  { selector: 'audio', icon: 'document-sharp', label: 'PREVIEW.AUDIO' },
];

export type MessagePreview = { icon: string; label: string } | { content: DocumentFragment };

/** The kind of file that a message carries, or else the message itself, made to fit one line. */
export function previewOf(message: string): MessagePreview {
  // Nothing in a template loads, so a list of previews fetches no attachment.
  const template = document.createElement('template');
  template.innerHTML = sanitiseMarkup(message);
  const { content } = template;
  const all = (selector: string) => content.querySelectorAll(selector);

  // What a reply quotes is not what it says.
  all('.callout-content').forEach((quote) => quote.remove());
  const media = mediaKinds.find(({ selector }) => content.querySelector(selector));
  if (media) return { icon: media.icon, label: media.label };

  all('br, hr').forEach((lineBreak) => lineBreak.replaceWith(' '));
  all('p, div, li').forEach((block) => {
    block.prepend(' ');
    block.append(' ');
  });
  // The row around a preview is the control; and its type is the list's, not the sender's.
  all('button, input, select, textarea').forEach((control) => control.remove());
  all('*').forEach((element) =>
    ['href', 'tabindex', 'style', 'id'].forEach((name) => element.removeAttribute(name)),
  );
  return { content };
}

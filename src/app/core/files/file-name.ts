import { AppConstants, FileSource } from '../constants/app-constants';
import { decodeOrKeep, decodePercent } from '../helpers/decode-percent';

/** What is known of a fetched file before its name is. */
export interface FileOrigin {
  url: string;
  source?: FileSource;
  /** The headers "Content-Disposition" and "Content-Type"; null where the server sent none. */
  disposition: string | null;
  contentType: string | null;
}

const unnamed = 'document';
/** The servers put the number of a call between a document's name and its extension. */
const callMark = '@call--';

/** The name under which a file is saved, free of everything that could lead out of its folder. */
export function chooseFileName({ url, source, disposition, contentType }: FileOrigin): string {
  const ofLink = nameInLink(url, source);
  const isTold = disposition !== null && source !== FileSource.SCHEDULE_CENTER;
  const names = isTold
    ? [
        extendedName(disposition),
        plainName(disposition, 'filename'),
        plainName(contentType, 'name'),
      ]
    : [];
  const name = [...names, ofLink].map(cleanFileName).find(Boolean);
  return withoutCall(name ?? `${unnamed}.${AppConstants.documentTypes.pdf}`);
}

/** The last segment alone, without what phones refuse in names; empty when nothing usable is left. */
export function cleanFileName(name: string): string {
  const last = name.trim().split(/[\\/]/).at(-1) ?? '';
  const clean = last.replace(/[\p{Cc}<>:"|?*]/gu, '_').trim();
  return /^\.*$/.test(clean) ? '' : clean;
}

function nameInLink(url: string, source: FileSource | undefined): string {
  if (source === FileSource.CMIS) {
    const id = lastSegment(url.split('.json')[0]);
    return id && `${id}.${AppConstants.documentTypes.pdf}`;
  }
  // Uploads are stored under a prefix of fixed length.
  const stored = lastSegment(url);
  return stored.slice(AppConstants.uploadedVisitFileNameDefaultSubstringLength) || stored;
}

function lastSegment(url: string): string {
  const segment = url.split('/').at(-1) ?? '';
  return decodeOrKeep(segment.split(/[?#]/)[0]);
}

/** `filename*=UTF-8''Plan%20A.pdf`, in quotes or not. */
function extendedName(disposition: string): string {
  const [, charset, text] = /filename\*\s*=\s*"?([\w-]+)'[^']*'([^;]*)/i.exec(disposition) ?? [];
  if (!text) return '';
  const name = unquote(text);
  return charset.toLowerCase() === 'utf-8' ? decodeOrKeep(name) : decodePercent(name);
}

/** `filename="Plan A.pdf"`; some servers encode it too, or send the bytes of UTF-8 as they are. */
function plainName(header: string | null, parameter: string): string {
  const pattern = new RegExp(`(?:^|;)\\s*${parameter}\\s*=\\s*("(?:[^"\\\\]|\\\\.)*"|[^;]*)`, 'i');
  const [, value = ''] = pattern.exec(header ?? '') ?? [];
  return decodeOrKeep(readUtf8(unquote(value).replace(/\\(["\\])/g, '$1')));
}

function unquote(text: string): string {
  return text
    .trim()
    .replace(/^["']|["']$/g, '')
    .trim();
}

/** Browsers give a header's bytes as one character each. */
function readUtf8(text: string): string {
  const codes = Array.from(text, (character) => character.codePointAt(0)!);
  if (codes.some((code) => code > 255)) return text;
  try {
    return new TextDecoder('utf-8', { fatal: true }).decode(Uint8Array.from(codes));
  } catch {
    return text;
  }
}

function withoutCall(name: string): string {
  const at = name.indexOf(callMark);
  if (at < 0) return name;
  const [extension = ''] = /\.[^.]*$/.exec(name.slice(at)) ?? [];
  return (name.slice(0, at) || unnamed) + extension;
}

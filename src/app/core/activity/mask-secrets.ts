// Reports to the activity log quote requests, addresses and failures. The values of these names must
// not leave the device that way.
const NAMES = [
  'password',
  'oldPassword',
  'newPassword',
  'currentPassword',
  'confirmPassword',
  'accessKey',
  'otp',
  'sessionId',
  'sessionToken',
  'token',
  'applessFileToken',
  'filetoken',
  'authenticationToken',
  'id_token',
  'code',
].join('|');

const MASK = '***';

// JSON inside a JSON text has backslashes before its quotes: one at the first level, then three …
const JSON_MEMBER = new RegExp(String.raw`(\\*)"(?:${NAMES})\1"\s*:[\s+]*`, 'gi');

// In a JSON text, a name may follow an escaped line break or "&".
const PAIR = new RegExp(
  String.raw`(^|[^\w-]|\\[nrt]|\\u[\da-f]{4})(${NAMES})=(?:[^&\s"\\]|\\(?!\\*"))+`,
  'gi',
);

const ENCODED_PART = /[^\s"\\&=<>]+/g;

/** Where the text whose content starts here ends, its closing quote included. */
function endOfText(text: string, start: number, backslashes: number): number {
  for (let quote = text.indexOf('"', start); quote >= 0; quote = text.indexOf('"', quote + 1)) {
    let before = 0;
    while (quote - before > start && text[quote - before - 1] === '\\') before += 1;
    // Quotes that belong to the content carry more backslashes than the one that ends it.
    if (before % (2 * backslashes + 2) === backslashes) return quote + 1;
  }
  return text.length;
}

/** Where the JSON value ends that starts here; a value that is cut off ends with the text. */
function endOfValue(text: string, start: number, backslashes: number): number {
  const quote = '\\'.repeat(backslashes) + '"';
  if (text.startsWith(quote, start)) return endOfText(text, start + quote.length, backslashes);
  if (!/[[{]/.test(text.charAt(start))) {
    const length = text.slice(start).search(/[\s,}\]"\\&]/);
    return length < 0 ? text.length : start + length;
  }
  let depth = 0;
  let at = start;
  while (at < text.length) {
    if (text.startsWith(quote, at)) {
      at = endOfText(text, at + quote.length, backslashes);
      continue;
    }
    if (/[[{]/.test(text[at])) depth += 1;
    if (/[\]}]/.test(text[at])) depth -= 1;
    at += 1;
    if (depth === 0) break;
  }
  return at;
}

function maskJsonMembers(text: string): string {
  let masked = '';
  let done = 0;
  for (const match of text.matchAll(JSON_MEMBER)) {
    // A name within a value that is masked already.
    if (match.index < done) continue;
    const start = match.index + match[0].length;
    const quote = match[1] + '"';
    masked += text.slice(done, start) + quote + MASK + quote;
    done = endOfValue(text, start, match[1].length);
  }
  return masked + text.slice(done);
}

/** Form text and addresses carry JSON and other addresses percent-encoded. */
function maskEncodedPart(part: string): string {
  if (!/%[\da-f]{2}/i.test(part)) return part;
  try {
    const decoded = decodeURIComponent(part);
    const masked = maskText(decoded);
    return masked === decoded ? part : encodeURIComponent(masked);
  } catch {
    return part;
  }
}

function maskText(text: string): string {
  return maskJsonMembers(text).replace(PAIR, `$1$2=${MASK}`).replace(ENCODED_PART, maskEncodedPart);
}

/**
 * Hides secrets in a text of any kind (JSON, form text, an address, a message that quotes them) or
 * in a record, of which it gives a masked copy.
 */
export function maskSecrets<T>(value: T): T {
  if (typeof value === 'string') return maskText(value) as T;
  if (typeof value !== 'object' || value === null) return value;
  return JSON.parse(maskText(JSON.stringify(value))) as T;
}

import { dateConstants } from '../constants/date-constants';
import { fileConstants } from '../constants/file-constants';
import { formatDate } from '../helpers/dates';

export interface DocFilenameRequest {
  resultDocument: {
    /** Without a `document`, the part of `text` behind its first hyphen names the document. */
    displayText: { text: string; document?: string | null };
    /** The pattern of the name, such as "{tagName}-{documentName}-{date}". */
    type: { fileSavingFormatText: string };
  };
  typeName: string;
  associatePatient: { firstName: string; lastName: string };
  /** The patient's id in the outside system. */
  esi: string;
}

/** The name under which a document is filed in the filing center. */
export function setDocFilename(request: DocFilenameRequest, now = new Date()): string {
  const { resultDocument, typeName, associatePatient, esi } = request;
  const { text, document } = resultDocument.displayText;
  const values = new Map([
    ['tagName', typeName],
    ['documentName', document ? document.replace(/\.[^/.]+$/, '') : (text.split('-')[1] ?? text)],
    ['date', formatDate(now, dateConstants.dateFormat.mmddyy)],
    ['firstName', associatePatient.firstName],
    ['lastName', associatePatient.lastName],
    ['ESI', esi],
  ]);
  // In one pass, so that a value that looks like a placeholder stays as it is.
  const name = resultDocument.type.fileSavingFormatText.replace(
    /\{(\w+)\}/g,
    (placeholder, key: string) => {
      const value = values.get(key) ?? placeholder;
      values.delete(key);
      // A slash would lead into another folder.
      return value.replace(/[/\\]/g, '-');
    },
  );
  return `${name}-${now.getTime()}.${fileConstants.documentTypes.pdf}`
    .replace('--', '-')
    .replace('-.', '.')
    .replace(/^-/, '');
}

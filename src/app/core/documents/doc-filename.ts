import { dateConstants } from '../constants/date-constants';
import { fileConstants } from '../constants/file-constants';
import { formatDate } from '../helpers/dates';
import { fillNameFormat } from './name-format';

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
  const values = Object.entries({
    tagName: typeName,
    documentName: document ? document.replace(/\.[^/.]+$/, '') : (text.split('-')[1] ?? text),
    date: formatDate(now, dateConstants.dateFormat.mmddyy),
    firstName: associatePatient.firstName,
    lastName: associatePatient.lastName,
    ESI: esi,
  });
  const name = fillNameFormat(
    resultDocument.type.fileSavingFormatText,
    // A slash would lead into another folder.
    Object.fromEntries(values.map(([key, value]) => [key, value.replace(/[/\\]/g, '-')])),
  );
  return `${name}-${now.getTime()}.${fileConstants.documentTypes.pdf}`
    .replace('--', '-')
    .replace('-.', '.')
    .replace(/^-/, '');
}

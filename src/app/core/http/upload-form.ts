import { isPresent } from '../helpers/blank';
import { UploadOptions } from './http-request-options';

/** A chosen file, or a record with the file in `e` and the id of the message that carries it. */
export type UploadEntry = File | { e: Blob; name?: string; id?: string | number };

/** `payload` of a document upload; `field` of the options says which of the sources is sent. */
export interface DocumentUpload {
  /** Files, or the address of a document in the filing center. */
  documentFile?: UploadEntry | readonly UploadEntry[] | string;
  fileId?: string | number;
  sendDocumentStatus?: string | number | boolean;
  /** JSON text: what the server does with the document once it has it. */
  argsForGql?: string;
}

/** The multipart body of an upload, its parts in the order in which the servers read them. */
export function buildUploadForm(options: UploadOptions): FormData {
  const form = new FormData();
  if (options.multiple) {
    appendFiles(form, options);
  } else if (options.page === 'docUpload') {
    appendDocument(form, options);
  } else {
    appendFile(form, options.field ?? '', (options.payload as ArrayLike<UploadEntry>)[0]);
  }
  return form;
}

function appendFiles(form: FormData, { payload, field = '', id, page }: UploadOptions): void {
  for (const entry of Array.from(payload as ArrayLike<UploadEntry>)) {
    appendFile(form, field, entry);
    if (isPresent(id)) form.append('user', String(id));
    if (page === 'chat') form.append('uniqueIds[]', text('id' in entry ? entry.id : undefined));
  }
}

function appendDocument(form: FormData, { payload, field, id, socketId }: UploadOptions): void {
  const upload = payload as DocumentUpload;
  if (isPresent(id)) form.append('user', String(id));
  form.append('client', text(socketId));
  if (field === 'file') {
    const files = [upload.documentFile].flat() as UploadEntry[];
    for (const file of files) appendFile(form, 'file[]', file);
  } else if (field === 'url') {
    form.append('url', text(upload.documentFile));
  } else if (field === 'fileId') {
    form.append('fileId', text(upload.fileId));
  }
  form.append('sendDocumentStatus', text(upload.sendDocumentStatus));
  form.append('argsForGql', text(upload.argsForGql));
}

function appendFile(form: FormData, field: string, entry: UploadEntry): void {
  const file = 'e' in entry ? entry.e : entry;
  const name = file instanceof File ? file.name : entry.name;
  if (name) form.append(field, file, name);
  else form.append(field, file);
}

/** A form would carry a missing value as the word "undefined". */
function text(value: unknown): string {
  return String(value ?? '');
}

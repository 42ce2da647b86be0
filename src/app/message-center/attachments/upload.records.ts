/** The server's word on one file of an upload; they come in the order of the files. */
export interface ChatFileUploadResult {
  success?: boolean;
  id?: string;
  /** The stored name, or why the file was refused. */
  msg?: string;
  /** A value of `documentTypes`. */
  view?: string;
  fileViewAPI?: string;
}

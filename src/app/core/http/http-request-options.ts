import type { HttpContext } from '@angular/common/http';
import { ApiBaseType } from '../constants/enumerations';

export type QueryValue = string | number | boolean;

/** Query parameters; a list becomes one parameter an element, a missing value none. */
export type QueryParams = Readonly<
  Record<string, QueryValue | readonly QueryValue[] | null | undefined>
>;

/** One call of `HttpService`. A method ignores the fields that it has no use for. */
export interface HttpRequestOptions {
  /** Path on the chosen server, or a full address with `isExternalLink`. */
  endpoint?: string;
  payload?: unknown;
  extraParams?: QueryParams;
  /** Send the stored session token; true unless the method says otherwise. */
  hasAuthToken?: boolean;
  /** `doPost`: send the Okta access token while there is no session token. */
  hasOktaAuthToken?: boolean;
  /**
   * The user waits for the answer, under the busy overlay, and may give it up. True unless the method
   * goes by what the request does, as `doPut`, `doPostByUrl` and posts to other servers do.
   */
  loader?: boolean;
  /** Version segment of the main API, `AppConstants.apiVersions`. */
  version?: string;
  useBaseAs?: ApiBaseType;
  contentType?: 'json' | 'form';
  /** `doPost`: send the payload as URL-encoded form text. */
  parseToString?: boolean;
  /** `doGet`, `doPost`: hand failures over as the server sent them, without message or report. */
  skipErrorHandling?: boolean;
  /** What the interceptors should know. */
  context?: HttpContext;
  /** `doPost`: further request headers. */
  headers?: Readonly<Record<string, string>>;
  responseType?: 'text' | 'blob';
  /** `doFetchFile`, `doFetchFileBuffer`: `endpoint` is a full address. */
  isExternalLink?: boolean;
  /** `doFetchFileBuffer`: the token to send. */
  authToken?: string;
  /** `doPostByUrl`: the full address. */
  apiUrl?: string;
  /** `doPostByUrl`: "string" sends the payload as URL-encoded form text. */
  type?: 'json' | 'string';
}

/** What `fileUpload` sends besides the files; see `buildUploadForm`. */
export interface UploadOptions extends HttpRequestOptions {
  /** Name of the file part; a document upload chooses with it what it sends. */
  field?: string;
  /** The user whose files these are. */
  id?: string | number;
  /** The calling feature. */
  page?: 'chat' | 'message' | 'docUpload' | 'support' | 'profile';
  /** `payload` is a list of files. */
  multiple?: boolean;
  /** Document upload: the id by which the socket server knows this client. */
  socketId?: string;
}

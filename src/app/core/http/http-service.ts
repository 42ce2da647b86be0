/*
 * Turns a record of options into an `HttpClient` call: it picks the server, builds the headers and
 * parameters, and encodes the body where asked. The public methods differ in their defaults and in
 * which options they heed, and share the helpers for address, token, overlay mark and parameters.
 * Nothing is sent until the caller subscribes. The token is read from storage when the method is
 * called, not on subscribing, so an Observable that is kept and subscribed to again carries the
 * token of the earlier moment.
 */
import { HttpClient, HttpContext, HttpHeaders, HttpResponse } from '@angular/common/http';
import { Service, inject } from '@angular/core';
import { Observable } from 'rxjs';
import { environment } from '../../../environments/environment';
import { AppIdentity } from '../config/app-identity';
import { appVersion } from '../config/local-config';
import { StartEndpoints } from '../constants/start-endpoints';
import { StartConstants } from '../constants/start-constants';
import { ApiBaseType } from '../constants/enumerations';
import { storageKeys } from '../constants/storage-keys';
import { PlatformInfo } from '../device/platform-info';
import { parseJson } from '../helpers/json';
import { getStorageItem } from '../storage/web-storage';
import { isCoreServiceUrl } from './url-kinds';
import { toFormText } from './form-text';
import { HttpRequestOptions, QueryParams, QueryValue, UploadOptions } from './http-request-options';
import { buildUploadForm } from './upload-form';

const json = 'application/json';

/** The token travels in a header; the servers must never see a cookie of the browser. */
const credentials = 'omit';

/**
 * Every REST call of the app. The headers "Token-type", "loader" and "skipErrorHandling" tell the
 * interceptor what to do with a request; it removes them before the request leaves.
 */
@Service()
export class HttpService {
  private readonly http = inject(HttpClient);

  /** Sent with nearly every call, so that the servers know which build asks. */
  readonly paramsObj = {
    platform: inject(PlatformInfo).platformValue,
    cache: '1688714347102',
    version: appVersion,
    bundleIdentifier: AppIdentity.bundleIdentifier,
  } as const;

  /** Root of uploads, which know only the first API version. */
  readonly apiRoot = environment.apiBase;

  /** With `useBaseAs` "forms" the answer is text. */
  doGet<T = unknown>(options: HttpRequestOptions): Observable<T> {
    const { endpoint = '', extraParams, hasAuthToken = true, loader = true } = options;
    const base = options.useBaseAs ?? ApiBaseType.DEFAULT;
    if (base === ApiBaseType.DEFAULT) {
      // Spreading `false` adds nothing, so `hasAuthToken: false` drops the content type and
      // "Token-type" along with the token. With `loader: false` as well, only `loader: '0'` is
      // left.
      return this.http.get<T>(this.address(options), {
        headers: {
          ...(hasAuthToken && {
            'Authentication-Token': this.token(),
            'Content-Type': json,
            'Token-type': 'Authentication-Token',
          }),
          ...overlayMark(loader),
          ...(options.skipErrorHandling && { skipErrorHandling: '1' }),
        },
        params: query(this.paramsObj, extraParams),
        context: options.context,
        credentials,
      });
    }
    // From here on for the other servers: they get the caller's parameters without those of
    // `paramsObj`, and `hasAuthToken`, `loader` and `skipErrorHandling` have no effect.
    const params = query(extraParams);
    if (base === ApiBaseType.FORMS) {
      // The replacement is a function so that the endpoint goes in as it is. As a plain string, a
      // `$&` in it would be read as a replacement pattern.
      const path = StartEndpoints.offlineForms.replaceAll('{endpoint}', () => endpoint);
      const headers = {
        'Authentication-Token': this.token(),
        'Content-Type': 'text/html',
        'Token-type': 'Authentication-Token',
        Accept: json,
        loader: '1',
      };
      // The text is not parsed. The cast only lets it through the generic signature, so a caller
      // should choose `string` for `T`.
      return this.http.get(environment.machFormUrl + path, {
        headers,
        params,
        credentials,
        responseType: 'text',
      }) as Observable<T>;
    }
    // Both visits servers: `address` tells them apart, and the headers are the same for the two.
    return this.http.get<T>(this.address(options), {
      headers: {
        Authorization: this.token(),
        'Content-Type': json,
        'Token-type': 'Authorization',
        Accept: json,
        loader: '1',
      },
      params,
      context: options.context,
      credentials,
    });
  }

  /**
   * TypeScript takes the first overload that fits, so the two narrow ones have to stand before the
   * general one, which would accept their options too.
   */
  doPost(options: HttpRequestOptions & { responseType: 'text' }): Observable<string>;
  doPost(options: HttpRequestOptions & { responseType: 'blob' }): Observable<HttpResponse<Blob>>;
  doPost<T = unknown>(options: HttpRequestOptions): Observable<T>;
  doPost(options: HttpRequestOptions): Observable<unknown> {
    const { payload, extraParams, parseToString, responseType } = options;
    const url = this.address(options);
    // A text goes out as it is; an object is left to `HttpClient`, which writes it as JSON.
    const body = parseToString ? toFormText(payload) : payload;
    // `paramsObj` comes last, so a caller can add parameters but not replace the common ones;
    // `doGet` has it the other way round. Without `as const`, `credentials` would widen to
    // `string`, which `HttpClient` does not accept.
    const common = {
      headers: this.postHeaders(options),
      params: query(extraParams, this.paramsObj),
      context: options.context,
      credentials,
    } as const;
    // `HttpClient` chooses its return type by the literal `responseType`, hence one call for each
    // kind instead of one with a variable.
    if (responseType === 'text') {
      return this.http.post(url, body, { ...common, responseType });
    }
    // Hands over the whole response, so that callers can read status and headers besides the
    // bytes.
    if (responseType === 'blob') {
      return this.http.post(url, body, { ...common, responseType, observe: 'response' });
    }
    return this.http.post(url, body, common);
  }

  /**
   * Sends no query parameters, neither the common ones nor `extraParams`. Without a payload the
   * body is an empty object.
   */
  doPut<T = unknown>(options: HttpRequestOptions): Observable<T> {
    const { endpoint = '', payload = {}, useBaseAs } = options;
    const visits = useBaseAs === ApiBaseType.VISIT_SCHEDULE;
    // Used twice below: as the name of the header that holds the token and as the value of
    // "Token-type", so the two can't drift apart.
    const tokenHeader = visits ? 'Authorization' : 'Authentication-Token';
    return this.http.put<T>(this.address(options), payload, {
      headers: {
        'Content-type': json,
        ...((visits || isCoreServiceUrl(endpoint)) && { Accept: json }),
        [tokenHeader]: this.token(),
        'Token-type': tokenHeader,
        ...overlayMark(options.loader),
      },
      context: options.context,
      credentials,
    });
  }

  /**
   * Builds its address with `mainApi`, so `useBaseAs` and the look of the endpoint don't matter
   * here. The payload travels as the body of the DELETE.
   */
  doDelete<T = unknown>(options: HttpRequestOptions): Observable<T> {
    const { payload, extraParams, hasAuthToken = true, loader = true } = options;
    const isJson = (options.contentType ?? 'json') === 'json';
    return this.http.delete<T>(mainApi(options), {
      headers: {
        'Content-Type': isJson ? json : 'application/x-www-form-urlencoded',
        ...(hasAuthToken && this.storedToken()),
        ...(hasAuthToken && { 'Token-type': 'Authentication-Token' }),
        ...overlayMark(loader),
      },
      params: query(extraParams, this.paramsObj),
      body: payload,
      context: options.context,
      credentials,
    });
  }

  /** Posts to a full address. `withAppToken` sends the session token in the app's own header too. */
  doPostByUrl<T = unknown>(options: HttpRequestOptions, withAppToken = false): Observable<T> {
    // `hasAuthToken` has no default here, unlike in most methods: a full address may lead to any
    // server, so the token goes along only when a caller asks for it.
    const { apiUrl = '', payload, hasAuthToken, type } = options;
    return this.http.post<T>(apiUrl, type === 'string' ? toFormText(payload) : payload, {
      headers: {
        ...(hasAuthToken && {
          Authorization: `Session ${this.token()}`,
          'Token-type': 'Authorization',
        }),
        ...(withAppToken && { 'Authentication-Token': this.token() }),
        'Content-Type': json,
        ...overlayMark(options.loader),
      },
      context: options.context,
      credentials,
    });
  }

  /**
   * The narrow overload stands first for the same reason as in `doPost`.
   */
  fileUpload(options: UploadOptions & { responseType: 'text' }): Observable<string>;
  fileUpload<T = unknown>(options: UploadOptions): Observable<T>;
  fileUpload(options: UploadOptions): Observable<unknown> {
    const { endpoint = '', page, hasAuthToken = true, loader = true } = options;
    const { context, responseType } = options;
    // An upload for support goes without the token even if the caller asks for one.
    const withToken = hasAuthToken && page !== 'support';
    const url = `${this.apiRoot}/${endpoint}`;
    // No content type: the browser writes it, with the boundary of the parts.
    const headers = {
      ...(withToken && { ...this.storedToken(), 'Token-type': 'Authentication-Token' }),
      ...overlayMark(loader),
    };
    const form = buildUploadForm(options);
    return responseType === 'text'
      ? this.http.post(url, form, { headers, context, credentials, responseType })
      : this.http.post(url, form, { headers, context, credentials });
  }

  /**
   * The caller builds the form. `path` must not begin with a slash, as one is put before it. No
   * content type is set, for the reason given in `fileUpload`, and no overlay mark, so the
   * interceptor decides.
   */
  visitSchedulefileUpload<T = unknown>(
    form: FormData,
    path: string,
    context?: HttpContext,
  ): Observable<T> {
    return this.http.post<T>(`${environment.visitScheduleApi}/${path}`, form, {
      headers: { Authorization: this.token(), 'Token-type': 'Authorization' },
      context,
      credentials,
    });
  }

  /**
   * Sets no headers at all: no token, and no marks for the interceptor. The whole response is
   * handed over, as with blobs in `doPost`.
   */
  doFetchFile(options: HttpRequestOptions): Observable<HttpResponse<Blob>> {
    return this.http.get(fileUrl(options), {
      params: query(options.extraParams),
      credentials,
      responseType: 'blob',
      observe: 'response',
    });
  }

  /**
   * Sends the token that the caller passes and does not look into storage, so a file can be
   * fetched with a token other than that of the session.
   */
  doFetchFileBuffer(options: HttpRequestOptions): Observable<HttpResponse<ArrayBuffer>> {
    const { authToken = '' } = options;
    return this.http.get(fileUrl(options), {
      headers: { 'Content-Type': 'application/pdf', 'Authentication-Token': authToken },
      params: query(options.extraParams),
      credentials,
      responseType: 'arraybuffer',
      observe: 'response',
    });
  }

  /**
   * Takes the address as it is and adds neither headers nor parameters.
   */
  loadDataFromFile<T = unknown>(url: string, context?: HttpContext): Observable<T> {
    return this.http.get<T>(url, { credentials, context });
  }

  /** The chosen server counts before the look of the endpoint: visits have "coreservice" paths too. */
  private address(options: HttpRequestOptions): string {
    const { endpoint = '' } = options;
    switch (options.useBaseAs) {
      case ApiBaseType.VISIT_SCHEDULE:
        return `${environment.visitScheduleApi}/${endpoint}`;
      case ApiBaseType.VISIT_SCHEDULE_ROOT:
        return `${environment.visitScheduleRootApi}/${endpoint}`;
      // No slash is added: `machFormUrl` has to end with one. `doGet` builds its own address for
      // this server, so this case serves the other methods that call `address`.
      case ApiBaseType.FORMS:
        return environment.machFormUrl + endpoint;
      default:
        // "coreservice/api/a" goes to `javaApiBase`, while "a.php" becomes `v4/a.php` under
        // `apiBasePath`, or `v5/a.php` with `version: 'v5'`.
        return isCoreServiceUrl(endpoint)
          ? `${environment.javaApiBase}/${endpoint}`
          : mainApi(options);
    }
  }

  /**
   * For the default server the options decide on token, content type and overlay mark. Other
   * servers get a fixed set with the token under "Authorization" and no mark, so the interceptor
   * goes by the request.
   */
  private postHeaders(options: HttpRequestOptions): HttpHeaders {
    const { hasAuthToken = true, hasOktaAuthToken, loader = true, contentType = 'json' } = options;
    const isDefault = (options.useBaseAs ?? ApiBaseType.DEFAULT) === ApiBaseType.DEFAULT;
    // The Okta token is tried first, but `oktaToken` gives nothing while a session token is
    // stored. So the session wins if `hasAuthToken` is on, and without either token the header is
    // left out.
    const own: Record<string, string> = isDefault
      ? {
          'Content-Type':
            contentType === 'json' ? json : 'application/x-www-form-urlencoded; charset=UTF-8',
          ...((hasOktaAuthToken && this.oktaToken()) || (hasAuthToken && this.storedToken())),
          ...overlayMark(loader),
          // Also without a token: the interceptor then adds that of a session opened by a link.
          ...((hasAuthToken || hasOktaAuthToken) && { 'Token-type': 'Authentication-Token' }),
        }
      : {
          Authorization: this.token(),
          'Content-Type': json,
          Accept: json,
          'Token-type': 'Authorization',
        };
    if (options.skipErrorHandling) own['skipErrorHandling'] = '1';
    // Starts from the caller's headers and sets the own ones over them, so a caller can add
    // `idmToken` but not replace "Content-Type". `HttpHeaders` never changes in place: `set`
    // returns a new object, which has to be carried along.
    return Object.entries(own).reduce(
      (headers, [name, value]) => headers.set(name, value),
      new HttpHeaders(options.headers),
    );
  }

  private token(): string {
    return getStorageItem(storageKeys.authToken);
  }

  /**
   * Gives undefined instead of a record with an empty token, because spreading undefined adds no
   * header. Methods that call `token()` directly send the header in any case.
   */
  private storedToken(): { 'Authentication-Token': string } | undefined {
    const token = this.token();
    return token ? { 'Authentication-Token': token } : undefined;
  }

  private oktaToken(): { 'Authentication-Token': string } | undefined {
    // A session goes before the Okta sign-in, whose record may still be in `localStorage` while
    // the session lasts.
    if (this.token()) return undefined;
    const stored = localStorage.getItem(storageKeys.oktaTokenStorage);
    const tokens = stored ? parseJson<OktaTokens | null>(stored) : null;
    const token = tokens ? tokens.accessToken?.accessToken : undefined;
    return token ? { 'Authentication-Token': token } : undefined;
  }
}

/** Without a mark, the interceptor goes by what the request does. */
function overlayMark(loader?: boolean): { loader?: string } {
  // Undefined and false differ: `undefined` gives no header and leaves the choice to the
  // interceptor, while `false` gives '0', which is a choice of its own.
  return loader === undefined ? {} : { loader: loader ? '1' : '0' };
}

/**
 * The part of the stored Okta record that is read here. Both levels are optional because the
 * record comes from storage and nothing vouches for its shape.
 */
interface OktaTokens {
  accessToken?: { accessToken?: string };
}

function mainApi({
  endpoint = '',
  version = StartConstants.apiVersions.apiV4,
}: HttpRequestOptions) {
  return `${environment.apiBasePath}/${version}/${endpoint}`;
}

/**
 * Only an external link is taken as a full address; otherwise `endpoint` is a path on the main
 * API, with its version segment.
 */
function fileUrl(options: HttpRequestOptions): string {
  return options.isExternalLink ? (options.endpoint ?? '') : mainApi(options);
}

/** Later records win over earlier ones; missing values are not sent. */
function query(...records: (QueryParams | undefined)[]): Record<string, QueryValue | QueryValue[]> {
  // Missing values go before the merge, so `undefined` in a later record does not erase an earlier
  // value: `{ version: '1' }` and `{ version: undefined }` give '1'. Zero, false and empty texts
  // are kept.
  const given = records
    .flatMap((record) => Object.entries(record ?? {}))
    .filter(([, value]) => value !== null && value !== undefined);
  // For a name given twice, `fromEntries` keeps the last entry. That is what makes the order of
  // the records matter to callers.
  return Object.fromEntries(given) as Record<string, QueryValue | QueryValue[]>;
}

import { HttpResponse } from '@angular/common/http';
import { DOCUMENT, Service, inject } from '@angular/core';
import { Observable, firstValueFrom } from 'rxjs';
import { environment } from '../../../environments/environment';
import { AppConstants, FileSource } from '../constants/app-constants';
import { downloadInBrowser } from '../device/browser-download';
import { InAppBrowser, InAppBrowserOptions } from '../device/in-app-browser';
import { PhoneFiles } from '../device/phone-files';
import { PlatformInfo } from '../device/platform-info';
import { isPresent } from '../helpers/blank';
import { getCssVariable } from '../config/css-variable';
import { extensionOf, readAsDataUrl } from '../helpers/files';
import { webAddress } from '../helpers/web-address';
import { HttpService } from '../http/http-service';
import { readRefusal } from '../http/refused-file';
import { isOwnServer } from '../http/url-kinds';
import { BusyOverlay } from '../state/busy-overlay';
import { SharedService } from '../state/shared-service';
import { Attempts } from '../ui/attempts';
import { CommonService } from '../ui/common-service';
import { TextService } from '../ui/text-service';
import { chooseFileName, cleanFileName } from './file-name';

export interface FileRequest {
  /** Full address of the file. */
  url: string;
  source?: FileSource;
  /** The user wants to keep the file rather than look at it. */
  isDownloadDoc?: boolean;
}

export interface FetchedFile {
  blob: Blob;
  fileName: string;
  isDownloadDoc?: boolean;
}

export interface FileResult {
  /** With a `url`: there is something to show. */
  status: boolean;
  url?: string;
  /** The file was saved, shared or opened, or the user knows why not: nothing is left to do. */
  isDone?: boolean;
}

/** What the viewer needs to show a file. */
export interface ViewerProps {
  url: string;
  type: string;
  downloadUrl?: string;
}

/** A file of a visit, as the visit server lists it. */
export interface VisitAttachment {
  name: string;
  /** Path below the visit server, up to the name. */
  file_path: string;
}

const done: FileResult = { status: false, isDone: true };
const { documentTypes, extToMimes } = AppConstants;

/** Fetches documents from links and shows, saves, shares or opens them, as the device does it best. */
@Service()
export class FileActions {
  private readonly attempts = inject(Attempts);
  private readonly browser = inject(InAppBrowser);
  private readonly common = inject(CommonService);
  private readonly document = inject(DOCUMENT);
  private readonly http = inject(HttpService);
  private readonly overlay = inject(BusyOverlay);
  private readonly phoneFiles = inject(PhoneFiles);
  private readonly platform = inject(PlatformInfo);
  private readonly shared = inject(SharedService);
  private readonly texts = inject(TextService);

  /** Of the last document in the viewer. The browser keeps its bytes until the address is revoked. */
  private shownUrl = '';

  constructor() {
    this.shared.onSessionEnd(() => URL.revokeObjectURL(this.shownUrl));
  }

  /**
   * The whole way from a tap on a document to its end, under the busy overlay.
   * @param show opens the viewer
   * @param link what the phone's own browser opens when the app cannot show the file
   */
  async presentDocument(
    request: FileRequest,
    show: (viewer: ViewerProps) => unknown,
    link = request.url,
  ): Promise<void> {
    const { endedSessions } = this.shared;
    // What is to be kept, or opens in another app, does so also for who doesn't wait.
    const comesAnyway = request.isDownloadDoc || this.platform.platformValue === 'android';
    const result = await new Promise<FileResult | undefined>((resolve) => {
      const giveUp = () => resolve(comesAnyway ? done : undefined);
      const endWait = this.overlay.begin({ giveUp });
      void this.presentPdfFromLink(request, endWait).finally(endWait).then(resolve);
    });
    const message = 'ERROR_MESSAGES.SOMETHING_WENT_WRONG';
    if (!result) return this.common.showMessage(message, { isFailure: true });
    const { status, url, isDone } = result;
    const hasSignedOut = endedSessions !== this.shared.endedSessions;
    if (isDone || hasSignedOut) return;
    if (status && isPresent(url)) {
      if (this.platform.platformValue === 'ios') {
        this.browser.open(url, this.inAppBrowserOptions());
        return;
      }
      URL.revokeObjectURL(this.shownUrl);
      this.shownUrl = url;
      show({ url, type: documentTypes.pdf });
    } else if (this.platform.isNative) {
      this.browser.openOutside(webAddress(link) ?? '');
    }
  }

  /**
   * Never fails. `presentDocument` also does what the result asks for.
   * @param handOver called before another app takes over
   */
  async presentPdfFromLink(request: FileRequest, handOver?: () => void): Promise<FileResult> {
    const { url, source, isDownloadDoc } = request;
    const attempt = this.attempts.current();
    // What was only to be looked at doesn't open over the next page.
    const isUnwanted = () =>
      this.attempts.isOver(attempt) || (!isDownloadDoc && attempt.page.isLeft());
    let answer: HttpResponse<ArrayBuffer | Blob>;
    try {
      answer = await firstValueFrom(this.download(url));
    } catch {
      // The user has been told. Some servers give a file to a page of its own, but not to the app.
      if (!navigator.onLine || isUnwanted()) return done;
      return this.platform.isNative || !webAddress(url) ? { status: false } : { status: true, url };
    }
    // Other servers are asked without the token, so their late answers get through.
    if (isUnwanted()) return done;
    const refusal = readRefusal(answer.body);
    if (refusal) {
      const message = refusal.message || 'ERROR_MESSAGES.FILE_NOT_AVAILABLE';
      // The end of the session speaks for itself.
      if (refusal.status !== 401) this.common.showMessage(message, { isFailure: true });
      return done;
    }
    const fileName = chooseFileName({
      url,
      source,
      disposition: answer.headers.get('Content-Disposition'),
      contentType: answer.headers.get('Content-Type'),
    });
    // Always as a PDF: shown as a page, a file could run scripts with the reader's session.
    const blob = new Blob([answer.body ?? ''], { type: extToMimes.pdf });
    return this.fetchFileFromBlob({ blob, fileName, isDownloadDoc }, handOver);
  }

  /** Never fails either. */
  async fetchFileFromBlob(
    { blob, fileName, isDownloadDoc }: FetchedFile,
    handOver?: () => void,
  ): Promise<FileResult> {
    const name = cleanFileName(fileName) || documentTypes.document;
    if (!this.platform.isNative) {
      if (!isDownloadDoc) return { status: true, url: URL.createObjectURL(blob) };
      downloadInBrowser(blob, name);
      return done;
    }
    try {
      const url = await readAsDataUrl(blob);
      const isIos = this.platform.platformValue === 'ios';
      if (isIos && !isDownloadDoc) return { status: true, url };

      const data = url.slice(url.indexOf(',') + 1);
      const written = await this.phoneFiles.write(name, data, !!isDownloadDoc);
      handOver?.();
      if (!isDownloadDoc) return await this.openFile({ url: written });
      if (isIos) return await this.shareDocument(written);
      this.common.showToast({ message: 'MESSAGES.FILE_DOWNLOAD_MESSAGE', duration: 4000 });
      return done;
    } catch {
      this.common.showMessage('ERROR_MESSAGES.FILE_NOT_ON_PHONE');
      return { status: false };
    }
  }

  /** Opens a file that lies on the phone in the app that the user has for it. */
  async openFile({ url }: { url: string }): Promise<FileResult> {
    const extension = extensionOf(url);
    const isKnown = (key: string): key is keyof typeof extToMimes => Object.hasOwn(extToMimes, key);
    await this.phoneFiles.open(url, isKnown(extension) ? extToMimes[extension] : extToMimes.pdf);
    return done;
  }

  async shareDocument(url: string): Promise<FileResult> {
    await this.phoneFiles.share(url);
    return done;
  }

  /** How a document shows over the app on iPhones. */
  inAppBrowserOptions(): InAppBrowserOptions {
    return {
      location: false,
      hidenavigationbuttons: true,
      enableViewportScale: true,
      toolbarcolor: getCssVariable('--ion-color-primary'),
      closebuttoncolor: getCssVariable('--ion-color-primary-contrast'),
      closebuttoncaption: this.texts.translate('BUTTONS.DONE'),
    };
  }

  /**
   * What shows an attachment of a visit. Nothing for one that can only be downloaded: the tap on the
   * attachment's own link, at the place `index`, then does that.
   */
  fetchImageViewerModalProps(
    { name, file_path: path }: VisitAttachment,
    index: number,
  ): ViewerProps | undefined {
    const extension = extensionOf(name);
    const isOneOf = (list: readonly string[]) => list.includes(extension);
    const place = path.replace(/^\/+/, '') + name;
    // "Wound #2.pdf" would otherwise ask for "Wound ".
    const file = place.replace(/[#?]/g, encodeURIComponent);
    const url = `${environment.visitScheduleAttachmentUrl}/${file}`;
    if (isOneOf(AppConstants.visitScheduleDownloadFileFormats)) {
      const link = this.document.getElementById(`attach-uploaded-file-link-${index}`);
      link?.setAttribute('href', url);
      return undefined;
    }
    const type = isOneOf(AppConstants.allowedImageFileTypes)
      ? documentTypes.image
      : documentTypes.pdf;
    return { url, downloadUrl: url, type };
  }

  private download(url: string): Observable<HttpResponse<ArrayBuffer | Blob>> {
    const address = { endpoint: url, isExternalLink: true };
    if (!isOwnServer(url)) return this.http.doFetchFile(address);
    const authToken = this.shared.userData()?.authenticationToken;
    return this.http.doFetchFileBuffer({ ...address, authToken });
  }
}

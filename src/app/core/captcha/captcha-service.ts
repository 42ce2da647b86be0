import { DOCUMENT, DestroyRef, Service, inject } from '@angular/core';
import { environment } from '../../../environments/environment';
import { loadOutsideScript } from '../device/outside-script';

export interface CaptchaOptions {
  /** Id of the element that receives the widget. */
  containerId: string;
  sitekey?: string;
  /** The user has passed; the server checks the token. */
  callback: (token: string) => void;
  expiredCallback?: () => void;
  errorCallback?: () => void;
  /** The script keeps every widget for good, and through it the page, unless that ends with this. */
  owner?: DestroyRef;
}

/** The calls that the app makes of the widget's script. */
interface CaptchaLibrary {
  ready(isReady: () => void): void;
  render(container: HTMLElement, options: Readonly<Record<string, unknown>>): number;
  /** Comes a moment after `ready`, with the rest of the script. */
  reset?(widget: number): void;
}

const notLoaded = 'Failed to load reCAPTCHA script';

/** Asks people without an account to show that they are no robots. */
@Service()
export class CaptchaService {
  private readonly document = inject(DOCUMENT);
  private readonly window = this.document.defaultView as Window & { grecaptcha?: CaptchaLibrary };
  private loading?: Promise<void>;

  /** Without a key and an address for the script there is no captcha, and pages leave it away. */
  readonly isAvailable = !!(environment.googleCaptchaSiteKey && environment.captchaScriptUrl);

  isScriptLoaded = false;

  loadScript(): Promise<void> {
    if (!environment.captchaScriptUrl) return Promise.reject(new Error(notLoaded));
    this.loading ??= loadOutsideScript(this.document, environment.captchaScriptUrl).then(
      () => {
        this.isScriptLoaded = true;
      },
      () => {
        this.loading = undefined; // The page's retry must have a chance.
        throw new Error(notLoaded);
      },
    );
    return this.loading;
  }

  /** Answers the widget's id, by which it can be reset. */
  async renderCaptcha(options: CaptchaOptions): Promise<number> {
    await this.loadScript();
    const { containerId, sitekey = environment.googleCaptchaSiteKey } = options;
    const container = this.document.getElementById(containerId);
    if (!container) throw new Error(`Container with id '${containerId}' not found`);
    const library = this.window.grecaptcha;
    if (!library) throw new Error(notLoaded);
    await new Promise<void>((resolve) => library.ready(resolve));
    try {
      return library.render(container, { sitekey, ...callbacksOf(options, container) });
    } catch (error) {
      throw error instanceof Error ? error : new Error(String(error));
    }
  }

  /** The user has to pass once more. */
  resetCaptcha(widget: number): void {
    this.window.grecaptcha?.reset?.(widget);
  }
}

function callbacksOf(options: CaptchaOptions | undefined, container: HTMLElement) {
  const release = () => {
    options = undefined;
    container.remove();
  };
  if (options?.owner?.destroyed) release();
  options?.owner?.onDestroy(release);
  return {
    callback: (token: string) => options?.callback(token),
    'expired-callback': () => options?.expiredCallback?.(),
    'error-callback': options?.errorCallback && (() => options?.errorCallback?.()),
  };
}

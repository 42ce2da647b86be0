import { DOCUMENT, Service, inject } from '@angular/core';
import { Observable, Subject, fromEvent, map } from 'rxjs';
import { webAddress } from '../helpers/web-address';
import { PlatformInfo } from './platform-info';

/** A page shown over the app in a browser view of its own. */
export interface InAppBrowserPage {
  readonly loadStart: Observable<{ url: string }>;
  readonly loadStop: Observable<{ url: string }>;
  readonly loadError: Observable<{ url: string; message: string }>;
  /** The user or the app has closed the page. */
  readonly exit: Observable<void>;
  /** Runs a script in the shown page; answers the value of its last expression. */
  executeScript(code: string): Promise<unknown>;
  /** Adds a style text, or the style sheet at an address, to the shown page. */
  insertCss(style: { code: string } | { file: string }): Promise<void>;
  show(): void;
  hide(): void;
  close(): void;
}

/** The phone plugin's own names, in the letter case that both kinds of phone understand. */
export interface InAppBrowserOptions {
  /** The bar with the address. */
  location?: boolean;
  /** The bar with the close button, on iOS. */
  toolbar?: boolean;
  /** Loads without being seen until `show()`. */
  hidden?: boolean;
  toolbarcolor?: string;
  closebuttoncaption?: string;
  closebuttoncolor?: string;
  navigationbuttoncolor?: string;
  hidenavigationbuttons?: boolean;
  clearcache?: boolean;
  zoom?: boolean;
  enableViewportScale?: boolean;
  mediaPlaybackRequiresUserAction?: boolean;
  allowInlineMediaPlayback?: boolean;
  presentationstyle?: 'pagesheet' | 'formsheet' | 'fullscreen';
  transitionstyle?: 'fliphorizontal' | 'crossdissolve' | 'coververtical';
}

interface PluginPage {
  addEventListener(name: string, listener: (event: PageEvent) => void): void;
  removeEventListener(name: string, listener: (event: PageEvent) => void): void;
  executeScript(script: { code: string }, done: (results?: unknown[]) => void): void;
  insertCSS(style: { code: string } | { file: string }, done: () => void): void;
  show(): void;
  hide(): void;
  close(): void;
}

interface PageEvent {
  url: string;
  message?: string;
}

/** Put there by the phone bridge, which carries this plugin without any import. */
type BridgedWindow = Window & {
  cordova?: { InAppBrowser?: { open(url: string, target: string, features: string): PluginPage } };
};

/** Opens pages over the app, which stays in charge of them. Only phones can do that. */
@Service()
export class InAppBrowser {
  private readonly window = inject(DOCUMENT).defaultView as BridgedWindow;
  private readonly platform = inject(PlatformInfo);

  /** An address was not opened; the shell tells the user. */
  readonly refused = new Subject<void>();

  /**
   * In a browser the address opens in a window of its own, out of the app's reach, and nothing is
   * returned. Throws when the phone cannot open it.
   */
  open(address: string, options: InAppBrowserOptions = {}): InAppBrowserPage | undefined {
    if (!this.platform.isNative) {
      this.openOutside(address);
      return undefined;
    }
    const plugin = this.window.cordova?.InAppBrowser;
    if (!plugin) throw new Error('This phone app lacks the in-app browser.');
    return pageOf(plugin.open(address, '_blank', featuresOf(options)));
  }

  /** The pages shown over the app forget who used them, for instance who is signed in there. */
  clearCookies(): void {
    if (!this.platform.isNative) return;
    try {
      // The plugin clears only on the way to a new page.
      this.open('about:blank', { hidden: true, clearcache: true })?.close();
    } catch {
      // Without the plugin there never was a page.
    }
  }

  /** Leaves the app for the phone's own browser, or for the app that the phone has for the address. */
  openOutside(address: string): void {
    if (!this.accepts(address)) return;
    const plugin = this.window.cordova?.InAppBrowser;
    if (plugin) plugin.open(address, '_system', '');
    else this.window.open(address, '_blank', 'noopener');
  }

  /** Whether an address from outside leads to the web, the mail app, the phone or a map. The user is told if not. */
  accepts(address: string): boolean {
    if (webAddress(address) || /^(mailto|tel|sms|geo):/i.test(address)) return true;
    this.refused.next();
    return false;
  }
}

function pageOf(page: PluginPage): InAppBrowserPage {
  const events = (name: string) => fromEvent<PageEvent>(page, name);
  return {
    loadStart: events('loadstart'),
    loadStop: events('loadstop'),
    loadError: events('loaderror').pipe(map(({ url, message = '' }) => ({ url, message }))),
    exit: events('exit').pipe(map(() => undefined)),
    executeScript: (code) =>
      new Promise((resolve) => page.executeScript({ code }, (results) => resolve(results?.[0]))),
    insertCss: (style) => new Promise((resolve) => page.insertCSS(style, resolve)),
    show: () => page.show(),
    hide: () => page.hide(),
    close: () => page.close(),
  };
}

function featuresOf(options: InAppBrowserOptions): string {
  return Object.entries(options)
    .filter(([, value]) => value !== undefined)
    .map(([name, value]) => {
      if (typeof value === 'boolean') return `${name}=${value ? 'yes' : 'no'}`;
      // The list knows no quotes.
      return `${name}=${String(value).replace(/[,=]/g, ' ')}`;
    })
    .join(',');
}

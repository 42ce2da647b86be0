import { Observable } from 'rxjs';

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

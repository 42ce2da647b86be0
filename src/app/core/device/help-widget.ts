import { DOCUMENT, Service, inject } from '@angular/core';
import { environment } from '../../../environments/environment';
import { AppConstants } from '../constants/app-constants';
import { loadOutsideScript } from './outside-script';

/** The calls that the app makes of the help centre's script. */
export interface HelpWidgetPage {
  setSettings(settings: Readonly<Record<string, unknown>>): void;
  setUser(user: { first_name: string; groups: string[] }): void;
  enable(): void;
  open(): void;
  close(): void;
}

/** The script finds its account here and first answers what was asked before it came. */
interface WidgetQueue {
  account_id: string;
  q: [event: string, listener: (widget: HelpWidgetPage) => void][];
  on(event: string, listener: (widget: HelpWidgetPage) => void): void;
}

/** Brings the help centre's script into the page. */
@Service()
export class HelpWidget {
  private readonly document = inject(DOCUMENT);
  private widget?: Promise<HelpWidgetPage>;

  /** Without an account or an address for the script there is no help centre. */
  readonly isAvailable = !!(AppConstants.elevioKey && environment.helpWidgetScriptUrl);

  load(): Promise<HelpWidgetPage> {
    this.widget ??= new Promise((resolve, reject) => {
      const queue: WidgetQueue = {
        account_id: AppConstants.elevioKey,
        q: [],
        on: (event, listener) => queue.q.push([event, listener]),
      };
      Object.assign(this.document.defaultView!, { _elev: queue });
      queue.on('load', resolve);

      const address = new URL(environment.helpWidgetScriptUrl, this.document.baseURI);
      address.searchParams.set('cid', AppConstants.elevioKey);
      loadOutsideScript(this.document, address.href).catch((error: unknown) => {
        this.widget = undefined; // The next call tries again.
        reject(error);
      });
    });
    return this.widget;
  }
}

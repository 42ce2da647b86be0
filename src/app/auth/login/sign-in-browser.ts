import { Service, effect, inject, untracked } from '@angular/core';
import { Subscription, take, timer } from 'rxjs';
import {
  InAppBrowser,
  InAppBrowserOptions,
  InAppBrowserPage,
} from '../../core/device/in-app-browser';
import { SharedService } from '../../core/state/shared-service';
import { brandedToolbar } from '../../core/ui/branded-toolbar';
import { TextService } from '../../core/ui/text-service';
import { LoginForm } from './login-form';

const timeoutMs = 300_000;

/** Shows somebody else's sign-in page over the phone app, one at a time. */
@Service()
export class SignInBrowser {
  private readonly browser = inject(InAppBrowser);
  private readonly form = inject(LoginForm);
  private readonly shared = inject(SharedService);
  private readonly texts = inject(TextService);

  private currentAuthBrowser?: InAppBrowserPage;
  private watch?: Subscription;

  constructor() {
    // A page may still load unseen when the user cancels, and must not come up afterwards.
    effect(() => {
      if (this.form.step() !== 'redirect') untracked(() => this.closeAuthBrowser());
    });
  }

  /** Throws when the phone cannot show pages over the app. */
  open(address: string, options: InAppBrowserOptions): InAppBrowserPage {
    this.closeAuthBrowser();
    const page = this.browser.open(address, {
      ...brandedToolbar(this.texts),
      ...options,
    });
    if (!page) throw new Error('Only phones show pages over the app.');
    this.currentAuthBrowser = page;
    this.shared.browser.set(page);

    this.watch = timer(timeoutMs).subscribe(() => {
      this.closeAuthBrowser();
      this.form.fail('ERROR_MESSAGES.SIGN_IN_TIMEOUT');
    });
    this.watch.add(
      page.loadError.subscribe(() => {
        this.closeAuthBrowser();
        this.form.refuse('ERROR_MESSAGES.SIGN_IN_NOT_STARTED');
      }),
    );
    this.watch.add(page.exit.pipe(take(1)).subscribe(() => this.forget()));
    return page;
  }

  /** Takes the user back to the app when the address is the way back and carries a code. */
  processIdpAuthenticationSuccess(url: string, returnPrefix: string): boolean {
    if (!url.startsWith(returnPrefix) || !url.includes('code=')) return false;
    this.closeAuthBrowser();
    const query = new URLSearchParams(url.split('?')[1]?.split('#')[0]);
    const code = query.get('code');
    if (!code) return false;
    const state = query.get('state') ?? '';
    this.shared.ssoLoginValueGet.next({ code, scheme: returnPrefix, url, state });
    return true;
  }

  closeAuthBrowser(): void {
    const page = this.currentAuthBrowser;
    this.forget();
    page?.close();
  }

  private forget(): void {
    this.watch?.unsubscribe();
    if (this.shared.browser() === this.currentAuthBrowser) this.shared.browser.set(undefined);
    this.currentAuthBrowser = undefined;
  }
}

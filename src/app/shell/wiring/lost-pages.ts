import { DOCUMENT, Service, inject } from '@angular/core';
import { NavigationError, Router } from '@angular/router';
import { filter } from 'rxjs';
import { StartConstants } from '../../core/constants/start-constants';
import { BusyOverlay } from '../../core/state/busy-overlay';
import { CommonService } from '../../core/ui/common-service';

/**
 * Opens pages whose files were lost on the way, or replaced by a newer build. Browsers remember such
 * a loss, so that only a fresh start fetches the files again.
 */
@Service()
export class LostPages {
  private readonly common = inject(CommonService);
  private readonly overlay = inject(BusyOverlay);
  private readonly router = inject(Router);
  private readonly window = inject(DOCUMENT).defaultView!;

  follow(): void {
    this.router.events
      .pipe(filter((event) => event instanceof NavigationError))
      .subscribe(({ error, url }) => {
        if (isLostDownload(error)) this.reloadAt(url);
      });
  }

  private reloadAt(url: string): void {
    if (!navigator.onLine) {
      this.common.showMessage('CUSTOM_ERROR.OFFLINE', { id: StartConstants.offline });
      // Without a first page there is nothing on the screen by which the user could go on.
      if (!this.router.navigated) this.window.addEventListener('online', () => this.load(url));
    } else if (this.router.navigated) {
      this.load(url);
    } else {
      void this.offerNewStart(url);
    }
  }

  /** The start itself has failed. By itself the app would start again and again. */
  private async offerNewStart(url: string): Promise<void> {
    const message = 'ERROR_MESSAGES.SOMETHING_WENT_WRONG';
    // The page that would end the waiting does not come.
    this.overlay.endStart('session');
    await this.common
      .showAlert({
        message,
        backDrop: false,
        buttons: [{ text: 'BUTTONS.RETRY', confirm: true }],
      })
      // What draws alerts may be lost as well. The browser has one of its own.
      .catch(() => this.window.alert(this.common.getTranslateData(message)));
    this.load(url);
  }

  /** Not a reload: the router has taken a lost page's address back. */
  private load(url: string): void {
    this.window.location.assign(url);
  }
}

/** Each browser has words of its own; all speak of the module. */
function isLostDownload(error: unknown): boolean {
  return error instanceof TypeError && /\bmodule\b/i.test(error.message);
}

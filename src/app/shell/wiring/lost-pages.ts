import { DOCUMENT, Service, inject } from '@angular/core';
import { NavigationError, Router } from '@angular/router';
import { filter } from 'rxjs';
import { CommonService } from '../../core/ui/common-service';

/**
 * Opens pages whose files were lost on the way, or replaced by a newer build. Browsers remember such
 * a loss, so that only a fresh start fetches the files again.
 */
@Service()
export class LostPages {
  private readonly common = inject(CommonService);
  private readonly document = inject(DOCUMENT);
  private readonly router = inject(Router);

  follow(): void {
    this.router.events
      .pipe(filter((event) => event instanceof NavigationError))
      .subscribe(({ error, url }) => {
        if (isLostDownload(error)) this.fetchAnew(url);
      });
  }

  private fetchAnew(url: string): void {
    if (!navigator.onLine) {
      this.common.showMessage(this.common.getTranslateData('CUSTOM_ERROR.OFFLINE'));
    } else if (this.router.navigated) {
      this.document.location.assign(url);
    } else {
      void this.offerNewStart();
    }
  }

  /** The start itself has failed. By itself the app would start again and again. */
  private async offerNewStart(): Promise<void> {
    await this.common.showAlert({
      message: 'ERROR_MESSAGES.SOMETHING_WENT_WRONG',
      backDrop: false,
      buttons: [{ text: 'BUTTONS.RETRY', confirm: true }],
    });
    this.document.location.reload();
  }
}

/** Each browser has words of its own; all speak of the module. */
function isLostDownload(error: unknown): boolean {
  return error instanceof TypeError && /\bmodule\b/i.test(error.message);
}

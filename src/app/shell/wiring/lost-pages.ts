import { DOCUMENT, Service, inject } from '@angular/core';
import { NavigationEnd, NavigationError, Router } from '@angular/router';
import { filter } from 'rxjs';
import { StartConstants } from '../../core/constants/start-constants';
import { checkBuildUpdate, clearCachesAndReload } from '../../core/helpers/build-info';
import { IdleTime } from '../../core/helpers/idle-time';
import { UpdatePrompt } from '../../core/session/update-prompt';
import { BusyOverlay } from '../../core/state/busy-overlay';
import { CommonService } from '../../core/ui/common-service';
import { Questions } from '../../core/ui/questions';
import { TextService } from '../../core/ui/text-service';
import { innermost } from './visited-pages';

/**
 * Opens pages whose files were lost on the way, or replaced by a newer build. Browsers remember such
 * a loss, so that only a fresh start fetches the files again. Whatever else is lost after a tap is
 * told, since the button would seem dead. The next tap fetches it again, unless it has gone with its
 * build: then only the newer one helps.
 */
@Service()
export class LostPages {
  private readonly common = inject(CommonService);
  private readonly idleTime = inject(IdleTime);
  private readonly overlay = inject(BusyOverlay);
  private readonly questions = inject(Questions);
  private readonly router = inject(Router);
  private readonly texts = inject(TextService);
  private readonly updates = inject(UpdatePrompt);
  private readonly window = inject(DOCUMENT).defaultView!;
  private isStartingAnew = false;
  private isTelling = false;
  /** Whatever else the last tap has lost, its user knows already. */
  private isTold = false;

  follow(): void {
    this.router.events
      .pipe(filter((event) => event instanceof NavigationError))
      .subscribe(({ error, url }) => {
        if (isLostDownload(error)) this.reloadAt(url);
      });
    const hear = (reason: unknown) => {
      // Nobody waits for what the start fetches by itself.
      if (isLostDownload(reason) && navigator.userActivation.hasBeenActive) void this.tellOnce();
    };
    this.window.addEventListener('unhandledrejection', ({ reason }) => hear(reason));
    // An observable throws what its subscriber doesn't handle.
    this.window.addEventListener('error', ({ error }) => hear(error));
    this.window.addEventListener('click', () => (this.isTold = false), { capture: true });
    this.router.events.pipe(filter((event) => event instanceof NavigationEnd)).subscribe(() => {
      // An address that lacks its last part, such as a chat's id, leads to a route without a page.
      if (innermost(this.router.routerState.snapshot.root).component) return;
      void this.router.navigateByUrl('/not-found', { skipLocationChange: true });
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

  /**
   * One tap may lose several files, and a message for each request that fails. What fails under an
   * alert of the browser is heard of only when that has closed.
   */
  private async tellOnce(): Promise<void> {
    if (this.isTelling || this.isTold) return;
    this.isTelling = true;
    await this.tell();
    this.isTelling = false;
    this.isTold = true;
  }

  private async tell(): Promise<void> {
    const [message, id] = navigator.onLine
      ? ['ERROR_MESSAGES.SOMETHING_WENT_WRONG']
      : ['CUSTOM_ERROR.OFFLINE', StartConstants.offline];
    const isReplaced = navigator.onLine && (await checkBuildUpdate()).hasUpdate;
    try {
      if (isReplaced) return await this.updates.showUpdateNotification();
      await this.common.preloadOverlays();
      this.common.showMessage(message, { id });
    } catch {
      // The page that is opening may have lost its files as well, which starts the app anew. An alert
      // of the browser would hold that up.
      await this.idleTime.next();
      if (this.isStartingAnew) return;
      if (!isReplaced) {
        this.window.alert(this.texts.translate(message));
        return;
      }
      const offer = ['MESSAGES.NEW_VERSION_AVAILABLE', 'MESSAGES.UPDATE_AVAILABLE'];
      const question = offer.map((text) => this.texts.translate(text)).join('\n');
      if (this.window.confirm(question)) void clearCachesAndReload();
    }
  }

  /** The start itself has failed. By itself the app would start again and again. */
  private async offerNewStart(url: string): Promise<void> {
    const message = 'ERROR_MESSAGES.SOMETHING_WENT_WRONG';
    // The page that would end the waiting does not come.
    this.overlay.endStart('session');
    await this.questions
      .ask({
        message,
        choices: [{ text: 'BUTTONS.RETRY', answer: true }],
        mustBeAnswered: true,
      })
      // What draws alerts may be lost as well. The browser has one of its own.
      .catch(() => this.window.alert(this.texts.translate(message)));
    this.load(url);
  }

  /** Not a reload: the router has taken a lost page's address back. */
  private load(url: string): void {
    this.isStartingAnew = true;
    this.window.location.assign(url);
  }
}

/** Each browser has words of its own; all speak of the module. */
function isLostDownload(error: unknown): boolean {
  return error instanceof TypeError && /\bmodule\b/i.test(error.message);
}

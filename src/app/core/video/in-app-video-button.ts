import { Service, inject } from '@angular/core';
import {
  EMPTY,
  Subscription,
  catchError,
  defer,
  filter,
  mergeMap,
  take,
  takeUntil,
  takeWhile,
  timer,
} from 'rxjs';
import { AppConstants } from '../constants/app-constants';
import type { InAppBrowserPage } from '../device/in-app-browser';
import { InAppForm } from '../session/in-app-form';
import { SharedService } from '../state/shared-service';

const pollInterval = 100;

/** The notice of a video call that a form page shows while it lies over the app, on phones. */
@Service()
export class InAppVideoButton {
  private readonly form = inject(InAppForm);
  private readonly shared = inject(SharedService);
  private polling?: Subscription;
  private hiddenPage?: InAppBrowserPage;

  /** Does nothing without an open form. The pressed button comes on `videoInappResponse`. */
  showNotice(markup: string): void {
    const from = AppConstants.inAppAddOnFromPath.videoCall;
    this.form.inAppBrowserExecuteAddOnScript({ message: markup, from });
    this.inAppBrowserVideoButtonActionExecute();
  }

  hideNotice(): void {
    this.polling?.unsubscribe();
    const script = this.form.inAppBrowserData()?.hideVideoCallNotice;
    if (script) void this.shared.browser()?.executeScript(script);
  }

  /** Brings back the form that made way for a call. */
  showForm(): void {
    if (this.hiddenPage === this.shared.browser()) this.hiddenPage?.show();
    this.hiddenPage = undefined;
  }

  /** The page can't call the app, so the app asks it which button was pressed until one was. */
  inAppBrowserVideoButtonActionExecute(): void {
    const page = this.shared.browser();
    const { videoCallPopCustomStyle, getVideoCallButton, setVideoCallButton } =
      this.form.inAppBrowserData() ?? {};
    if (!page || !getVideoCallButton) return;
    if (videoCallPopCustomStyle) void page.insertCss({ file: videoCallPopCustomStyle });

    const readButton = defer(() => page.executeScript(getVideoCallButton));
    this.polling?.unsubscribe();
    this.polling = timer(0, pollInterval)
      .pipe(
        takeWhile(() => this.shared.browser() === page),
        // Not one after the other: a page that is just changing never answers.
        mergeMap(() => readButton.pipe(catchError(() => EMPTY))),
        filter((pressed): pressed is string => typeof pressed === 'string' && pressed !== ''),
        take(1),
        takeUntil(page.exit),
      )
      .subscribe((pressed) => {
        if (setVideoCallButton) void page.executeScript(setVideoCallButton);
        this.shared.videoInappResponse.next(pressed);
        if (pressed !== AppConstants.acceptCall) return;
        this.hiddenPage = page;
        page.hide();
      });
  }
}

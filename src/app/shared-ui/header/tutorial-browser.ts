/*
 * Opens the tutorial link in the in-app browser and hands the caller a function that closes it.
 * `openPage` remembers the one page that is showing and blocks a second. A page ends through the
 * caller, a signal from `LearningPage`, a load error or its own `exit`; the last of these also
 * reports the closing as an activity.
 */
import { Service, inject } from '@angular/core';
import { take } from 'rxjs';
import { ActivityService } from '../../core/activity/activity-service';
import { ActivityNames } from '../../core/constants/activity-names';
import { InAppBrowser, InAppBrowserPage } from '../../core/device/in-app-browser';
import { LearningPage } from '../../core/learning/learning-page';
import { learningViewOptions } from '../../core/learning/learning-view-options';
import { brandedToolbar } from '../../core/ui/branded-toolbar';
import { TextService } from '../../core/ui/text-service';

/** Shows the organisation's tutorials over the app, on phones. */
@Service()
export class TutorialBrowser {
  private readonly activity = inject(ActivityService);
  private readonly browser = inject(InAppBrowser);
  private readonly learningPage = inject(LearningPage);
  private readonly texts = inject(TextService);

  private openPage?: InAppBrowserPage;

  /** Returns how to close it again. */
  openTLMSInAppBrowser(tutorialLink: string): () => void {
    // The page takes a moment to cover the button, and many people tap twice.
    if (this.openPage || !this.browser.accepts(tutorialLink)) return () => undefined;
    let page: InAppBrowserPage | undefined;
    try {
      page = this.browser.open(tutorialLink, {
        ...brandedToolbar(this.texts),
        clearcache: false,
        ...learningViewOptions,
      });
    } catch {
      // If the in-app browser can't open, the link goes to a separate window. There is no page to
      // follow then, so the caller gets a function that does nothing.
      window.open(tutorialLink, '_blank', 'noopener');
    }
    return page ? this.follow(page, tutorialLink) : () => undefined;
  }

  private follow(page: InAppBrowserPage, tutorialLink: string): () => void {
    this.openPage = page;
    const closeTLMSBrowser = () => {
      // Makes repeated calls harmless, and keeps an old closer from touching a page opened later.
      if (this.openPage !== page) return;
      // Cleared before `page.close()`, which may fire `exit` straight away or throw; either way
      // the next tutorial can be opened.
      this.openPage = undefined;
      following.unsubscribe();
      try {
        page.close();
      } catch (error) {
        console.warn('Error closing TLMS browser:', error);
      }
    };
    const following = this.learningPage.follow(page).subscribe(closeTLMSBrowser);
    following.add(page.loadError.subscribe(closeTLMSBrowser));
    // Kept out of `following`, which `closeTLMSBrowser` unsubscribes before it closes the page:
    // otherwise `exit` would go unheard and the activity unreported. It also covers a page that
    // ends without that function, hence the same clean-up here.
    page.exit.pipe(take(1)).subscribe(() => {
      if (this.openPage === page) this.openPage = undefined;
      following.unsubscribe();
      this.activity.trackActivity({
        type: ActivityNames.openHelpCenter,
        name: ActivityNames.helpCenter,
        des: {
          data: { action: 'TLMS_BROWSER_CLOSED', tutorialLink },
          desConstant: 'User closed TLMS browser',
        },
      });
    });
    return closeTLMSBrowser;
  }
}

import { Service, inject } from '@angular/core';
import {
  EMPTY,
  Observable,
  catchError,
  defer,
  filter,
  ignoreElements,
  interval,
  map,
  merge,
  mergeMap,
  switchMap,
  take,
  takeUntil,
  tap,
  timer,
} from 'rxjs';
import { getCssVariable } from '../config/css-variable';
import { TextService } from '../ui/text-service';
import { InAppBrowserPage } from '../device/in-app-browser';
import { BackButtonTexts, addBackButton, learningPageStyle } from './learning-page-additions';

/** The shown page cannot call the app, so it leaves its wish in its own store, and the app looks. */
const closeRequest = 'tlms_close_request';

/** Pages of the learning platform that the app shows over itself. */
@Service()
export class LearningPage {
  private readonly texts = inject(TextService);

  /**
   * Gives every page that loads a way back that is easy to hit. Fires once, about a second after
   * the user took it; closing the browser view is up to the caller.
   */
  follow(page: InAppBrowserPage): Observable<void> {
    return merge(
      page.loadStop.pipe(
        tap(() => this.enhance(page)),
        ignoreElements(),
      ),
      page.loadStop.pipe(
        take(1),
        switchMap(() => this.closeRequested(page)),
      ),
    ).pipe(takeUntil(page.exit));
  }

  private enhance(page: InAppBrowserPage): void {
    const texts: BackButtonTexts = {
      back: this.texts.translate('LEARNING_PAGE.BACK'),
      closing: this.texts.translate('LEARNING_PAGE.CLOSING'),
      title: this.texts.translate('LEARNING_PAGE.RETURN'),
      useToolbar: this.texts.translate('LEARNING_PAGE.USE_TOOLBAR'),
    };
    void page.insertCss({ code: learningPageStyle(getCssVariable('--ion-color-primary')) });
    run(page, `(${addBackButton})(${JSON.stringify(texts)}, '${closeRequest}')`).subscribe();
  }

  private closeRequested(page: InAppBrowserPage): Observable<void> {
    return interval(1000).pipe(
      // Not one after the other: a page that is just changing never answers.
      mergeMap(() => run(page, `localStorage.getItem('${closeRequest}')`)),
      filter((request) => request === 'true'),
      take(1),
      // What stays in the store would close the next visit.
      switchMap(() => merge(run(page, `localStorage.setItem('${closeRequest}', '')`), timer(500))),
      take(1),
      map(() => undefined),
    );
  }
}

function run(page: InAppBrowserPage, script: string): Observable<unknown> {
  return defer(() => page.executeScript(script)).pipe(catchError(() => EMPTY));
}

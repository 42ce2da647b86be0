/*
 * Fetches a file as soon as the page is built and offers it as a link to an object URL. Address,
 * parameters and file name come from the navigation state. `fetchDownloadUrl` sends the request
 * and `offer` tells a file from a refusal; the template then chooses between link and notices by
 * `downloadLink`, `state` and `fetchCompleted`. The start of a fetch and a refused or unreadable
 * body are tracked as activities.
 */
import { Component, DestroyRef, inject, signal } from '@angular/core';
import { takeUntilDestroyed } from '@angular/core/rxjs-interop';
import { Router } from '@angular/router';
import { ActivityService } from '../../core/activity/activity-service';
import { ActivityNames } from '../../core/constants/activity-names';
import { parseJsonDeep } from '../../core/helpers/json';
import type { QueryParams } from '../../core/http/http-request-options';
import { HttpService } from '../../core/http/http-service';
import { TranslatePipe } from '../../core/ui/translate-pipe';
import { FooterComponent } from '../../shared-ui/footer/footer-component';
import { HeaderPlainComponent } from '../../shared-ui/header/header-plain-component';

interface DownloadState {
  /** An endpoint of the main API, or with `isExternalLink` a full address. */
  downloadLink?: string;
  extraParams?: QueryParams;
  fileName?: string;
  isExternalLink?: boolean;
}

/** Fetches the one file that a verified link names. */
@Component({
  selector: 'app-download',
  imports: [FooterComponent, HeaderPlainComponent, TranslatePipe],
  template: `
    <app-header-plain headerTitle="BUTTONS.DOWNLOAD" [showButton]="false" />
    <main>
      @if (downloadLink(); as href) {
        <a id="click-to-download" [href]="href" [attr.download]="state.fileName ?? ''">{{
          'MESSAGES.DOWNLOAD_FILE' | translate
        }}</a>
      } @else if (!state.downloadLink) {
        <div class="notice">
          <h2>{{ 'MESSAGES.NOTHING_TO_SHOW_HERE' | translate }}</h2>
        </div>
      } @else if (fetchCompleted()) {
        <div class="notice" role="alert">
          <h2>{{ 'MESSAGES.INVALID_LINK' | translate }}</h2>
          <p>{{ 'MESSAGES.FILE_DOES_NOT_EXISTS' | translate }}</p>
        </div>
      }
    </main>
    <app-footer [showBackButton]="false" />
  `,
  styleUrls: ['../link-page.scss', './download-page.scss'],
})
export class DownloadPage {
  private readonly activity = inject(ActivityService);
  private readonly destroyRef = inject(DestroyRef);
  private readonly http = inject(HttpService);

  protected readonly state: DownloadState = inject(Router).currentNavigation()?.extras.state ?? {};
  /** The object URL of the file's bytes. */
  protected readonly downloadLink = signal('');
  /**
   * True after success and failure alike. The template asks for it only while there is no object
   * URL, and there it means that the fetch failed.
   */
  protected readonly fetchCompleted = signal(false);

  constructor() {
    const { downloadLink, extraParams, isExternalLink } = this.state;
    if (downloadLink) this.fetchDownloadUrl(downloadLink, extraParams, isExternalLink);
    // An object URL keeps its bytes in memory until it is revoked. The signal is read when the
    // page goes, not now, so that the URL set in the meantime is the one released.
    this.destroyRef.onDestroy(() => URL.revokeObjectURL(this.downloadLink()));
  }

  private fetchDownloadUrl(
    endpoint: string,
    extraParams: QueryParams = {},
    isExternalLink = false,
  ): void {
    this.track(ActivityNames.downloadFetch, ActivityNames.downloadFetchDes);
    this.http
      .doFetchFile({ endpoint, extraParams, isExternalLink })
      .pipe(takeUntilDestroyed(this.destroyRef))
      .subscribe({
        next: ({ body }) => void this.offer(body),
        error: () => this.fetchCompleted.set(true),
      });
  }

  /** Servers refuse with a record or a web page, under a status that says success. */
  private async offer(file: Blob | null): Promise<void> {
    // The bytes are read as text only to look for a refusal. The result is undefined both without
    // a body and when reading fails, and the first branch tracks these two apart from a refusal.
    const text = await file?.text().catch(() => undefined);
    const refusal = text && parseJsonDeep(text);
    if (!file || text === undefined) {
      this.track(ActivityNames.downloadFetchFail, ActivityNames.downloadFetchFailBeforeParseDes);
    } else if (refusal || file.type.startsWith('text/html')) {
      this.track(
        ActivityNames.downloadFetchFail,
        ActivityNames.downloadFetchFailDes,
        JSON.stringify(refusal),
      );
    } else {
      this.downloadLink.set(URL.createObjectURL(file));
    }
    // Reached from each branch, so the page cannot stay blank after an answer.
    this.fetchCompleted.set(true);
  }

  private track(name: string, desConstant: string, error?: string): void {
    const { downloadLink: endpoint, extraParams } = this.state;
    // `JSON.stringify` leaves out keys whose value is undefined, which keeps the token out of the
    // tracked data: `{ id: 5, applessFileToken: 'x' }` becomes `{"id":5}`.
    const params = JSON.stringify({ ...extraParams, applessFileToken: undefined });
    this.activity.trackActivity({
      type: ActivityNames.download,
      name,
      des: { data: { endpoint, params, error }, desConstant },
    });
  }
}

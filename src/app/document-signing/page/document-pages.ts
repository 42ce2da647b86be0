import { Injectable, computed, inject, signal } from '@angular/core';
import { Subject } from 'rxjs';
import { environment } from '../../../environments/environment';
import { ServerPaths } from '../../core/constants/server-paths';
import { BusyOverlay, injectBusyWork } from '../../core/state/busy-overlay';
import type { SignatureRequest } from '../../document-center';
import type { ShownImage } from '../fields/geometry';

function buildImageUrl({ ownerId, document }: SignatureRequest, page: number): string {
  const folder = `${ServerPaths.writableFilePath}/${ownerId}${ServerPaths.documentSignaturePath}`;
  const name = `${String(page).padStart(3, '0')}_${document.displayText}.png`;
  return environment.apiServer + folder + name;
}

/** Which page of the document is shown, and how large. */
@Injectable()
export class DocumentPages {
  private readonly overlay = inject(BusyOverlay);
  private readonly wait = injectBusyWork();

  private readonly request = signal<SignatureRequest | undefined>(undefined);
  private readonly page = signal(1);

  /** Counts the openings, each of which may find new signatures on the same page. */
  readonly opening = signal(0);
  readonly currentDocPage = this.page.asReadonly();
  readonly totalDocsCount = computed(() => Number(this.request()?.document.pageCount) || 1);
  readonly currentImagePath = computed(() => {
    const request = this.request();
    return request && buildImageUrl(request, this.page());
  });

  // The sheet reports these.
  /** The page whose image is on the screen; it lags behind while the next one loads. */
  readonly shownPage = signal(0);
  readonly image = signal<ShownImage | undefined>(undefined);
  readonly zoom = signal(1);
  readonly hasFailed = signal(false);
  readonly imageLoaded$ = new Subject<void>();
  /** The top left of what is in sight, in pixels of the image as shown without zoom. */
  scrollPosition = () => ({ left: 0, top: 0 });

  open(request: SignatureRequest): void {
    this.renew(request);
    this.page.set(1);
    this.awaitImage();
  }

  /** For news that nobody has asked for: who reads the page goes on where they are. */
  renew(request: SignatureRequest): void {
    this.request.set(request);
    this.opening.update((count) => count + 1);
  }

  next(page = this.page() + 1): void {
    if (page === this.page() || page < 1 || page > this.totalDocsCount()) return;
    this.page.set(page);
    this.awaitImage();
  }

  previous(): void {
    this.next(this.page() - 1);
  }

  awaitImage(): void {
    this.hasFailed.set(false);
    this.wait.begin();
  }

  imageLoaded(): void {
    this.shownPage.set(this.page());
    this.wait.end();
    this.imageLoaded$.next();
  }

  imageFailed(): void {
    this.hasFailed.set(true);
    this.wait.end();
    this.overlay.endStart('partner');
  }
}

/*
 * Draws a veil from the signals of BusyOverlay, which other code switches on and off, and tells
 * that service when the user leaves a page. The veil shows the given message, or a general request
 * to wait when there is none. Giving up is offered only while the overlay allows it.
 */
import { Component, inject } from '@angular/core';
import { takeUntilDestroyed } from '@angular/core/rxjs-interop';
import { ResolveEnd, Router } from '@angular/router';
import { pathOf } from '../core/helpers/navigation-state';
import { BusyOverlay } from '../core/state/busy-overlay';
import { TranslatePipe } from '../core/ui/translate-pipe';

/** Covers the whole app while any part of it says that the user has to wait. */
@Component({
  selector: 'app-loader',
  imports: [TranslatePipe],
  template: `
    @if (overlay.isShown()) {
      <div
        class="veil"
        role="status"
        [class.dark]="overlay.message()"
        [class.opaque]="overlay.hidesPages()"
      >
        @if (overlay.message()) {
          <p>{{ overlay.message() | translate }}</p>
        } @else {
          <p class="spoken">{{ 'LOADER_MESSAGES.PLEASE_WAIT' | translate }}</p>
        }
        <div class="spinner"></div>
        @if (overlay.mayGiveUp()) {
          <div class="way-out" [class.soon]="overlay.isHoldingLeaver()">
            {{ 'LOADER_MESSAGES.STILL_WAITING' | translate }}
            <button type="button" (click)="overlay.giveUp()">
              {{ 'BUTTONS.GO_ON_WITHOUT_WAITING' | translate }}
            </button>
          </div>
        }
      </div>
    }
  `,
  styleUrl: './app-loader.scss',
})
export class AppLoader {
  protected readonly overlay = inject(BusyOverlay);

  constructor() {
    const router = inject(Router);
    // At ResolveEnd guards and resolvers are done but router.url still names the old page, so the
    // two can be compared. From /inbox to /inbox?tab=archive the path stays the same and the veil
    // remains; to /room/7 it differs and pageLeft() is called.
    router.events.pipe(takeUntilDestroyed()).subscribe((event) => {
      // The next page does not exist yet, so whatever is running belongs to the last one.
      const isLeaving =
        event instanceof ResolveEnd && pathOf(event.urlAfterRedirects) !== pathOf(router.url);
      if (isLeaving) this.overlay.pageLeft();
    });
  }
}

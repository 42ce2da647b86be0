import { Location, LocationStrategy } from '@angular/common';
import { DOCUMENT, Service, effect, inject } from '@angular/core';
import { Router } from '@angular/router';
import { RoutePaths } from '../../core/constants/route-paths';
import { DraftState, HistoryStep, Instead } from '../../core/session/guarded-history';
import { SessionHistory } from '../../core/session/session-history';
import { BusyOverlay } from '../../core/state/busy-overlay';
import { SharedService } from '../../core/state/shared-service';
import { TenantSettings } from '../../core/state/tenant-settings';
import { NavController } from '../../core/ui/nav-controller';
import { OpenOverlays, overlayEvents } from '../../core/ui/open-overlays';
import { UnsavedInput } from '../../core/unsent/unsaved-input';
import { tellOfWholeSwipes } from './whole-swipes';

const linkHome = `${RoutePaths.appLess}/home`;
const openDocument = `${RoutePaths.documentCenter}/view-document/`;
const worklist = /\/(pending|completed|archived)-documents$/;

/** No page of the app has this address. */
const outside = '';

/** What Back does before it leaves the page, with the browser's button as with the phone's. */
@Service()
export class BackSteps {
  private readonly busy = inject(BusyOverlay);
  private readonly document = inject(DOCUMENT);
  private readonly history = inject(LocationStrategy) as SessionHistory;
  private readonly location = inject(Location);
  private readonly navigation = inject(NavController);
  private readonly overlays = inject(OpenOverlays);
  private readonly router = inject(Router);
  private readonly settings = inject(TenantSettings);
  private readonly shared = inject(SharedService);
  private readonly unsaved = inject(UnsavedInput);

  private isLeaving = false;

  follow(): void {
    this.overlays.follow();
    this.unsaved.follow();
    this.history.hold = (step) => this.hold(step);
    for (const event of [...overlayEvents('WillPresent'), 'ionWillOpen']) {
      this.document.addEventListener(event, () => this.history.makeBackHeard());
    }
    for (const event of ['click', 'input']) {
      this.document.addEventListener(event, () => {
        const { settings, shared, unsaved } = this;
        if (unsaved.mayHoldBack() || settings.isAppLessHomeLoggedIn() || shared.videoCall())
          this.history.makeBackHeard();
      });
    }
    effect(() => {
      // A guest's only tap may have come before the call, as on "Try again".
      if (this.shared.videoCall() && navigator.userActivation?.hasBeenActive)
        this.history.makeBackHeard();
    });
  }

  /** Does the step within the page, if there is one. */
  stayOnPage(): boolean {
    const instead = this.insteadOfLeaving();
    void instead?.();
    return instead !== undefined;
  }

  /** The kit shows the page below while the finger moves, and would not take that back. */
  guardSwipe(): void {
    const handler = this.document.querySelector('ion-router-outlet')?.swipeHandler;
    if (!handler) return;
    const { canStart } = handler;
    handler.canStart = () => canStart() && !this.unsaved.asksBefore(outside);
    tellOfWholeSwipes(handler, this.document);
  }

  private hold(step: HistoryStep): Instead | undefined {
    if (step.by > 0 && this.leadsToDraft()) return () => false;
    const staysOnPage =
      step.by < 0 && !step.isOwn
        ? (this.insteadOfLeaving() ?? this.stepToLinkHome(step))
        : undefined;
    const instead = staysOnPage ?? this.questionBefore(step);
    // The page's arrow has set the direction for a navigation that does not come.
    if (instead) this.navigation.forgetDirection();
    return instead;
  }

  /** The browser's address and state are those of the step already. */
  private leadsToDraft(): boolean {
    return !!(this.history.getState() as Partial<DraftState> | null)?.isDraft;
  }

  private insteadOfLeaving(): Instead | undefined {
    if (this.overlays.isAnyOpen()) {
      return () => {
        void this.closeOverlay();
        return false;
      };
    }
    // A call lies over the page, which would change unseen and lose what was typed.
    if (this.shared.videoCall() || this.unsaved.stepBack()) return () => false;
    return this.stepToWorklist();
  }

  /**
   * A worklist opens its documents under its own address, so the browser's step would pass over it,
   * and lose the reader's place there.
   */
  private stepToWorklist(): Instead | undefined {
    const { shownPath } = this.history;
    const isAbove = this.router.url.startsWith(openDocument) && worklist.test(shownPath);
    // In a partner's launch the list would open the document again.
    if (!isAbove || this.shared.automaticLinkedItems()) return undefined;
    return () => {
      void this.navigation.navigateBack(shownPath);
      return false;
    };
  }

  /** What waits for an answer has something to do then, such as telling others of it. */
  private async closeOverlay(): Promise<void> {
    const isWaiting = this.busy.isShown() && this.overlays.mayBeWaiting();
    if (isWaiting && (await this.busy.holdLeaver())) return;
    this.overlays.closeTop();
  }

  /** The home page of links opens its items under its own address. */
  private stepToLinkHome({ leadsTo }: HistoryStep): Instead | undefined {
    const isAbove = this.location.path() === linkHome && this.router.url !== linkHome;
    if (leadsTo === 'page' || !isAbove || !this.settings.isAppLessHomeLoggedIn()) return undefined;
    return () => {
      void this.navigation.navigateBack(linkHome);
      return false;
    };
  }

  private questionBefore({ leadsTo }: HistoryStep): Instead | undefined {
    if (leadsTo === 'nowhere') return () => false;
    const url = leadsTo === 'outside' ? outside : this.location.path();
    return this.unsaved.asksBefore(url) ? () => this.mayLeave() : undefined;
  }

  /** People press Back again while the page still waits for an answer, and mean the same step. */
  private async mayLeave(): Promise<boolean> {
    if (this.isLeaving) return false;
    this.isLeaving = true;
    return this.unsaved.mayLeave().finally(() => (this.isLeaving = false));
  }
}

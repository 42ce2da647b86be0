import { DOCUMENT, Service, inject } from '@angular/core';
import { CanDeactivateFn, ChildrenOutletContexts, Router } from '@angular/router';
import { RoutePaths } from '../constants/route-paths';
import { endsNavigation, latestNavigation } from '../helpers/latest-navigation';
import { BusyOverlay } from '../state/busy-overlay';
import { type DeedQuestion, Questions } from '../ui/questions';

/**
 * A page in which people fill in something. Every way off it asks, so the page asks nothing by itself,
 * and its own arrow is a plain step back.
 */
export interface PageWithInput {
  /** Whether leaving now would lose something that the user has put in. False once it is saved. */
  hasUnsavedInput(): boolean;
  /**
   * Saves what the page can save by itself, also whenever it is hidden. The user is asked only about
   * what is left.
   */
  saveInput?(): Promise<void>;
  /** Stops what the page is doing, or leaving it would wait for that. */
  stopWork?(): void;
  /** The page's own question, where the usual one does not fit. True leaves. */
  askToLeave?(): Promise<boolean>;
  /** Whether the page at this address is a part of this one, from which the user comes back. */
  leadsOnTo?(url: string): boolean;
  /** Goes one step back within the page, and is false at its first step. */
  stepBack?(): boolean;
}

/** The usual question before input is lost. */
export const lossOfInput: DeedQuestion = {
  message: 'MESSAGES.GOING_TO_DISCARD_CHANGES',
  deed: 'BUTTONS.LEAVE_WITHOUT_SAVING',
  refusal: 'BUTTONS.KEEP_EDITING',
  losesInput: true,
};

type Page = Partial<PageWithInput> | null;

/** Keeps what the user has put in from being left behind unasked. */
@Service()
export class UnsavedInput {
  private readonly busy = inject(BusyOverlay);
  private readonly outlets = inject(ChildrenOutletContexts);
  private readonly questions = inject(Questions);
  private readonly router = inject(Router);
  private readonly window = inject(DOCUMENT).defaultView!;

  /** The page that is being left with the user's consent, or without a session to save it in. */
  private released: Page = null;
  private readonly lostAtReload: (() => boolean)[] = [];
  private readonly lostAtSignOut: (() => boolean)[] = [];

  /** For services whose input outlasts its page: they say whether a reload would lose any. */
  holdAtReload(holdsInput: () => boolean): void {
    this.lostAtReload.push(holdsInput);
  }

  /** The same for the end of the session, which also ends what outlasts a reload. */
  holdAtSignOut(holdsInput: () => boolean): void {
    this.lostAtSignOut.push(holdsInput);
  }

  /** Whether the end of the session would cost anything that was not saved. */
  holdsInput(page: Page = this.currentPage()): boolean {
    return this.isHeldBy(page) || this.lostAtSignOut.some((holdsInput) => holdsInput());
  }

  /** Whether a reload would: the input that this tab alone has. */
  isOnlyHere(): boolean {
    return (
      this.isHeldBy(this.currentPage()) || this.lostAtReload.some((holdsInput) => holdsInput())
    );
  }

  follow(): void {
    this.window.addEventListener('beforeunload', (event) => {
      if (this.isOnlyHere()) event.preventDefault();
    });
    // Phones end a hidden page without a word when another app needs the memory.
    this.window.document.addEventListener('visibilitychange', () => {
      if (this.window.document.hidden) void this.save();
    });
    // Back and Forward may bring the page again as it was, with what the user had given up.
    this.window.addEventListener('pageshow', ({ persisted }) => {
      if (persisted) this.released = null;
    });
    this.router.events.subscribe((event) => {
      if (endsNavigation(event)) this.released = null;
    });
  }

  /** Has the page save what it can; nothing where there is nothing to wait for. */
  save(page: Page = this.currentPage()): Promise<void> | undefined {
    return this.isHeldBy(page) ? page?.saveInput?.() : undefined;
  }

  /**
   * Whether the user may be led off the page; asks first where that would lose something. While the
   * page waits for an answer, only that tells: after a success nothing is lost, a failure needs the page.
   * Who doesn't wait for it is asked.
   */
  async mayLeave(page: Page = this.currentPage()): Promise<boolean> {
    await this.save(page);
    if (!this.isHeldBy(page)) return true;
    page?.stopWork?.();
    // Work that has been stopped has no answer to wait for.
    const isAwaited = !page?.stopWork && this.busy.isShown();
    const leaves = isAwaited ? await this.isSettled(page) : await this.ask(page);
    // What is a part of the page may be filled in again.
    if (leaves && page === this.currentPage()) this.released = page;
    return leaves;
  }

  /** Whether the user has to be asked before a step to this address. */
  asksBefore(url: string): boolean {
    const page = this.currentPage();
    const isSamePage = withoutQuery(url) === withoutQuery(this.router.url);
    return !isSamePage && !comesBackFrom(url, page) && this.isHeldBy(page);
  }

  /** For the end of a session: what could not be saved any more is left without a question. */
  release(): void {
    this.released = this.currentPage();
  }

  /** One step back within the page; false where Back leaves it. */
  stepBack(): boolean {
    return this.currentPage()?.stepBack?.() ?? false;
  }

  /** Whether the page on the screen may keep a step back for itself. */
  mayHoldBack(): boolean {
    const page = this.currentPage();
    return !!page?.stepBack || this.isHeldBy(page);
  }

  private isHeldBy(page: Page): boolean {
    return page !== this.released && !!page?.hasUnsavedInput?.();
  }

  private async isSettled(page: Page): Promise<boolean> {
    const move = latestNavigation(this.router)?.id;
    const hasAnswer = await this.busy.holdLeaver();
    // What the user wanted to leave, the page may have left by itself.
    if (move !== latestNavigation(this.router)?.id) return false;
    return !this.isHeldBy(page) || (!hasAnswer && this.ask(page));
  }

  private ask(page: Page): Promise<boolean> {
    if (page?.askToLeave) return page.askToLeave();
    return this.questions.ask(lossOfInput);
  }

  private currentPage(): Page {
    let outlet = this.outlets.getContext('primary');
    for (let inner = outlet; inner?.outlet?.isActivated;) {
      outlet = inner;
      inner = inner.children.getContext('primary');
    }
    return outlet?.outlet?.isActivated ? (outlet.outlet.component as Page) : null;
  }
}

function withoutQuery(url: string): string {
  return url.split('?')[0];
}

/** On iPhones a call takes the screen, and then leads back to the page as it was. */
function comesBackFrom(url: string, page: Page): boolean {
  return withoutQuery(url) === RoutePaths.videoCallPage || !!page?.leadsOnTo?.(url);
}

export const askBeforeLeaving: CanDeactivateFn<Page> = (page, _route, _state, next) =>
  comesBackFrom(next.url, page) || inject(UnsavedInput).mayLeave(page);

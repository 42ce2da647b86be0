import { LocationChangeListener, PathLocationStrategy } from '@angular/common';
import { DOCUMENT, Injectable, Injector, inject } from '@angular/core';
import { Router } from '@angular/router';

/** In an entry of the browser's history, beside what the router keeps there. */
const noteKey = 'historyNote';

interface Note {
  /** Counted from the first entry of this document. */
  number: number;
  /** The next entry stands for the same page. */
  hasDouble?: boolean;
  /** No entry is before this one. */
  isFirst?: boolean;
}

/** A step through the browser's history. */
export interface HistoryStep {
  /** How many entries forward; Back is -1. */
  by: number;
  /** Back from the first page leads out of the app, or nowhere where the tab began with it. */
  leadsTo: 'page' | 'outside' | 'nowhere';
  /** Asked for by a page and not with the browser's buttons. */
  isOwn: boolean;
}

/**
 * For the router state of a page that goes on with a draft. Once the user has gone back and changed
 * it there, the browser's Forward would open the former one, so it doesn't lead there.
 */
export interface DraftState {
  isDraft: true;
}

/** What happens in place of a step. True makes the step after all. */
export type Instead = () => boolean | Promise<boolean>;

/**
 * Lets the app hold back a step through the browser's history. Browsers tell of a step once it is
 * made, so it is undone before the router and the page stack hear of it.
 */
@Injectable()
export class GuardedHistory extends PathLocationStrategy {
  /** Answers nothing where the step may be made. */
  hold: (step: HistoryStep) => Instead | undefined = () => undefined;

  /** The router itself needs the history. */
  private readonly injector = inject(Injector);
  private readonly window = inject(DOCUMENT).defaultView!;
  /** The entry at which the browser stands. */
  private current = this.note()?.number ?? 0;
  /** The lowest entry that is a page of this session, and no double of it. */
  private first = 0;
  /** The entry of the page on the screen. */
  private shown = this.current;
  private shownAs = this.entry();
  private navigationId?: number;
  private isOwnStep = false;
  private isAgreed = false;
  /** Waits for the way back to the shown page's entry. */
  private onReturn?: () => void;
  /** What the router wrote on that way, which would have gone into another entry. */
  private lateWrites: (() => void)[] = [];

  /**
   * No page is before the one on the screen: a notification has opened it in the place of another, or a
   * sign-in has.
   */
  get isAtFirstPage(): boolean {
    return this.shown <= this.first;
  }

  /** The path of the page on the screen, also where the browser has gone on. */
  get shownPath(): string {
    return new URL(this.shownAs.url).pathname;
  }

  override pushState(state: unknown, title: string, url: string, query: string): void {
    if (this.onReturn) {
      this.lateWrites.push(() => this.pushState(state, title, url, query));
      return;
    }
    this.current++;
    super.pushState(this.numbered(state), title, url, query);
    this.navigationId = navigationIdOf(state);
    this.arrive();
  }

  override replaceState(state: unknown, title: string, url: string, query: string): void {
    if (this.onReturn) {
      this.lateWrites.push(() => this.replaceState(state, title, url, query));
      return;
    }
    const id = navigationIdOf(state);
    if (this.isOfPageWithoutAddress(id)) return;
    // After a refused navigation the router writes the page's address anew, but not its state.
    const isKept = id === this.navigationId && id === navigationIdOf(this.window.history.state);
    const kept = isKept ? (this.getState() as object) : {};
    super.replaceState(this.numbered({ ...kept, ...(state as object) }), title, url, query);
    this.navigationId = id;
    this.arrive();
  }

  override getState(): unknown {
    return withoutNote(super.getState());
  }

  override onPopState(listener: LocationChangeListener): void {
    super.onPopState((event) => {
      if (event.type === 'popstate' && !this.isStepMade()) return;
      const { type, state, hasUAVisualTransition } = event;
      listener({ type, state: withoutNote(state), hasUAVisualTransition });
    });
  }

  override back(): void {
    // From the first entry it leads out of the document, which nobody hears.
    this.isOwnStep = this.current > 0;
    super.back();
  }

  /** Back from the first entry would leave the document unheard, so its page gets a second one. */
  makeBackHeard(): void {
    if (this.current > 0) return;
    const { history } = this.window;
    const { state } = history;
    const note: Note = { number: 0, hasDouble: true, isFirst: history.length === 1 };
    history.replaceState({ ...state, [noteKey]: note }, '');
    this.first = ++this.current;
    history.pushState(this.numbered(state), '');
    this.arrive();
  }

  /**
   * A link's page stands under the link, and a document under its list. The router forgets that when
   * a navigation is refused, and a reload or Back would then lead to a page that lacks its state.
   */
  private isOfPageWithoutAddress(id: number | undefined): boolean {
    const shown = this.injector.get(Router).lastSuccessfulNavigation();
    return !!shown?.extras.skipLocationChange && shown.id === id;
  }

  private isStepMade(): boolean {
    const before = this.current;
    const note = this.note();
    // Added on top by something else than the router.
    this.current = note?.number ?? before + 1;
    const by = this.current - this.shown;
    if (this.onReturn) {
      this.goOnReturning(Math.abs(by) < Math.abs(before - this.shown));
      return false;
    }
    const isAgain = by === -1 && this.isAtShownPage();
    const isLeaving = by === -1 && (note?.hasDouble || (isAgain && this.current === 0));
    if (isAgain && !isLeaving) {
      // The router would stay where it is, and Back seem dead.
      this.arrive();
      this.window.history.back();
      return false;
    }
    const { isOwnStep: isOwn, isAgreed } = this;
    this.isOwnStep = this.isAgreed = false;
    if (note && by !== 0 && !isAgreed) {
      const outside = note.isFirst ? 'nowhere' : 'outside';
      const instead = this.hold({ by, leadsTo: isLeaving ? outside : 'page', isOwn });
      if (instead) {
        void this.replaceStep(by, instead);
        return false;
      }
    }
    if (isLeaving) {
      this.leaveDocument();
      return false;
    }
    this.arrive();
    return true;
  }

  /** A page that leads back to the one below, as a chat does that can't be loaded, leaves it twice. */
  private isAtShownPage(): boolean {
    // After two quick steps the router may still show the page from which they began.
    const isSameAddress = this.window.location.href === this.shownAs.url;
    return isSameAddress && this.path() === this.injector.get(Router).url;
  }

  protected beginAtShownPage(): void {
    this.first = this.shown;
  }

  private async replaceStep(by: number, instead: Instead): Promise<void> {
    await new Promise<void>((resolve) => {
      this.onReturn = resolve;
      this.window.history.go(-by);
    });
    if (!(await instead())) return;
    this.isAgreed = true;
    this.window.history.go(by);
  }

  /** @param hasComeCloser false when the user has pressed Back once more meanwhile */
  private goOnReturning(hasComeCloser: boolean): void {
    if (this.current === this.shown) this.arrive();
    else if (hasComeCloser) this.window.history.go(this.shown - this.current);
  }

  /** From the entry below the double. If the browser stays, it becomes the page's only one. */
  private leaveDocument(): void {
    const { history } = this.window;
    this.first = this.current;
    history.replaceState(this.numbered(this.shownAs.state), '', this.shownAs.url);
    this.arrive();
    history.back();
  }

  private arrive(): void {
    this.shown = this.current;
    this.shownAs = this.entry();
    this.onReturn?.();
    this.onReturn = undefined;
    for (const write of this.lateWrites.splice(0)) write();
  }

  private entry() {
    return { state: this.window.history.state as unknown, url: this.window.location.href };
  }

  private numbered(state: unknown): object {
    const note: Note = { number: this.current };
    return { ...(state as object), [noteKey]: note };
  }

  private note(): Note | undefined {
    return this.window.history.state?.[noteKey];
  }
}

function withoutNote(entry: unknown): unknown {
  if (!entry) return entry;
  const state = { ...entry } as Record<string, unknown>;
  delete state[noteKey];
  return state;
}

function navigationIdOf(entry: unknown): number | undefined {
  return (entry as { navigationId?: number } | null)?.navigationId;
}

import { Injector, Service, inject } from '@angular/core';
import { Router } from '@angular/router';
import { endsNavigation } from './latest-navigation';

/** A page of the app, from its first opening until it is closed for good. */
export class Page {
  /** As it stands in the window's title. */
  name = '';
  /** Gives the page's modals the same services as the page. */
  injector?: Injector;

  constructor(private readonly pages: Pages) {}

  /** False also while the user is on the way to another page, and may be asked about it. */
  isGone(): boolean {
    return this !== this.pages.current;
  }

  /** Another page is on the screen, or the user is on the way to one. */
  isLeft(): boolean {
    return this.pages.isLeft(this);
  }
}

/** Knows which page is open, so that a late answer can be kept from the next one. */
@Service()
export class Pages {
  private readonly router = inject(Router);

  private shown = new Page(this);
  /** None before the first page, when nothing can be left. */
  private url?: string;
  /** The page on the screen is leading to another one by itself. */
  private isLeading = false;

  constructor() {
    this.router.events.subscribe((event) => {
      if (endsNavigation(event)) this.isLeading = false;
    });
  }

  get current(): Page {
    return this.shown;
  }

  /** From the outlet, before the page is built. */
  enter(page: Page): void {
    this.shown = page;
    this.url = this.nextUrl();
    this.isLeading = false;
  }

  /** The next navigation is the open page's own, so it may still speak. */
  lead(): void {
    this.isLeading = true;
  }

  isLeft(page: Page): boolean {
    if (page !== this.shown) return true;
    if (this.isLeading || this.url === undefined) return false;
    return (this.nextUrl() ?? this.url) !== this.url;
  }

  /** Where a navigation leads that is under way, without the query. */
  private nextUrl(): string | undefined {
    const navigation = this.router.currentNavigation();
    return (navigation?.finalUrl ?? navigation?.extractedUrl)?.toString().split('?')[0];
  }
}

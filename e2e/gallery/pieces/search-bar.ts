/*
 * Hosts the search bar as a list page would: the choices live in signals, go into the bar as
 * inputs and are changed by the bar's events. Each event also lands in `told`, which the output
 * prints as JSON, so both the event and its effect can be seen. The bar is not drawn until
 * `appear` has set the start text and, where the state gives a path, moved the router there.
 */
import { Component, inject, input, signal } from '@angular/core';
import { Router } from '@angular/router';
import { AppConstants } from '../../../src/app/core/constants/app-constants';
import { ConfigKeys } from '../../../src/app/core/constants/config-keys';
import { RoutePaths } from '../../../src/app/core/constants/route-paths';
import type { DateRange } from '../../../src/app/core/state/date-filter';
import type { DateOption } from '../../../src/app/shared-ui/date-filter-popup/date-options-component';
import { HeaderComponent } from '../../../src/app/shared-ui/header/header-component';
import type { SearchBarFilter } from '../../../src/app/shared-ui/search-bar/message-filter';
import {
  DateFilterChange,
  SearchBarComponent,
} from '../../../src/app/shared-ui/search-bar/search-bar-component';
import { AppLoader } from '../../../src/app/shell/app-loader';
import type { GalleryStates } from '../state';

/**
 * Inside the class and in `states`, the bare `monthTypes` means this constant; the input of the
 * same name is reached through `this`.
 */
const { filterSelectedOptions, monthTypes } = AppConstants;

/** Keeps the choices as list pages do, and writes out what the bar told it. */
@Component({
  imports: [AppLoader, HeaderComponent, SearchBarComponent],
  template: `
    <app-loader />
    <app-header [headerTitle]="title()" />
    @if (isThere()) {
      <app-search-bar
        [isDateFilter]="isDateFilter()"
        [monthTypes]="monthTypes()"
        [searchText]="searchText()"
        [selectedDateOptions]="option()"
        [dateRange]="dateRange()"
        [filteredTags]="tags()"
        [flagFilter]="flag()"
        [messagePriority]="priority()"
        [showUnreadMessages]="unread()"
        [showMentionMessages]="mentions()"
        [chatThreadTypeSelected]="threadTypes()"
        (seachAction)="told.set($event); searchText.set($event.text)"
        (closeSearch)="told.set('closed'); searchText.set('')"
        (closeDateFilter)="keepDates($event)"
        (filterAction)="keepFilter($event)"
      />
    }
    <output>{{ text() }}</output>
  `,
  styles: `
    app-search-bar {
      padding: 8px;
    }
    output {
      display: block;
      padding: 16px;
      overflow-wrap: anywhere;
    }
  `,
})
class ListPage {
  /**
   * Empty means that `appear` does not navigate.
   */
  readonly path = input('');
  readonly title = input('MENU.FORM_CENTER');
  readonly isDateFilter = input(true);
  readonly monthTypes = input<readonly DateOption[]>(monthTypes.default);
  readonly startText = input('');

  private readonly router = inject(Router);
  protected readonly isThere = signal(false);
  /**
   * Holds whatever the bar told last, an event's object or the word 'closed', hence `unknown`.
   */
  protected readonly told = signal<unknown>(undefined);
  protected readonly searchText = signal('');
  protected readonly option = signal<number>(filterSelectedOptions.lastMonth);
  protected readonly dateRange = signal<DateRange | undefined>(undefined);
  protected readonly tags = signal<number[]>([]);
  protected readonly flag = signal(0);
  protected readonly priority = signal(0);
  protected readonly unread = signal(false);
  protected readonly mentions = signal(false);
  protected readonly threadTypes = signal<number[]>([]);
  /**
   * JSON.stringify returns `undefined` when given `undefined`, so the text is empty until the
   * first event. The template calls this while it renders, so it follows `told` without being a
   * signal itself.
   */
  protected readonly text = () => JSON.stringify(this.told()) ?? '';

  /**
   * The inputs still hold their defaults here. The microtask puts `appear` off until the running
   * code is through, so that it reads values that were set in the same run.
   */
  constructor() {
    queueMicrotask(() => void this.appear());
  }

  /**
   * A change without `dates` sets the option and leaves the earlier range standing.
   */
  protected keepDates(change: DateFilterChange): void {
    this.told.set(change);
    this.option.set(change.text);
    if (change.dates) this.dateRange.set(change.dates);
  }

  /**
   * Tags come as one string: '3,7' becomes [3, 7]. The empty string needs its own case, because
   * splitting it gives [''] and Number('') is 0, which would stand for a tag with the id 0.
   */
  protected keepFilter(change: SearchBarFilter): void {
    const { filter } = change;
    this.told.set(filter);
    this.tags.set(filter.tags ? filter.tags.split(',').map(Number) : []);
    this.flag.set(filter.flagValue);
    this.priority.set(filter.priorityValue);
    this.unread.set(filter.unread);
    this.mentions.set(filter.mentionUsers);
    this.threadTypes.set(filter.chatThreadTypes);
  }

  /**
   * `isThere` comes last so that the bar finds the text and the route in place when it is built.
   * `skipLocationChange` leaves the browser's address alone, from which ShownState reads the piece
   * and the state.
   */
  private async appear(): Promise<void> {
    this.searchText.set(this.startText());
    if (this.path()) await this.router.navigateByUrl(this.path(), { skipLocationChange: true });
    this.isThere.set(true);
  }
}

/**
 * `inbox` alone brings a path, a title and month choices of its own; the other states keep the
 * defaults of the form list.
 */
export const states: GalleryStates = {
  inbox: {
    component: ListPage,
    inputs: {
      path: RoutePaths.activeMessages,
      title: 'MENU.MESSAGE_CENTER',
      monthTypes: monthTypes.messages,
    },
    config: { [ConfigKeys.enableMessageTagging]: '1' },
  },
  forms: { component: ListPage },
  searched: { component: ListPage, inputs: { startText: 'pump alarm' } },
  'search-only': { component: ListPage, inputs: { isDateFilter: false } },
};

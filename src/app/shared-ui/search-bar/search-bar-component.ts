import {
  ChangeDetectorRef,
  Component,
  ElementRef,
  Injector,
  OnChanges,
  Type,
  computed,
  effect,
  inject,
  input,
  linkedSignal,
  output,
  signal,
  untracked,
  viewChild,
} from '@angular/core';
import { Router } from '@angular/router';
import { IonIcon } from '@ionic/angular/ion-icon';
import { addIcons } from 'ionicons';
import { filterCircle, filterCircleOutline } from 'ionicons/icons';
import { AppConstants } from '../../core/constants/app-constants';
import { RoutePaths } from '../../core/constants/route-paths';
import { oneAtATime } from '../../core/helpers/one-at-a-time';
import { Pages } from '../../core/helpers/pages';
import { DateRange, emptyDateRange } from '../../core/state/date-filter';
import { SharedService } from '../../core/state/shared-service';
import { CommonService } from '../../core/ui/common-service';
import { TextService } from '../../core/ui/text-service';
import { TranslatePipe } from '../../core/ui/translate-pipe';
import { DateOption } from '../date-filter-popup/date-options-component';
import { describePeriod, isLongPeriod } from './date-period';
import {
  MessageFilter,
  SearchBarFilter,
  isFiltered,
  readTags,
  takeOver,
  toSearchBarFilter,
} from './message-filter';
import { getIonFlagClass } from './message-marks';

const { filterSelectedOptions, flagTypes } = AppConstants;

/** A new choice of days; `dates` comes with the custom option only. */
export interface DateFilterChange {
  text: number;
  dates?: DateRange;
}

/**
 * Search, dates and, above the active inbox, message filters of a list. The bar only reports what
 * the user chose: its page loads the list and hands the choices back through the inputs.
 */
@Component({
  selector: 'app-search-bar',
  imports: [IonIcon, TranslatePipe],
  templateUrl: './search-bar-component.html',
  styleUrl: './search-bar-component.scss',
})
export class SearchBarComponent implements OnChanges {
  /** A text opens the field; an empty one changes nothing. */
  readonly searchText = input<string | null>('');
  readonly showSearch = input(true);
  readonly isDateFilter = input(false);
  readonly selectedDateOptions = input<number | null>();
  /** The bar writes the user's choice into this record too. */
  readonly dateRange = input<DateRange | null>();
  readonly monthTypes = input<readonly DateOption[]>(AppConstants.monthTypes.default);
  readonly messagePriority = input<number | null>(0);
  readonly flagFilter = input<number | null>(flagTypes.noFlag);
  readonly filteredTags = input([], { transform: readTags });
  readonly showUnreadMessages = input<boolean | null>(false);
  readonly showMentionMessages = input<boolean | null>(false);
  readonly chatThreadTypeSelected = input([], { transform: readIds });

  readonly seachAction = output<{ text: string; date: DateRange | '' }>();
  readonly closeSearch = output<void>();
  readonly filterAction = output<SearchBarFilter>();
  readonly closeDateFilter = output<DateFilterChange>();

  private readonly changes = inject(ChangeDetectorRef);
  private readonly common = inject(CommonService);
  private readonly injector = inject(Injector);
  private readonly pages = inject(Pages);
  private readonly shared = inject(SharedService);
  private readonly texts = inject(TextService);
  private readonly field = viewChild<ElementRef<HTMLInputElement>>('field');
  private readonly opener = viewChild<ElementRef<HTMLButtonElement>>('opener');

  protected readonly hasFilterMenu = inject(Router).url === RoutePaths.activeMessages;

  // Search
  protected readonly text = linkedSignal<string | null, string>({
    source: this.searchText,
    computation: (given, before) => given || (before?.value ?? ''),
  });
  protected readonly isOpen = linkedSignal<string | null, boolean>({
    source: this.searchText,
    computation: (given, before) => !!given || !!before?.value,
  });
  /** The range that the page gave since the field was last closed. */
  private readonly searchedRange = linkedSignal(() => this.dateRange() ?? '');

  // Dates
  private readonly option = linkedSignal(() => this.selectedDateOptions() ?? undefined);
  private readonly range = linkedSignal(() => this.dateRange() ?? emptyDateRange(), {
    // A record that was written into stays the same record.
    equal: () => false,
  });
  protected readonly period = computed(() =>
    describePeriod(this.option(), this.range(), this.texts),
  );
  private readonly inputChanges = signal(0);

  // Message filters
  private readonly givenFilter = computed<MessageFilter>(() => ({
    unread: !!this.showUnreadMessages(),
    mentions: !!this.showMentionMessages(),
    priority: this.messagePriority() ?? 0,
    flag: this.flagFilter() ?? flagTypes.noFlag,
    tags: this.filteredTags(),
    threadTypes: this.chatThreadTypeSelected(),
  }));
  private readonly filter = linkedSignal<MessageFilter, MessageFilter>({
    source: this.givenFilter,
    computation: (given, before) => (before ? takeOver(before.value, given, before.source) : given),
  });
  protected readonly isFiltered = computed(() => isFiltered(this.filter()));
  private readonly flagColour = signal(getIonFlagClass(flagTypes.noFlag));

  private readonly chooseOnce = oneAtATime(
    async <T>(load: Promise<Type<T>>, choose: (chooser: T) => Promise<void>) => {
      const page = this.pages.current;
      const chooser = await load;
      if (!page.isLeft()) await choose(this.injector.get(chooser));
    },
  );

  constructor() {
    addIcons({ filterCircle, filterCircleOutline });
    effect(() => {
      // Whatever the page has changed, it loads its list for that period again.
      this.inputChanges();
      if (isLongPeriod(this.option(), this.range())) untracked(() => this.warnAboutTime());
    });
  }

  ngOnChanges(): void {
    this.inputChanges.update((count) => count + 1);
  }

  protected search(): void {
    if (!this.isOpen()) {
      this.isOpen.set(true);
      // Phones open their keyboard only for a focus that comes with the tap.
      this.changes.detectChanges();
      this.field()?.nativeElement.focus();
    }
    this.submit();
  }

  protected onKey(event: KeyboardEvent): void {
    // The key code tells this Enter from the one that ends the writing of a Japanese word.
    if (event.keyCode === AppConstants.enterKeyCode) this.submit();
  }

  /** For a list that no longer follows its text. */
  clear(): void {
    this.isOpen.set(false);
    this.text.set('');
    this.searchedRange.set('');
  }

  protected close(): void {
    this.clear();
    this.opener()?.nativeElement.focus();
    this.closeSearch.emit();
  }

  protected chooseDates(event: Event): Promise<void> {
    // The notice would lie over the calendar, and the user has come for the filter that it tells of.
    this.common.notifySearchFilterApplied(false);
    const load = import('../date-filter-popup/date-filter-chooser');
    return this.chooseOnce(
      load.then(({ DateFilterChooser }) => DateFilterChooser),
      async (chooser) => {
        const option = await chooser.chooseOption(event, this.option(), this.monthTypes());
        if (option === filterSelectedOptions.custom) {
          const range = this.startsEmpty() ? emptyDateRange() : this.range();
          const dates = await chooser.chooseRange(range);
          if (dates) this.applyDates(option, Object.assign(range, dates), { ...dates });
        } else if (option !== undefined && option !== this.option()) {
          this.applyDates(option, Object.assign(this.range(), emptyDateRange()));
        }
      },
    );
  }

  protected chooseFilter(event: Event): Promise<void> {
    const load = import('./message-filter-chooser');
    return this.chooseOnce(
      load.then(({ MessageFilterChooser }) => MessageFilterChooser),
      async (chooser) => {
        const change = await chooser.change(event, this.filter(), this.flagColour());
        if (!change) return;
        if (change.flag !== undefined) this.flagColour.set(getIonFlagClass(change.flag));
        this.filter.update((filter) => ({ ...filter, ...change }));
        this.filterAction.emit(toSearchBarFilter(this.filter()));
      },
    );
  }

  private submit(): void {
    const text = this.text();
    const range = this.searchedRange();
    if (text || range) this.seachAction.emit({ text, date: range && { ...range } });
  }

  /** Ranges are chosen anew while the lists that share a date filter show one of its periods. */
  private startsEmpty(): boolean {
    const { lastMonth, lastThreeMonth } = filterSelectedOptions;
    const shared = this.shared.selectedDateOptions();
    return shared === lastMonth || shared === lastThreeMonth;
  }

  private applyDates(option: number, range: DateRange, dates?: DateRange): void {
    this.option.set(option);
    this.range.set(range);
    this.closeDateFilter.emit(dates ? { text: option, dates } : { text: option });
  }

  private warnAboutTime(): void {
    this.common.showToast({ message: 'MESSAGES.MORE_TIME_REQUIRED', color: 'warning' });
  }
}

function readIds(ids: readonly (number | string)[] | null | undefined): number[] {
  return (ids ?? []).map(Number);
}

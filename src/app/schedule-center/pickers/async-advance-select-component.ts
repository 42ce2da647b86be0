import { Component, OnInit, input, signal } from '@angular/core';
import { Observable, map } from 'rxjs';
import { VisitScheduleConstants } from '../../core/constants/visit-schedule-constants';
import type { Id } from '../../core/helpers/ids';
import { PagedList } from '../../shared-ui/paged-list/paged-list';
import { injectClose } from '../inject-close';
import type { AsyncSelectPage, PagedSearch } from '../visit.records';
import { Marks } from './marks';
import { PickerButtons, PickerComponent } from './picker-component';

export interface ItemChoice<Item> {
  selectedItems: (Item & { selected: true })[];
  selectedNames: string[];
  selectedIds: Id[];
}

/** The picker was closed on an empty list, and nothing was chosen before. */
export interface EmptyItemChoice {
  selectedItem: object;
  selectedName: '';
  selectedId: '';
  selectedItems?: undefined;
}

/** The core service reads the pattern for these in the nested record. */
const nestedKeys: readonly string[] = ['therapyTypeName', 'therapyName'];

/** Picks from any paged search of the core service. */
@Component({
  selector: 'app-async-advance-select',
  imports: [PickerComponent],
  template: `
    <app-picker
      [headerTitle]="headerTitle()"
      [list]="items"
      [nameOf]="nameOf"
      [isChosen]="marks.has"
      [multiple]="!singleSelect()"
      [buttons]="showButtons()"
      [hasChoice]="marks.chosen().length > 0"
      [(searchText)]="searchText"
      (searched)="loadItemsOnSearch($event)"
      (searchReset)="onCancel()"
      (tapped)="selectItem($event)"
      (markedAll)="marks.setAll($event)"
      (choiceReset)="resetSelection()"
      (done)="submit(marks.chosen())"
      (closed)="dismiss()"
    />
  `,
})
export class AsyncAdvanceSelectComponent<Item extends { id: Id }> implements OnInit {
  readonly loadDataFunction =
    input.required<(search: PagedSearch) => Observable<AsyncSelectPage<Item>>>();
  readonly searchParams = input<PagedSearch>(VisitScheduleConstants.commonSearchParam);
  readonly displayKey = input.required<keyof Item & string>();
  readonly selectedItems = input<readonly { id: Id }[] | undefined>([]);
  readonly headerTitle = input('TITLES.SELECT_ITEM');
  readonly singleSelect = input(true);
  readonly showButtons = input<PickerButtons>({ selectAll: true, clearAll: true });

  private readonly close = injectClose<ItemChoice<Item> | EmptyItemChoice>();
  private hasPreselection = false;

  protected readonly searchText = signal('');
  protected readonly items = new PagedList<Item, PagedSearch>({
    idOf: ({ id }) => id,
    fetchPage: ({ query, page }) =>
      this.loadDataFunction()({ ...query, currentPage: page }).pipe(
        map(({ content, last }) => ({ rows: content ?? [], isLast: last })),
      ),
  });
  protected readonly marks = new Marks(this.items.rows, ({ id }) => id);
  protected readonly nameOf = (item: Item) => String(item[this.displayKey()] ?? '');

  ngOnInit(): void {
    const ids = (this.selectedItems() ?? []).map(({ id }) => id);
    this.hasPreselection = ids.length > 0;
    this.marks.preselect(ids);
    this.searchText.set(this.searchParams().searchString.replaceAll('%', ''));
    void this.items.load(this.searchParams());
  }

  protected loadItemsOnSearch(text: string): void {
    this.marks.forgetChanges();
    void this.items.load(this.searchFor(`%${text}%`));
  }

  protected onCancel(): void {
    this.resetSelection();
    void this.items.load({ ...this.searchFor('%%'), searchString: '' });
  }

  protected resetSelection(): void {
    this.hasPreselection = false;
    this.marks.preselect([]);
  }

  protected selectItem(item: Item): void {
    if (this.singleSelect()) this.submit([item]);
    else this.marks.toggle(item);
  }

  protected submit(items: readonly Item[]): void {
    this.close({
      selectedItems: items.map((item) => ({ ...item, selected: true })),
      selectedNames: items.map(this.nameOf),
      selectedIds: items.map(({ id }) => id),
    });
  }

  protected dismiss(): void {
    const isEmpty = this.items.rows().length === 0 && !this.hasPreselection;
    this.close(isEmpty ? { selectedItem: {}, selectedName: '', selectedId: '' } : undefined);
  }

  private searchFor(pattern: string): PagedSearch {
    const [search, key] = [this.searchParams(), this.displayKey()];
    return nestedKeys.includes(key)
      ? { ...search, searchParams: { ...search.searchParams, [key]: pattern } }
      : { ...search, searchString: pattern };
  }
}

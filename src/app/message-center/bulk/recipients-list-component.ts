/*
 * Lets the user tick recipients in a modal and hands them back on closing. The rows with their
 * ticks live in the `PagedList`; the filtered list, the groups and the flags are computed from
 * them and the search, so a tick is changed in the rows and nowhere else. The rows come from the
 * server, or from an earlier Done. A change of sites loads them anew and carries over the ticks of
 * those listed again.
 */
import { AfterViewInit, Component, computed, inject, input, signal } from '@angular/core';
import { IonContent } from '@ionic/angular/ion-content';
import { IonIcon } from '@ionic/angular/ion-icon';
import { addIcons } from 'ionicons';
import { addCircleOutline, removeCircleOutline } from 'ionicons/icons';
import { map } from 'rxjs';
import { AppConstants } from '../../core/constants/app-constants';
import { ConfigKeys } from '../../core/constants/config-keys';
import { TenantSettings } from '../../core/state/tenant-settings';
import { Modals } from '../../core/ui/modals';
import { TranslatePipe } from '../../core/ui/translate-pipe';
import { HeaderPlainComponent } from '../../shared-ui/header/header-plain-component';
import { ListStateComponent } from '../../shared-ui/paged-list/list-state-component';
import { PagedList } from '../../shared-ui/paged-list/paged-list';
import { SitesComponent } from '../../shared-ui/sites/sites-component';
import { BulkClient } from './bulk-client';
import { Recipient, filterList, groupByRole, keyOf, marked } from './recipients';

/** Done gives the whole list with its ticks; Back gives none. */
export interface RecipientsListResult {
  data?: readonly Recipient[];
  dismissed?: true;
}

/** Ticks the tags and roles of a broadcast, or the people of a masked message. */
@Component({
  selector: 'app-recipients-list',
  imports: [
    HeaderPlainComponent,
    IonContent,
    IonIcon,
    ListStateComponent,
    SitesComponent,
    TranslatePipe,
  ],
  templateUrl: './recipients-list-component.html',
  styleUrl: './recipients-list-component.scss',
})
export class RecipientsListComponent implements AfterViewInit {
  readonly isBroadcast = input.required<boolean>();
  /** The list that Done returned the last time, shown in place of the server's. */
  readonly choosedRecipientIds = input<readonly Recipient[]>([]);

  private readonly client = inject(BulkClient);
  private readonly modals = inject(Modals);
  private readonly settings = inject(TenantSettings);

  /**
   * The names of the open groups. They are kept apart from `groups`, which is built afresh
   * whenever a row or the search changes.
   */
  private readonly expanded = signal<ReadonlySet<string>>(new Set());
  /** Ticks outlast a change of sites for those who are listed again. */
  private tickedBefore: readonly Recipient[] = [];

  /**
   * `fetchPage` reads this at each load, so it has to be set before `load` is called. A broadcast
   * ignores it.
   */
  protected siteIds: readonly number[] = [0];
  protected readonly keyOf = keyOf;
  protected readonly search = signal('');
  protected readonly list = new PagedList<Recipient>({
    idOf: keyOf,
    // The server gives the whole list in one answer, hence `isLast`. New rows arrive without
    // ticks, and get back those in `tickedBefore` that match by kind and id.
    fetchPage: () =>
      (this.isBroadcast()
        ? this.client.fetchTags()
        : this.client.fetchMaskedRecipients(this.siteIds)
      ).pipe(map((rows) => ({ rows: marked(rows, this.tickedBefore, true), isLast: true }))),
  });
  protected readonly listFiltered = computed(() => {
    const workflow = this.settings.getConfigValue(ConfigKeys.defaultPatientsWorkflow);
    return filterList(
      this.list.rows(),
      this.search(),
      workflow === AppConstants.workflowAlternateContact,
    );
  });
  protected readonly groups = computed(() =>
    groupByRole(this.listFiltered()).map((group) => ({
      ...group,
      expanded: this.expanded().has(group.name),
    })),
  );
  /**
   * Looks at the shown rows only, as `clearAll` does: a tick that the search hides doesn't count.
   */
  protected readonly isAnyTicked = computed(() =>
    this.listFiltered().some(({ checked }) => checked),
  );
  /**
   * A list that is empty in itself is not a failed search, so there must be rows before this can
   * be true.
   */
  protected readonly hasNoMatch = computed(
    () => this.list.rows().length > 0 && this.listFiltered().length === 0,
  );

  constructor() {
    addIcons({ addCircleOutline, removeCircleOutline });
  }

  /** By now the site selector has told its sites. */
  ngAfterViewInit(): void {
    const rows = this.choosedRecipientIds();
    // Rows from an earlier Done are not fetched again, since the server's rows would come without
    // their ticks.
    if (rows.length > 0) this.list.startWith(undefined, { rows, isLast: true });
    else void this.list.load();
  }

  protected filterSitesData(siteIds: readonly number[]): void {
    this.siteIds = siteIds;
    // Has to come before the load, which brings other rows. In any status but `ended` the ticks
    // remembered earlier stay. With 5 and 9 ticked, a new list that holds only 9 shows 9 ticked,
    // and 5 is forgotten at the next change of sites.
    if (this.list.status() === 'ended')
      this.tickedBefore = this.list.rows().filter(({ checked }) => checked);
    void this.list.load();
  }

  protected filter(text: string): void {
    this.search.set(text);
    // The search is set first, so `groups()` already holds the matches, and those groups are
    // opened to show them. Emptying the search leaves the open groups as they are.
    if (text) this.expanded.set(new Set(this.groups().map(({ name }) => name)));
  }

  protected toggleGroup(name: string): void {
    const names = new Set(this.expanded());
    // `delete` returns false for a name that was not in the set, which means that the group was
    // closed and is to be opened. The set is a copy, because a signal given the same object again
    // would not report a change.
    if (!names.delete(name)) names.add(name);
    this.expanded.set(names);
  }

  protected mark(rows: readonly Recipient[], checked: boolean): void {
    this.list.updateRows((list) => marked(list, rows, checked));
  }

  /** What the search hides keeps its tick. */
  protected clearAll(): void {
    this.mark(this.listFiltered(), false);
  }

  protected submitRecipients(): void {
    // Unticked and hidden rows go back as well, so that the next opening can show the same list.
    // The caller picks out the ticked ones.
    void this.modals.close({ data: this.list.rows() } satisfies RecipientsListResult);
  }

  protected cancel(): void {
    void this.modals.close({ dismissed: true } satisfies RecipientsListResult);
  }
}

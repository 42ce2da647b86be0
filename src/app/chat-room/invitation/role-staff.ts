/*
 * Keeps the folding state and the staff names of each role for the roles list. At most one request
 * runs at a time, and expand replaces it when another role without a list is opened. Signals are
 * always given new sets and maps, since changing the old ones in place would not notify readers.
 */
import { DestroyRef, Injectable, inject, signal } from '@angular/core';
import { Subscription, catchError, first, map, of } from 'rxjs';
import { PeopleGraphqlService } from '../../core/graphql/people-graphql-service';
import type { Candidate } from './candidates';

type RoleId = Candidate['id'];

/** Which roles are unfolded, and who holds them. A role's staff are asked for once. */
@Injectable()
export class RoleStaff {
  private readonly graphql = inject(PeopleGraphqlService);

  private readonly expanded = signal<ReadonlySet<RoleId>>(new Set());
  private readonly staffLists = signal<ReadonlyMap<RoleId, readonly string[]>>(new Map());
  private request?: Subscription;

  constructor() {
    inject(DestroyRef).onDestroy(() => this.request?.unsubscribe());
  }

  isExpanded(id: RoleId): boolean {
    return this.expanded().has(id);
  }

  /** Nothing while they are being fetched. */
  staffList(id: RoleId): readonly string[] | undefined {
    return this.staffLists().get(id);
  }

  /**
   * Folds an open role, reopens one whose staff are known, or else fetches them. If 1 is loaded, 2
   * is still loading and 3 is opened, then 1 and 3 stay open. An empty list, also after a failure,
   * counts as loaded.
   */
  expand(id: RoleId, siteIds: readonly number[]): void {
    const open = [...this.expanded()];
    if (this.isExpanded(id)) return this.expanded.set(new Set(open.filter((one) => one !== id)));
    if (this.staffList(id)) return this.expanded.set(new Set([...open, id]));

    // The role whose request is dropped would show placeholders for ever, so it folds again.
    this.expanded.set(new Set([...open.filter((one) => this.staffList(one)), id]));
    this.request?.unsubscribe();
    this.request = this.graphql
      .getStaffsByRoles<{ displayName: string }>({ roleId: Number(id), siteIds: siteIds.join(',') })
      .valueChanges.pipe(
        first(),
        map(({ data }) => data.getSessionTenant.roleBasedStaffs.map((one) => one.displayName)),
        catchError(() => of([])),
      )
      .subscribe((names) => this.staffLists.update((lists) => new Map(lists).set(id, names)));
  }

  reset(): void {
    // Dropped first, so that a late answer can't fill the emptied map.
    this.request?.unsubscribe();
    this.expanded.set(new Set());
    this.staffLists.set(new Map());
  }
}

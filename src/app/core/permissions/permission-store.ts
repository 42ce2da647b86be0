import { Service, inject } from '@angular/core';
import { SharedService } from '../state/shared-service';

/** Holds the privileges of the signed-in user. Pages, menus and guards follow every change. */
@Service()
export class PermissionStore {
  private readonly shared = inject(SharedService);

  /** Takes the `privileges` of a user record; some servers send them as one comma-separated text. */
  setPermissions(privileges: readonly string[] | string | null | undefined): void {
    const names = typeof privileges === 'string' ? privileges.split(',') : (privileges ?? []);
    this.shared.userPermissions.set(names.map((name) => name.trim()).filter(Boolean));
  }

  flush(): void {
    this.shared.userPermissions.set([]);
  }

  /** Names are compared exactly, capitals included. */
  hasAny(names: string | readonly string[]): boolean {
    const held = this.shared.userPermissions();
    return [names].flat().some((name) => held.includes(name));
  }
}

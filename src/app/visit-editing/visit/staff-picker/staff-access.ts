import { Signal, computed, inject } from '@angular/core';
import { Privileges } from '../../../core/constants/privileges';
import { PermissionService } from '../../../core/permissions/permission-service';
import { SharedService } from '../../../core/state/shared-service';

export interface StaffAccess {
  readonly seesRows: boolean;
  /** Narrows the user list to the user's own row. */
  readonly query: { id?: number | string };
}

/** Whom the signed-in user may find for a visit: everybody, only themselves, or nobody. */
export function injectStaffAccess(): Signal<StaffAccess> {
  const permissions = inject(PermissionService);
  const shared = inject(SharedService);
  return computed(() => {
    if (permissions.userHasPermission(Privileges.manageVisitSchedule)) {
      return { seesRows: true, query: {} };
    }
    const needed = [Privileges.allowStaffToScheduleForThemselves, Privileges.allowRolesToSchedule];
    return {
      seesRows: needed.every((name) => permissions.userHasPermission(name)),
      query: { id: shared.userData()?.userId },
    };
  });
}

/*
 * Joins the signed-in user's privileges and id with what a page or popover knows about the visit.
 * The user's side is read anew on each call through ofUser, on which both context methods and
 * mayCreateVisits build, and nothing is kept here between calls.
 */
import { Service, inject } from '@angular/core';
import { Privileges } from '../core/constants/privileges';
import { PermissionService } from '../core/permissions/permission-service';
import { SharedService } from '../core/state/shared-service';
import type { VisitPermissionContext } from './rules/visit-permissions';

/** Builds what the permission rules take, for the signed-in user. Fit for a `computed`. */
@Service()
export class VisitPermissionService {
  private readonly permissions = inject(PermissionService);
  private readonly shared = inject(SharedService);

  getCreateVisitContext(
    page: Pick<VisitPermissionContext, 'visitData' | 'staffIds'>,
  ): VisitPermissionContext {
    // The two fields are picked by name, so others that the page object may carry don't get in.
    return { ...this.ofUser(), visitData: page.visitData, staffIds: page.staffIds };
  }

  getViewModifyContext(
    popover: Pick<VisitPermissionContext, 'visitDetails'> & {
      allowRoleVisitPermission?: boolean;
      createModifyOwnVisitPermission?: boolean;
    },
  ): VisitPermissionContext {
    // The popover's flags go first: a false from it beats a true of the user, and only null or
    // undefined falls back to the user's own privilege.
    const { allowRole, createModifyOwn, currentUserId } = this.ofUser();
    return {
      allowRole: popover.allowRoleVisitPermission ?? allowRole,
      createModifyOwn: popover.createModifyOwnVisitPermission ?? createModifyOwn,
      visitDetails: popover.visitDetails,
      currentUserId,
    };
  }

  mayCreateVisits(): boolean {
    const { allowRole, createModifyOwn } = this.ofUser();
    return allowRole || createModifyOwn;
  }

  mayEditCompletedVisits(): boolean {
    return this.permissions.userHasPermission(Privileges.allowEditCompletedVisits);
  }

  /**
   * currentUserId is undefined as long as there is no user data.
   */
  private ofUser(): VisitPermissionContext {
    const { permissions } = this;
    return {
      allowRole: permissions.userHasPermission(Privileges.manageVisitSchedule),
      createModifyOwn: permissions.userHasPermission(Privileges.allowStaffToScheduleForThemselves),
      currentUserId: this.shared.userData()?.userId,
    };
  }
}

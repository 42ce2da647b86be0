import { Signal, inject } from '@angular/core';
import { toSignal } from '@angular/core/rxjs-interop';
import { catchError, map, of } from 'rxjs';
import { AppConstants } from '../../core/constants/app-constants';
import { UserClient } from '../clients/user-client';
import type { TenantRole } from '../enrolment.records';

export function isPartnerRole(role: TenantRole): boolean {
  return Number(role.vorabel_role_id) === AppConstants.vorabelRoleId;
}

/** The roles that hold a privilege, fetched once for the form. None after a failure. */
export function injectRoles(
  privilegeKey: string,
  isWanted: (role: TenantRole) => boolean = () => true,
): Signal<TenantRole[]> {
  const roles = inject(UserClient)
    .getTenantRolesByPrivilege(privilegeKey)
    .pipe(
      map((rows) => rows.filter(isWanted)),
      catchError(() => of([])),
    );
  return toSignal(roles, { initialValue: [] });
}

export function findRole<Role extends Pick<TenantRole, 'id'>>(roles: readonly Role[], id: unknown) {
  return roles.find((role) => String(role.id) === String(id));
}

/*
 * Loads the roles that hold a privilege into a signal and offers helpers for single roles.
 * `toSignal` subscribes at once and the BehaviorSubject already has a value, so the first request
 * needs no `renew`.
 */
import { Signal, inject } from '@angular/core';
import { toSignal } from '@angular/core/rxjs-interop';
import { BehaviorSubject, catchError, exhaustMap, map, of } from 'rxjs';
import { AppConstants } from '../../core/constants/app-constants';
import { UserClient } from '../clients/user-client';
import type { TenantRole } from '../enrolment.records';

export function isPartnerRole(role: TenantRole): boolean {
  return Number(role.vorabel_role_id) === AppConstants.vorabelRoleId;
}

/** The roles that hold a privilege. After a failure there are none until `renew` has fetched them. */
export function injectRoles(
  privilegeKey: string,
  isWanted: (role: TenantRole) => boolean = () => true,
): Signal<TenantRole[]> & { renew(): void } {
  const users = inject(UserClient);
  const requests = new BehaviorSubject(undefined);
  // The error is caught inside `exhaustMap`; caught further out, it would end the stream and a
  // later `renew` would do nothing. A `renew` during a running request is dropped.
  const roles = toSignal(
    requests.pipe(
      exhaustMap(() =>
        users.getTenantRolesByPrivilege(privilegeKey).pipe(catchError(() => of([]))),
      ),
      map((rows) => rows.filter(isWanted)),
    ),
    { initialValue: [] },
  );
  return Object.assign(roles, { renew: () => requests.next(undefined) });
}

/**
 * Ids are compared as text, so 7 finds '7'.
 */
export function findRole<Role extends Pick<TenantRole, 'id'>>(roles: readonly Role[], id: unknown) {
  return roles.find((role) => String(role.id) === String(id));
}

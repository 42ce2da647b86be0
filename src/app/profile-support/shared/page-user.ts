import { Signal, inject, linkedSignal } from '@angular/core';
import { SharedService } from '../../core/state/shared-service';
import { UserData } from '../../core/state/user-data';

/**
 * The user of a page behind the auth guard. The page is still drawn for a moment after a sign-out,
 * and has the last record until it is gone.
 */
export function injectPageUser<User extends UserData = UserData>(): Signal<User> {
  const { userData } = inject(SharedService);
  const first = userData();
  return linkedSignal<UserData | undefined, User>({
    source: userData,
    computation: (user, previous) => (user ?? previous?.value ?? first) as User,
  });
}

/*
 * Readies the app for one piece: loads the texts and the state asked for, logs a demo person in
 * and hands the token, permissions and user data to their stores. The state must be loaded before
 * the person is chosen, since it may say who looks.
 */
import { inject } from '@angular/core';
import { firstValueFrom } from 'rxjs';
import { demoPeople } from '../../local-platform/world/demo-people';
import { demoAccounts } from '../../local-platform/world/people';
import { storageKeys } from '../../src/app/core/constants/storage-keys';
import { PermissionStore } from '../../src/app/core/permissions/permission-store';
import { AuthService } from '../../src/app/core/session/auth-service';
import { SharedService } from '../../src/app/core/state/shared-service';
import type { UserData } from '../../src/app/core/state/user-data';
import { setStorageItem } from '../../src/app/core/storage/web-storage';
import { TextService } from '../../src/app/core/ui/text-service';
import { ShownState } from './shown-state';

/** Signs somebody in before the piece is drawn, since most pieces look at their user. */
export async function prepareGallery(): Promise<void> {
  // `inject` works only until the first `await`, so all services are fetched up to there.
  const shown = inject(ShownState);
  const auth = inject(AuthService);
  const shared = inject(SharedService);
  const permissions = inject(PermissionStore);
  await Promise.all([inject(TextService).load(), shown.load()]);

  const wanted = new URLSearchParams(location.search).get('as') ?? shown.state()?.as ?? 'nurse';
  const id = demoAccounts[wanted as keyof typeof demoAccounts];
  // `wanted` must be a key of `demoAccounts` whose id belongs to a demo person.
  const { username, password } = demoPeople().find((person) => person.id === id)!;
  const user = (await firstValueFrom(auth.doLogin({ username, password }))) as UserData;

  setStorageItem({ key: storageKeys.authToken, value: user.authenticationToken });
  permissions.setPermissions(user.privileges);
  // The state's settings are spread last, so they win over those of the account.
  shared.userData.set({ ...user, config: { ...user.config, ...shown.state()?.config } });
}

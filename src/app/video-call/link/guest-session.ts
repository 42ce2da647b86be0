import { Service, inject } from '@angular/core';
import { AppConstants } from '../../core/constants/app-constants';
import { storageKeys } from '../../core/constants/storage-keys';
import { PermissionStore } from '../../core/permissions/permission-store';
import { SessionTimeout } from '../../core/session/session-timeout';
import { SocketService } from '../../core/socket/socket-service';
import { SharedService } from '../../core/state/shared-service';
import type { UserData } from '../../core/state/user-data';
import { setStorageItem } from '../../core/storage/web-storage';

/** A session of this tab only: whoever else uses the device stays signed in. */
@Service()
export class GuestSession {
  private readonly permissions = inject(PermissionStore);
  private readonly sessionTimeout = inject(SessionTimeout);
  private readonly shared = inject(SharedService);
  private readonly socket = inject(SocketService);

  open(guest: UserData): void {
    this.shared.forgetSession();
    this.shared.userData.set(guest);
    this.permissions.setPermissions(guest.privileges);
    sessionStorage.setItem(storageKeys.isVirtual, AppConstants.trueAsString);
    sessionStorage.removeItem(storageKeys.vidyoToken);
    setStorageItem({ key: storageKeys.authToken, value: guest.authenticationToken });
    this.sessionTimeout.setSessionTimeoutTime();
    // The connection may still be that of the device's owner.
    this.socket.connectSocket();
  }
}

import { Service, inject } from '@angular/core';
import { StartConstants } from '../constants/start-constants';
import { storageKeys } from '../constants/storage-keys';
import { PermissionStore } from '../permissions/permission-store';
import { SocketService } from '../socket/socket-service';
import { SharedService } from '../state/shared-service';
import { UserData } from '../state/user-data';
import { setStorageItem } from '../storage/web-storage';
import { SessionTabs } from './session-tabs';

/** A session that a link or a partner opens in this tab. Whoever else uses the device stays signed in. */
@Service()
export class TabSession {
  private readonly permissions = inject(PermissionStore);
  private readonly shared = inject(SharedService);
  private readonly socket = inject(SocketService);
  private readonly tabs = inject(SessionTabs);

  /** Keeps the record in memory only, so that loading another address leaves nothing of it. */
  hold(user: UserData): void {
    // What this tab has fetched, and its connection, may be the device owner's.
    this.shared.forgetSession();
    this.socket.closeSocket();
    sessionStorage.setItem(storageKeys.isVirtual, StartConstants.trueAsString);
    sessionStorage.removeItem(storageKeys.authToken);
    this.shared.isAwaitingCheck.set(true);
    this.shared.userData.set(user);
    // Nothing else follows how a link is used.
    this.tabs.recordActivity(Math.floor(Date.now() / 1000));
    this.permissions.setPermissions(user.privileges);
  }

  /** Makes the tab ask the servers with this token, and with no other that the device holds. */
  takeUp(token: string): void {
    sessionStorage.setItem(storageKeys.isVirtual, StartConstants.trueAsString);
    sessionStorage.setItem(storageKeys.authToken, token);
  }

  /** Starts the session of the user who is held. Unless it is virtual, other tabs get it too. */
  admit(isVirtual = true): void {
    const user = this.shared.userData();
    if (!user) return;
    sessionStorage.setItem(storageKeys.isVirtual, String(isVirtual));
    setStorageItem({ key: storageKeys.authToken, value: user.authenticationToken });
    this.shared.isAwaitingCheck.set(false);
    // This user has no messages waiting.
    this.socket.socketInit = true;
    this.socket.connectSocket();
  }
}

import { Service } from '@angular/core';

/** The phone's encrypted database, as far as signed-in users are kept in it. */
export interface OfflineUserStore {
  getOfflineUserData(userName: string): Promise<{ id: number } | null | undefined>;
  addOfflineUser(tenantId: string, userName: string, user: string): Promise<void>;
  updateOfflineUserData(id: number, user: string): Promise<void>;
}

/** Keeps the last sign-in of each user on the phone, for a day without a network. */
@Service()
export class OfflineUserCopy {
  /** Put here by the database once it can be used. */
  store?: OfflineUserStore;

  /** Nobody has to wait for it, and it never fails: signing in does not depend on the phone's disk. */
  async keep(userName: string, user: { tenantId?: number | string }): Promise<void> {
    try {
      const known = await this.store?.getOfflineUserData(userName);
      const record = JSON.stringify(user);
      if (known) await this.store?.updateOfflineUserData(known.id, record);
      else await this.store?.addOfflineUser(String(user.tenantId), userName, record);
    } catch (error) {
      console.error('The signed-in user could not be kept on this device', error);
    }
  }
}

import { Injector, Service, inject } from '@angular/core';

/** Keeps the last sign-in of each user on the phone, for a day without a network. */
@Service()
export class OfflineUserCopy {
  private readonly injector = inject(Injector);

  /** Nobody has to wait for it, and it never fails: signing in does not depend on the phone's disk. */
  async keep(userName: string, user: { tenantId?: number | string }): Promise<void> {
    try {
      const { PersistentService } = await import('./persistent-service');
      const store = this.injector.get(PersistentService);
      const record = JSON.stringify(user);
      const known = await store.getOfflineUserData(userName);
      if (known) await store.updateOfflineUserData(known.id, record);
      else await store.addOfflineUser(String(user.tenantId), userName, record);
    } catch (error) {
      console.error('The signed-in user could not be kept on this device', error);
    }
  }
}

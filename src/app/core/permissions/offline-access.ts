import { Service, inject } from '@angular/core';
import { SharedService } from '../state/shared-service';
import { TenantSettings } from '../state/tenant-settings';

/** Lets those who signed in without a network reach the forms on their phone. */
@Service()
export class OfflineAccess {
  private readonly settings = inject(TenantSettings);
  private readonly shared = inject(SharedService);

  /** A network that comes back later locks nobody out. */
  toForms(): boolean {
    return this.shared.offlineLogin() && this.settings.isOfflineFormsEnabled();
  }
}

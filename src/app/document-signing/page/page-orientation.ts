/*
 * Locks the screen upright on request and releases it when the injector that provides this is
 * destroyed.
 */
import { DOCUMENT, DestroyRef, Injectable, inject } from '@angular/core';
import { DeviceOrientation } from '../../core/device/device-orientation';

/** Keeps a phone upright while a document is open. A tablet stays free to turn. */
@Injectable()
export class PageOrientation {
  private readonly device = inject(DeviceOrientation);
  private readonly window = inject(DOCUMENT).defaultView!;
  private readonly page = inject(DestroyRef);

  constructor() {
    this.page.onDestroy(() => void this.device.unlockDevice());
  }

  async lockDeviceOrientation(): Promise<void> {
    // A lock set after the page is gone would have nothing left to release it.
    if (this.page.destroyed) return;
    const isUpright = this.window.innerHeight >= this.window.innerWidth;
    // A tablet held upright is locked and then released; one held sideways is only released.
    if (this.device.isPhone || isUpright) await this.device.lockDevice('portrait');
    if (!this.device.isPhone) await this.device.unlockDevice();
  }
}

import { Service, inject } from '@angular/core';
import { currentPosition } from '../device/geolocation';
import { SharedService } from './shared-service';

/** Keeps the shared state's record of where the device is. */
@Service()
export class DeviceLocation {
  private readonly shared = inject(SharedService);

  /**
   * Fills `vcLatitude` and `vcLongitude` of the shared state. Rejects when the user or the device
   * gives no position: a visit must not start with the place of an earlier one.
   */
  async getLatLong(): Promise<void> {
    this.shared.vcLatitude.set(undefined);
    this.shared.vcLongitude.set(undefined);
    const coords = await currentPosition();
    this.shared.vcLatitude.set(coords.latitude);
    this.shared.vcLongitude.set(coords.longitude);
  }
}

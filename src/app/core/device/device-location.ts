import { Service, inject } from '@angular/core';
import { SharedService } from '../state/shared-service';

/** Reads where the device is, on the phone through its location service, else from the browser. */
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
    const { Geolocation } = await import('@capacitor/geolocation');
    const { coords } = await Geolocation.getCurrentPosition({
      enableHighAccuracy: true,
      timeout: 10_000,
    });
    this.shared.vcLatitude.set(coords.latitude);
    this.shared.vcLongitude.set(coords.longitude);
  }
}

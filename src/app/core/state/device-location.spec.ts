/*
 * Runs one position request that succeeds and one that is refused against the same injected
 * services, and checks that the refusal leaves no coordinates behind.
 */
import { TestBed } from '@angular/core/testing';
import { SharedService } from './shared-service';
import { DeviceLocation } from './device-location';

it('forgets the last place when the next one is refused', async () => {
  let isAllowed = true;
  const geolocation = {
    getCurrentPosition: (found: (position: object) => void, refused: (reason: Error) => void) =>
      isAllowed ? found({ coords: { latitude: 0, longitude: 9 } }) : refused(new Error('refused')),
  };
  Object.defineProperty(navigator, 'geolocation', { value: geolocation, configurable: true });
  const shared = TestBed.inject(SharedService);
  const location = TestBed.inject(DeviceLocation);

  await location.getLatLong();
  // Latitude 0 is a real value, so a truthiness test on the coordinates anywhere along the way
  // would fail here.
  expect([shared.vcLatitude(), shared.vcLongitude()]).toEqual([0, 9]);

  isAllowed = false;
  await expect(location.getLatLong()).rejects.toThrow('refused');
  expect([shared.vcLatitude(), shared.vcLongitude()]).toEqual([undefined, undefined]);
});

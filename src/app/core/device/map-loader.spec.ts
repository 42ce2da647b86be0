/*
 * Checks which script elements `MapLoader` leaves in the page, after repeated calls and after a
 * failed load.
 */
import { TestBed } from '@angular/core/testing';
import { environment } from '../../../environments/environment';
import { MapLoader } from './map-loader';

const address = 'https://maps.test/api/js?libraries=places';

it.each([
  ['without an address', '', 'key', []],
  ['without a key', address, '', [address]],
  ['with both', address, 'a&b', [`${address}&key=a%26b`]],
])('brings the maps script into the page once: %s', (_, mapScriptUrl, mapAPIKey, expected) => {
  // The tests share one document, and a script left by an earlier row would be counted.
  document.head.innerHTML = '';
  const loader = TestBed.inject(MapLoader);
  loader.loadGoogleMap({ ...environment, mapScriptUrl, mapAPIKey });
  // This second call must add nothing.
  loader.loadGoogleMap({ ...environment, mapScriptUrl, mapAPIKey });
  expect([...document.scripts].map(({ src }) => src)).toEqual(expected);
});

it('asks for the maps script again when the network is back', async () => {
  document.head.innerHTML = '';
  TestBed.inject(MapLoader).loadGoogleMap({ ...environment, mapScriptUrl: address });
  document.scripts[0].dispatchEvent(new Event('error'));
  // Lets the failed load reach the loader's `catch`, which starts listening for `online`; an event
  // sent earlier would be missed.
  await Promise.resolve();
  expect(document.scripts).toHaveLength(0);
  dispatchEvent(new Event('online'));
  expect(document.scripts).toHaveLength(1);
});
